import { resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { getMeasurementUnit } from "../catalogue/units/unitRegistry";
import type { PantryItem } from "../pantry/pantryRecords";
import { findPackageNamed, findPiece, proposeShoppingUnit } from "../parsing/foodAmount";
import { SOME } from "./compactQuantity";
import { convertAmount } from "./shoppedItem";

/**
 * What is needed of a food without an amount, in its own unit: what shops weigh as they sell it, a bunch or a lemon. Of a
 * package, such as a jar of honey, one does for all that want some.
 */
export function findUnstatedNeed(item: PantryItem, writtenUnit = ""): number {
  // "Cup of flour"
  const isMeasured = writtenUnit !== item.unit && (getMeasurementUnit(writtenUnit)?.family ?? "count") !== "count";
  const measured = isMeasured && convertAmount(1, writtenUnit, item.unit, { ingredientId: item.id, name: item.name });
  if (measured) return measured;
  if (item.unit !== "each" && resolvePurchaseRule(item).method === "fixed-package") return SOME;
  const sold = findPackageNamed(item, proposeShoppingUnit(item));
  const packed = sold && convertAmount(sold.size, sold.unit, item.unit, item);
  return Math.max(packed ?? 0, findPiece(item)?.size ?? 0) || SOME;
}
