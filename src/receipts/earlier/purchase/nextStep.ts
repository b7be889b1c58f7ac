/*
 * Decides how a purchase with a confirmed slip goes on: wait for something, ask for weights, or
 * save. A trip found for it decides first; without one, the shop and then all the rows must be
 * here before weights are looked at. Rows and slip lines are joined by place, so the rows keep the
 * order of the purchase's ids. The code here holds no state, so callers ask again with fresh
 * surroundings after a change.
 */
import type { StockUnit } from "../../../catalogue/catalogueRecords";
import { retailUnitsForUnit } from "../../../catalogue/purchase/purchaseRules";
import type { PantryItem } from "../../../pantry/pantryRecords";
import { applyShoppingPurchaseGuidance } from "../../../shopping/purchaseGuidance";
import type { ShoppingListItem } from "../../../shopping/shoppingRecords";
import type { SavedShop } from "../../../shopping/shopRecords";
import type { ShoppingTrip } from "../../../shopping/tripRecords";
import { type ConfirmedSlip, findItsLines } from "../attachSlip";
import { readLineAmount } from "../slipLine";
import { findMissingEvidence } from "../stockReadiness";
import { findItsTrip, type UnfinishedPurchase } from "./unfinishedPurchase";

/** What a shop weighs, with what the list had advised. */
export interface WeighedRow {
  readonly row: ShoppingListItem;
  readonly quantity: number;
  readonly unit: string;
  readonly units: readonly string[];
  readonly guidance: string;
}

export type NextStep =
  | { readonly task: "wait"; readonly reason: string }
  | { readonly task: "weigh"; readonly rows: readonly WeighedRow[] }
  /** The trip may be there already. */
  | { readonly task: "save" };

export interface Surroundings {
  readonly trips: readonly ShoppingTrip[];
  readonly list: readonly ShoppingListItem[];
  readonly shops: readonly SavedShop[];
  readonly pantryItems: readonly PantryItem[];
}

/** How an unfinished purchase with its slip goes on: the same whenever and wherever somebody asks. */
export function findNextStep(purchase: UnfinishedPurchase, around: Surroundings): NextStep | undefined {
  const slip = purchase.confirmedTillSlip;
  if (!slip) return undefined;
  const trip = findItsTrip(purchase, around.trips);
  if (trip) {
    const isAttached = trip.tillSlips?.some(({ id }) => id === slip.id);
    // Evidence is looked for only while this slip is on the trip and the trip isn't stocked. A
    // trip that lacks the slip goes straight to saving.
    const missing = isAttached && !trip.stockedToPantry ? findMissingEvidence(trip, true) : undefined;
    return missing ? { task: "wait", reason: missing } : { task: "save" };
  }
  if (!around.shops.some(({ id }) => id === purchase.shopId)) {
    return wait(
      "its original shop is no longer available on this device. Restore the saved shop through household sync",
    );
  }
  const rows = findItsRows(purchase, around.list);
  // A missing row would shift the places after it: with the first of two ids gone, the second row
  // would be matched with the first one's slip lines.
  if (rows.length < purchase.shoppingItemIds.length) {
    return wait(
      "one or more original Shopping items are not available on this device yet. Allow the household list to synchronize",
    );
  }
  // An amount on the slip spares the question, even for a row that is weighed. A row that isn't
  // weighed adds nothing.
  const open = rows.flatMap((row, at) => (hasAmount(slip, at) ? [] : (weigh(row, around.pantryItems) ?? [])));
  return open.length > 0 ? { task: "weigh", rows: open } : { task: "save" };
}

const wait = (reason: string): NextStep => ({
  task: "wait",
  reason: `A confirmed receipt is safely saved, but ${reason}, or review the discard option below.`,
});

export function findItsRows(
  { shoppingItemIds }: UnfinishedPurchase,
  list: readonly ShoppingListItem[],
): readonly ShoppingListItem[] {
  const byId = new Map(list.map((row) => [row.id, row]));
  // An id without a row is dropped, so callers compare lengths to learn that one is missing.
  return shoppingItemIds.flatMap((id) => byId.get(id) ?? []);
}

/** The places of what is weighed in the shop, among rows that are bought. */
export const listWeighedPlaces = (rows: readonly ShoppingListItem[], pantryItems: readonly PantryItem[]) =>
  rows.flatMap((row, at) => (weigh(row, pantryItems) ? at : []));

function hasAmount(slip: ConfirmedSlip, at: number): boolean {
  const lines = findItsLines(slip, at);
  // `every` is true for an empty list, so without the length check a row that has no slip lines
  // would count as weighed.
  return lines.length > 0 && lines.every((line) => typeof readLineAmount(line) === "object");
}

function weigh(row: ShoppingListItem, pantryItems: readonly PantryItem[]): WeighedRow | undefined {
  const guided = applyShoppingPurchaseGuidance(row, pantryItems);
  const { purchaseMethod, buyQuantity = 0, buyUnit = "", shoppingPracticalLabel: guidance = "" } = guided;
  if (!purchaseMethod || purchaseMethod === "fixed-package" || !guidance) return undefined;
  // The unit that the row is bought in stays a choice even if the catalogue rules don't name it,
  // and the set keeps it from appearing twice.
  const units = [...new Set<string>([...retailUnitsForUnit(buyUnit as StockUnit), buyUnit])];
  return { row, quantity: buyQuantity, unit: buyUnit, units, guidance };
}
