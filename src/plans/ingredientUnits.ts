import { getLockedPantryStockUnitForIngredient } from "../catalogue/purchase/stockUnits";
import { convertCountRequirement } from "../catalogue/units/countRequirements";

const BASE_UNITS: Readonly<Record<string, readonly string[]>> = { g: ["g", "kg"], ml: ["ml", "l"] };
const SIZES = ["small", "medium", "large"];

/** The units in which an ingredient can be planned: as it is stocked, and by the piece where its weight is known. */
export function getMealIngredientUnitOptions(ingredientId: string, ingredientName: string): readonly string[] {
  const stockUnit = getLockedPantryStockUnitForIngredient({ ingredientId, ingredientName });
  const weigh = (unit: string) => {
    const sourceText = `1 ${unit === "each" ? "whole" : unit} ${ingredientName}`;
    const weight = convertCountRequirement({ quantity: 1, sourceUnit: unit, ingredientId, ingredientName, sourceText });
    return weight.ok ? weight.quantity : undefined;
  };
  const weights = SIZES.map(weigh);
  // One weight for every size says only what a piece weighs.
  const hasSizes = !weights.includes(undefined) && new Set(weights).size > 1;
  const pieces = [...(weigh("each") === undefined ? [] : ["each"]), ...(hasSizes ? SIZES : [])];
  return [...new Set([...(BASE_UNITS[stockUnit] ?? ["each"]), ...pieces])];
}
