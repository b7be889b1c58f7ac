/*
 * Checks, against the catalogue's own tables, which packages an ingredient is sold in, when its
 * summary stands in for missing rules, and which purchase fields a built-in item starts with. The
 * expected values mirror table rows, so editing those rows can fail a test while the code is
 * unchanged.
 */
import { expect, test } from "vitest";
import { findConnectedMilIngredientById } from "../identity/lookup";
import {
  getConnectedMilFactoryDefault,
  getConnectedMilPackageRulesForIngredient,
  getConnectedMilPackageRulesWithFallback,
} from "./packageRules";

// Apple Juice and Cabbage each have one row whose unit does not fit their stock unit, so the
// package expected for them is the one from the reviewed summary.
test.each([
  ["ING-000332", "Coconut Milk", ["400 ml can", "1 litre carton"]],
  ["ING-000311", "Chopped Tomato keeps the table's order", ["250 gram punnet", "410 gram tin"]],
  ["ING-000039", "Apple Juice, whose only row is a bag of 1 kg", ["500 ml bottle"]],
  ["ING-000197", "Cabbage, whose only row is a head of 1 each", ["500 gram head"]],
  ["pantry-custom-1", "a household's own ingredient", []],
])("%s, %s, is sold as %j", (id, _name, packages) => {
  const rules = getConnectedMilPackageRulesForIngredient(id);
  expect(rules.map((rule) => `${rule.packageSize} ${rule.packageUnit} ${rule.packageLabel}`)).toEqual(packages);
});

test("a package summary counts only when it was reviewed and fits the stock unit", () => {
  const cabbage = findConnectedMilIngredientById("ING-000197")!;
  // The only row is dropped because a count does not fit grams, so passing no rows at all must
  // lead to the same summary.
  const byPriority = getConnectedMilPackageRulesForIngredient("ING-000197");
  expect(getConnectedMilPackageRulesWithFallback(cabbage, [])).toEqual(byPriority);
  expect(getConnectedMilPackageRulesWithFallback({ ...cabbage, packageReviewed: false }, [])).toEqual([]);
  expect(getConnectedMilPackageRulesWithFallback({ ...cabbage, shoppingPackageUnit: "ml" }, [])).toEqual([]);
});

test("a built-in item starts with its usual package", () => {
  expect(getConnectedMilFactoryDefault("ING-000332")).toEqual({
    package: "can",
    size: 400,
    defaultPurchaseUnit: "ml",
    commonPurchaseSize: 400,
    commonPurchaseUnit: "ml",
    packageLabel: "can",
    packageSizes: [
      { id: "ING-000332-pkg-1", size: 400, unit: "ml", label: "can", active: true },
      { id: "ING-000332-pkg-2", size: 1, unit: "litre", label: "carton", active: true },
    ],
    roundShoppingToPackageSize: true,
  });
  expect(getConnectedMilFactoryDefault("ING-000459")?.packageSizes).toEqual([
    { id: "ING-000459-pkg-1", size: 12, unit: "each", label: "carton", active: true },
  ]);
  // Without a usable package the label still comes from the ingredient's summary and the unit from
  // its stock class, while size stays undefined and rounding is off.
  expect(getConnectedMilFactoryDefault("ING-000057")).toMatchObject({
    package: "head",
    size: undefined,
    defaultPurchaseUnit: "g",
    packageSizes: [],
    roundShoppingToPackageSize: false,
  });
  expect(getConnectedMilFactoryDefault("pantry-custom-1")).toBeUndefined();
});
