import { expect, test } from "vitest";
import { applyMutationIntent, buildMutationIntent } from "../sync/service/mutationIntent";
import { shoppingListStore } from "./householdRecords";

test("two devices that work out one planned need anew without a network leave a row that the household takes", () => {
  const need = { kind: "ingredient", occasionId: "plan", occasionName: "Party", occasionItemId: "item" };
  const row = (neededQuantity: number) => ({
    id: "planning-shop-1",
    name: "Apple",
    quantity: neededQuantity,
    unit: "g",
    checked: false,
    notes: "Party",
    planningSources: [{ ...need, ingredientId: "apple", ingredientName: "Apple", neededQuantity, neededUnit: "g" }],
  });
  const { joining: rules, isValid } = shoppingListStore.records[0]!;
  const joined = [200, 300].reduce<unknown>((held, needed) => {
    const [previous, next] = [row(100), row(needed)];
    return applyMutationIntent(
      held,
      next,
      buildMutationIntent({ previous, next, epoch: `${needed}`, revision: 1, rules }),
      rules,
    );
  }, row(100));
  expect(joined).toMatchObject({ quantity: 300, planningSources: [{ occasionItemId: "item" }] });
  expect(isValid(joined, "planning-shop-1")).toBe(true);
});
