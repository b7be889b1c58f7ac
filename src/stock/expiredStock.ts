import { isCalendarDateBefore } from "../base/calendarDate";
import { mapChanged } from "../base/reuse";
import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import { resolveMeasurementUnit } from "../catalogue/units/unitRegistry";
import { roundStockQuantity } from "./lots";
import type { PackageDateReminder } from "./packageDateReminders";

interface StockedItem {
  readonly id: string;
  readonly quantity: number;
  readonly unit: string;
  readonly defaultPantryUnit?: string | undefined;
}

/**
 * The items without what expired before the day: it may still stand in the pantry, but nobody should cook with it. A
 * best-before date takes nothing off. The very same list comes back when nothing changes.
 */
export function subtractExpiredLotStock<Item extends StockedItem>(
  items: readonly Item[],
  lots: readonly Pick<PackageDateReminder, "ingredientId" | "unit" | "quantity" | "expiryDate">[],
  day: string,
): readonly Item[] {
  const expired = new Map<string, number>();
  for (const { ingredientId, unit, quantity, expiryDate } of lots) {
    if (quantity <= 0 || !isCalendarDateBefore(expiryDate, day)) continue;
    const key = stockKey(ingredientId, unit);
    expired.set(key, (expired.get(key) ?? 0) + quantity);
  }
  if (expired.size === 0) return items;
  return mapChanged(items, (item) => {
    const amount = expired.get(stockKey(item.id, item.unit || item.defaultPantryUnit || ""));
    if (!amount || !(Number.isFinite(item.quantity) && item.quantity > 0)) return item;
    return { ...item, quantity: roundStockQuantity(item.quantity - amount) };
  });
}

function stockKey(ingredientId: string, unit: string): string {
  return `${resolveConnectedMilIngredientId(ingredientId)}\n${resolveMeasurementUnit(unit) ?? unit}`;
}
