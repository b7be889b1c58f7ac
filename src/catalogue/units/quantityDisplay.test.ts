import { expect, test } from "vitest";
import { findConnectedMilIngredientByExactName } from "../identity/lookup";
import { applyMinimumDisplayQuantity, formatQuantityNumber, roundCountQuantity } from "./displayNumbers";
import { formatQuantityForUnitSystem } from "./quantityDisplay";
import type { UnitSystem } from "./unitSystems";

function show(
  quantity: number | string,
  unit: string,
  unitSystem: UnitSystem | undefined,
  ingredientName?: string,
  canonicalPantryUnit?: string,
): string {
  return formatQuantityForUnitSystem({ quantity, unit, unitSystem, ingredientName, canonicalPantryUnit }).text;
}

test.each([
  [0, "0 cup"],
  [5, "1 teaspoon"],
  [14, "14 ml"],
  [16, "1.07 tablespoon"],
  [20, "4 teaspoon"],
  [45, "3 tablespoon"],
  [60, "4 tablespoon"],
  [61, "0.24 cup"],
  [65, "0.26 cup"],
  [125, "0.5 cup"],
  [250, "1 cup"],
  [375, "1.5 cup"],
  [400, "1.6 cup"],
  [500, "2 cup"],
])("%d ml in kitchen measures is %s", (ml, text) => {
  expect(show(ml, "ml", "standard")).toBe(text);
});

test.each([
  // quantity, unit, ingredient, pantry unit, then original, metric, standard, imperial
  [2, "tbsp", undefined, undefined, "2 tbsp", "30 ml", "2 tablespoon", "2 tablespoon"],
  [7, "ml", undefined, undefined, "7 ml", "7 ml", "7 ml", "0.24 fluid ounce"],
  [1.5, "kg", undefined, undefined, "1.5 kg", "1500 gram", "1500 gram", "3.31 pound"],
  [450, "g", undefined, undefined, "450 g", "450 gram", "450 gram", "15.87 ounce"],
  [453.592, "g", undefined, undefined, "454 g", "454 gram", "454 gram", "1 pound"],
  [0.2, "g", undefined, undefined, "0.5 g", "0.5 gram", "0.5 gram", "0.007 ounce"],
  [5, "cm", undefined, undefined, "5 cm", "5 cm", "5 cm", "5 cm"],
  [2, "tub", undefined, undefined, "2 tub", "2 tub", "2 tub", "2 tub"],
  [2, "cups", "Full Cream Milk", undefined, "2 cups", "500 ml", "2 cup", "2 cup"],
  [2, "cups", "Brown Sugar", undefined, "2 cups", "400 gram", "2 cup", "2 cup"],
  [2, "cups", "Brown Sugar", "g", "2 cups", "400 gram", "400 gram", "14.11 ounce"],
  [2, "cups", "Brown Sugar", "ml", "2 cups", "500 ml", "2 cup", "2 cup"],
  [2, "cups", "Zzyzx", undefined, "2 cups", "500 ml", "2 cup", "2 cup"],
  // Counts of what is weighed are always shown by weight, those of eggs never.
  [3, "", "Apple", undefined, "540 gram", "540 gram", "540 gram", "1.19 pound"],
  [2, "each", "Egg", "each", "2 each", "2 each", "2 each", "2 each"],
])("%s %s of %s (%s) in the four systems", (quantity, unit, name, pantryUnit, ...texts) => {
  const systems = ["original", "metric", "standard", "imperial"] as const;
  expect(systems.map((system) => show(quantity, unit, system, name, pantryUnit))).toEqual(texts);
});

test.each([
  ["Sour Cream", "200 gram"],
  ["Cream Cheese", "200 gram"],
  ["Whipping Cream", "250 ml"],
  ["Peri-Peri Sauce", "250 ml"],
  ["Watermelon", "200 gram"],
])("metric: a cup of what is called %s is %s, if its density is known", (ingredientName, text) => {
  const { ingredientId } = findConnectedMilIngredientByExactName("Brown Sugar")!;
  expect(
    formatQuantityForUnitSystem({ quantity: 1, unit: "cup", ingredientId, ingredientName, unitSystem: "metric" }).text,
  ).toBe(text);
});

test("amounts that can't be converted stay as written, without a count that nobody knows", () => {
  expect(show("1,5", "cup", "metric", "Brown Sugar")).toBe("300 gram");
  expect(show("a pinch", "", "metric", "Salt")).toBe("a pinch");
  expect(formatQuantityForUnitSystem({ quantity: "some", unit: "cloves", ingredientName: "Garlic" })).toEqual({
    quantity: "some",
    unit: "",
    text: "some",
    converted: false,
    reason: "This non-egg count needs a reviewed gram or millilitre conversion before display.",
  });
  const unknown = { quantity: 2.5, ingredientName: "Zzyzx" };
  const reason = "Choose a matching item from All ingredients to convert this count.";
  expect(formatQuantityForUnitSystem({ ...unknown, unit: "each" })).toMatchObject({ unit: "", text: "3", reason });
  expect(formatQuantityForUnitSystem({ ...unknown, unit: "cloves" })).toMatchObject({ text: "3 cloves", reason });
});

test("a conversion says that the unit changed and where the weight comes from", () => {
  const sugar = { quantity: 1, unit: "cup", ingredientName: "Brown Sugar", unitSystem: "metric" } as const;
  expect(formatQuantityForUnitSystem(sugar)).toEqual({
    quantity: 200,
    unit: "gram",
    text: "200 gram",
    converted: true,
    reason: expect.any(String),
  });
  expect(formatQuantityForUnitSystem({ ...sugar, unit: "g" }).converted).toBe(false);
});

test.each([
  [0.125, "cup", "0.13"],
  [0.333333, "cup", "0.33"],
  [0.005, "cup", "0.005"],
  [0.0004, "cup", "0"],
  [9.999, "cup", "10"],
  [1.25, "kg", "1.25"],
  [1200, "cup", "1200"],
  [0.3, "g", "0.5"],
  [0.6, "g", "1"],
  [2.5, "ml", "3"],
  [0, "g", "0"],
  [2.5, "", "3"],
  [0.2, "clove", "1"],
  ["2-3", "cup", "2-3"],
])("%s %j reads %s", (quantity, unit, text) => {
  expect(formatQuantityNumber(quantity, unit)).toBe(text);
});

test("only counts are made whole, and only grams and millilitres have a smallest amount", () => {
  expect([0.2, 2.5, 0, -1].map((quantity) => roundCountQuantity(quantity, "each"))).toEqual([1, 3, 0, 0]);
  expect([roundCountQuantity(2.5, "g"), roundCountQuantity("2.5", "")]).toEqual([2.5, "2.5"]);
  expect([0.2, 0.7, 0, -0.2].map((quantity) => applyMinimumDisplayQuantity(quantity, "ml"))).toEqual([
    0.5, 0.7, 0, -0.2,
  ]);
  expect(applyMinimumDisplayQuantity(0.2, "kg")).toBe(0.2);
});
