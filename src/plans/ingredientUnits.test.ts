import { expect, test } from "vitest";
import { resolveConnectedMilIngredientIdentity } from "../catalogue/identity/lookup";
import { getMealIngredientUnitOptions } from "./ingredientUnits";

test.each([
  ["onion", "g kg each small medium large"],
  ["milk", "ml l"],
  ["flour", "g kg"],
  ["cola", "ml l each"],
  ["egg", "each"],
  ["crisps", "g kg each"],
  ["apple", "g kg each small medium large"],
])("%s is planned in %s", (name, units) => {
  const { ingredientId, ingredientName } = resolveConnectedMilIngredientIdentity(name)!;
  expect(getMealIngredientUnitOptions(ingredientId, ingredientName).join(" ")).toBe(units);
});
