import { readNumber } from "../base/numbers";
import type { PantryItem } from "./pantryRecords";

export type PantryAvailability = "empty" | "low" | "enough";

export interface PantryStockLevel {
  readonly availability: PantryAvailability;
  readonly availabilityFilter: PantryAvailability;
  /** The minimum that was applied: the item's own, or the usual one. */
  readonly minimumStock: number;
}

const USUAL_MINIMUM = { pieces: 2, measured: 250 };

export function getPantryStockLevel(
  item: Pick<PantryItem, "quantity" | "minimumStock" | "unitType">,
): PantryStockLevel {
  const usual = item.unitType === "count" ? USUAL_MINIMUM.pieces : USUAL_MINIMUM.measured;
  const own = readNumber(item.minimumStock ?? usual);
  const minimumStock = Number.isFinite(own) ? Math.max(0, own) : usual;
  const quantity = readNumber(item.quantity);
  const availability = !(quantity > 0 && Number.isFinite(quantity))
    ? "empty"
    : quantity < minimumStock
      ? "low"
      : "enough";
  return { availability, availabilityFilter: availability, minimumStock };
}

export function countPantryStockLevels(items: readonly PantryItem[]): Record<PantryAvailability, number> {
  const counts = { enough: 0, low: 0, empty: 0 };
  for (const item of items) counts[getPantryStockLevel(item).availability] += 1;
  return counts;
}

/** Whether a pantry holds the item, in stock or not. */
export function isPantryItemAvailable(item: Pick<PantryItem, "availableInPantry"> | undefined): boolean {
  return item !== undefined && item.availableInPantry !== false;
}
