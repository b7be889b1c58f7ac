/*
 * Checks how blocking ingredients are grouped into missing, insufficient and unclear rows, and how
 * their amounts are worded. `findBlocking` takes its entries from the real availability
 * calculation of a one-line recipe, and `group` flattens the grouped rows into texts that are easy
 * to compare.
 */
import { expect, test } from "vitest";
import type { PantryItem } from "../../pantry/pantryRecords";
import { calculateRecipeAvailabilitySnapshot } from "../availability";
import { pantryItem, recipeOf } from "../testing";
import type { IngredientAvailability } from "./availabilityRecords";
import { groupBlockingIngredients } from "./blockingIngredients";

const findBlocking = (line: string, pantry: readonly PantryItem[] = []) =>
  calculateRecipeAvailabilitySnapshot(recipeOf([line]), pantry).summary.blockingIngredients;

/** Every row as "group: name, stock / need". */
const group = (entries: readonly IngredientAvailability[]) =>
  Object.entries(groupBlockingIngredients(entries, "original")).flatMap(([name, rows]) =>
    rows.map((row: (typeof rows)[number]) => `${name}: ${row.name}, ${row.inStock} / ${row.needed}`),
  );

// What is needed is the shortfall, not the recipe's amount: 1000 g less 400 g in stock leaves 600
// g. Crates can't be set against a weight, so that row keeps the recipe's 1 kg and asks for
// review. Unticked stock counts as 0 g.
test.each<[stock: string, pantry: PantryItem[], row: string]>([
  ["400 g", [pantryItem("Butter", 400)], "insufficientStock: Butter, 400 g / 600 g"],
  ["0 g", [pantryItem("Butter", 0)], "missingFromPantry: Butter, 0 g / 1000 g"],
  ["400 crates", [pantryItem("Butter", 400, { unit: "crates" })], "needsReview: Butter, 400 / 1 kg"],
  ["no", [], "missingFromPantry: Butter, 0 g / 1000 g"],
  ["unticked", [pantryItem("Butter", 400, { availableInPantry: false })], "missingFromPantry: Butter, 0 g / 1000 g"],
])("1 kg of butter against %s stock", (_stock, pantry, row) => {
  expect(group(findBlocking("1 kg butter", pantry))).toEqual([row]);
});

test("of honey to taste no amount is needed, only honey", () => {
  expect(group(findBlocking("honey to taste"))).toEqual(["missingFromPantry: Honey, 0 g / "]);
});

test("amounts of one ingredient in one unit are one need; other units and words stay beside it", () => {
  // A calculated entry serves as the pattern; each need replaces only its name, amount, unit and
  // source.
  const [flour] = findBlocking("200 g flour");
  const need = (
    sourceIndex: number,
    recipeIngredientName: string,
    requiredQuantity: number | string,
    unit: string,
  ) => ({
    ...flour!,
    recipeIngredientName,
    requiredQuantity,
    requiredUnit: unit,
    sourceIndexes: [sourceIndex],
  });
  const entries = [need(0, "Flour", 200, "g"), need(1, "flour", 2, "cup"), need(2, "flour", 100, "gram")];
  const { missingFromPantry } = groupBlockingIngredients([...entries, need(3, "Flour", "some", "cup")], "original");
  expect(missingFromPantry).toMatchObject([
    { name: "Flour", needed: "300 g", sourceIndexes: [0, 2] },
    { name: "flour", needed: "2 + some cup", sourceIndexes: [1, 3] },
  ]);
});

test("what is kept by volume is needed by volume, whatever its name", () => {
  // The name contains butter, which is counted in grams above, yet the 400 ml stay.
  const { missingFromPantry } = groupBlockingIngredients(findBlocking("400 ml buttermilk"), "metric");
  expect(missingFromPantry).toMatchObject([{ needed: "400 ml" }]);
});

test("an ingredient that nobody knows comes with its question", () => {
  const { needsReview } = groupBlockingIngredients(findBlocking("1 cup ouma's secret"), "original");
  expect(needsReview).toMatchObject([{ question: expect.stringContaining("Choose the matching ingredient") }]);
});
