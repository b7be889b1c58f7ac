import { isEnough } from "../catalogue/units/enough";
import { getMeasurementUnit, normalizeUnitAlias } from "../catalogue/units/unitRegistry";
import { formatAmount } from "./compactQuantity";
import type { ShoppingListItem, TakenPurchase } from "./shoppingRecords";
import { getNeed, listReasons } from "./shoppingSources";

/**
 * The row as it became, ticked as long as what was taken for it before does for its need, and something is left that it
 * was taken for. Every device comes to the same answer from the row alone.
 */
export function keepTick(before: ShoppingListItem, row: ShoppingListItem): ShoppingListItem {
  if (before.checked) {
    const taken = before.taken ?? readOlderTick(before);
    if (isStillTaken(taken, row)) return row.checked && row.taken === taken ? row : { ...row, checked: true, taken };
  }
  return withoutTick(row);
}

export function withoutTick(row: ShoppingListItem): ShoppingListItem {
  if (!row.checked && !row.taken) return row;
  const { taken: _taken, ...open } = row;
  return { ...open, checked: false };
}

function isStillTaken({ reasons, ...taken }: TakenPurchase, row: ShoppingListItem): boolean {
  const { neededQuantity, neededUnit } = getNeed(row);
  const held = convertMeasure(taken.quantity, taken.unit, neededUnit);
  const present = listReasons(row);
  return (
    held !== undefined &&
    isEnough(held, neededQuantity, neededUnit) &&
    (reasons.length === 0 || present.some((reason) => reasons.includes(reason)))
  );
}

/** Ticks of older rows don't say what was taken: it was what the row said to buy. */
function readOlderTick(row: ShoppingListItem): TakenPurchase {
  const { buyQuantity: quantity = row.quantity, buyUnit: unit = row.unit } = row;
  return { quantity, unit, label: `Buy: ${formatAmount(quantity, unit)}`, reasons: listReasons(row) };
}

/** Between units of one kind, whatever the food is. */
function convertMeasure(quantity: number, fromUnit: string, toUnit: string): number | undefined {
  if (normalizeUnitAlias(fromUnit) === normalizeUnitAlias(toUnit)) return quantity;
  const [from, to] = [getMeasurementUnit(fromUnit), getMeasurementUnit(toUnit)];
  const isMeasured = from && to && from.family === to.family && from.family !== "count";
  return isMeasured ? (quantity * from.toBaseFactor) / to.toBaseFactor : undefined;
}
