import { getActivePackageSize } from "../catalogue/purchase/stockUnits";
import type { PantryItem } from "../pantry/pantryRecords";
import { SOME } from "./compactQuantity";

/** What brings an ingredient back to its minimum; without one its usual package, and else some of it. */
export function lowStockRestockAmount(item: PantryItem): { readonly quantity: number; readonly unit: string } {
  const { quantity, minimumStock = 0 } = item;
  const unit = item.unit || item.defaultPantryUnit || "";
  if (minimumStock > 0 && quantity < minimumStock) return { quantity: minimumStock - quantity, unit };
  if (quantity > 0) return { quantity: 0, unit };
  const usual = getActivePackageSize(item.packageSizes);
  return usual ? { quantity: usual.size, unit: usual.unit } : { quantity: unit === "each" ? 1 : SOME, unit };
}
