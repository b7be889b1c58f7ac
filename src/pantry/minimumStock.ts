import { getActivePackageSize } from "../catalogue/purchase/stockUnits";
import type { PantryItem } from "./pantryRecords";
import { convertKgLitreToBaseUnit } from "./stockItems";
import { getPantryStockLevel } from "./stockLevel";

/**
 * An ingredient's minimum stock. Where the household set none, it is the usual one, or a quarter of a package if that
 * is less: a full jar of spice is never low.
 */
export function resolveMinimumStock(ingredient: PantryItem): number {
  if (ingredient.minimumStock !== undefined) return ingredient.minimumStock;
  const usual = getPantryStockLevel(ingredient).minimumStock;
  const bought = getActivePackageSize(ingredient.packageSizes);
  if (!bought) return usual;
  return Math.min(usual, Math.ceil(convertKgLitreToBaseUnit(bought.size, bought.unit).quantity / 4));
}
