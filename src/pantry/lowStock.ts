import { isFiniteNumber } from "../base/guards";
import { compareNames } from "../base/order";
import { MASTER_PANTRY_ID } from "../storage/keys";
import type { PantryItem, PantryProfile } from "./pantryRecords";
import { isPantryItemAvailable } from "./stockLevel";

/** What has no minimum is low only when there is none left, and never what somebody wants none of. */
export function isLowStock(quantity: number, minimum: number | undefined): boolean {
  if (!Number.isFinite(quantity)) return false;
  return isFiniteNumber(minimum) ? quantity < minimum : quantity <= 0;
}

function isLowStockPantryItem(item: PantryItem): boolean {
  return isPantryItemAvailable(item) && isLowStock(item.quantity, item.minimumStock);
}

/** What runs low of all that the household keeps. The catalogue's own pantry holds every ingredient there is. */
export function listLowStockPantryItems(pantries: readonly PantryProfile[]): PantryItem[] {
  const kept = pantries.filter(({ id }) => id !== MASTER_PANTRY_ID).flatMap(({ items }) => items);
  const low = new Map(kept.filter(isLowStockPantryItem).map((item) => [item.id, item]));
  return [...low.values()].sort((a, b) => compareNames(a.name, b.name));
}
