import { expect, test } from "vitest";
import { findConnectedMilIngredientByExactName } from "../identity/lookup";
import { convertRecipeQuantityToPantryStockUnit, type PantryStockUnitConversionRequest } from "./pantryQuantity";

const BROWN_SUGAR = findConnectedMilIngredientByExactName("Brown Sugar")!.ingredientId;
const EGG = "ING-000459";
const BEEF_BROTH = "ING-000087";

function convert(
  recipeQuantity: number,
  recipeUnit: string,
  pantryStockUnit: string,
  more: Partial<PantryStockUnitConversionRequest> = {},
) {
  return convertRecipeQuantityToPantryStockUnit({ recipeQuantity, recipeUnit, pantryStockUnit, ...more });
}

test.each([
  [1.5, "kg", "g", undefined, 1500, "DIRECT_UNIT"],
  [8, "oz", "ml", undefined, 236.588, "DIRECT_UNIT"],
  [8, "oz", "g", undefined, 226.796, "DIRECT_UNIT"],
  [120, "g", "each", EGG, 2.4, "DIRECT_UNIT"],
  [1, "cup", "g", BROWN_SUGAR, 200, "DENSITY_BASELINE"],
  [0.1, "kg", "ml", BROWN_SUGAR, 125, "DENSITY_BASELINE"],
])("%d %s stand in the pantry's %s (%s) as %d", (quantity, unit, stockUnit, ingredientId, converted, source) => {
  expect(convert(quantity, unit, stockUnit, { ingredientId })).toMatchObject({
    status: "CONVERTED",
    convertedQuantity: converted,
    convertedUnit: stockUnit,
    source,
  });
});

test("the pantry's own unit changes nothing", () => {
  expect(convert(1.23456, "g", "gram", { ingredientName: "Flour" })).toEqual({
    status: "SAME_UNIT",
    originalQuantity: 1.23456,
    originalUnit: "g",
    pantryStockUnit: "gram",
    convertedQuantity: 1.23456,
    convertedUnit: "gram",
    ingredientName: "Flour",
    reason: "Recipe unit already matches pantry stock unit.",
    source: "DIRECT_UNIT",
  });
});

const NO_BRIDGE = "Only same-family units or resolved mass/volume density bridges are supported.";

test.each([
  [0, "g", "g", undefined, "INVALID_QUANTITY", "Recipe quantity must be a finite positive number."],
  [
    1,
    "kg",
    "kg",
    undefined,
    "UNSUPPORTED_UNIT_FAMILY",
    "Recipe or pantry stock unit is not supported by approved unit logic.",
  ],
  [
    1,
    "tub",
    "g",
    undefined,
    "UNSUPPORTED_UNIT_FAMILY",
    "Recipe or pantry stock unit is not supported by approved unit logic.",
  ],
  [
    2,
    "cloves",
    "each",
    undefined,
    "UNSUPPORTED_UNIT_FAMILY",
    "Choose an ingredient with a known unit size in All ingredients to convert between these units.",
  ],
  [1, "cup", "each", EGG, "UNSUPPORTED_UNIT_FAMILY", NO_BRIDGE],
  [2, "each", "g", "ING-000035", "UNSUPPORTED_UNIT_FAMILY", NO_BRIDGE],
  [
    1,
    "g",
    "each",
    "ING-000035",
    "UNSUPPORTED_UNIT_FAMILY",
    "Resolved ingredient is not an approved each-stock identity.",
  ],
  [
    2,
    "tbsp",
    "g",
    undefined,
    "MISSING_IDENTITY",
    "Ingredient identity is required before density baseline conversion.",
  ],
  [
    2,
    "tbsp",
    "g",
    "pantry-custom-1",
    "MISSING_PROFILE",
    "No ingredient measurement profile exists for the resolved ingredient identity.",
  ],
  [2, "tbsp", "g", BEEF_BROTH, "MISSING_DENSITY", "No approved density profile exists for this ingredient identity."],
])("%d %s into %s (%s) is refused: %s", (quantity, unit, stockUnit, ingredientId, status, reason) => {
  expect(convert(quantity, unit, stockUnit, { ingredientId })).toMatchObject({
    status,
    reason,
    convertedQuantity: null,
    convertedUnit: null,
    source: "NONE",
  });
});
