import { sumOf } from "../base/numbers";
import { countUnseenStock } from "./countUnseenStock";
import { isOlderDateRemoval } from "./packageDates";
import { isPurchaseLotId, isPurchaseRow } from "./purchases/purchaseRows";
import { orderForReplay } from "./replayOrder";
import { Shelf, type StockEffect } from "./shelf";
import { changeStock, isCorrection, isCountOfAll, readDateChange, type StockHistory } from "./stockChanges";
import type { StockTransaction } from "./transactionRecord";

export interface IngredientReplay {
  readonly shelf: Shelf;
  /** Transactions that others refer to and that haven't arrived yet, and those that wait for them. */
  readonly awaitedIds: ReadonlySet<string>;
  readonly skippedIds: readonly string[];
  readonly objections: ReadonlyMap<string, string>;
  /** Whether nothing outside these transactions had a say. */
  readonly isSelfContained: boolean;
}

/** Replays one ingredient's transactions. Others may be recorded for other ingredients: they are no use here. */
export function replayIngredient(
  transactions: readonly StockTransaction[],
  isRecorded: (transactionId: string) => boolean,
  otherPackings?: ReadonlySet<string>,
): IngredientReplay {
  const byId = new Map(transactions.map((row) => [row.transactionId, row]));
  const { rows, references, circularIds } = orderForReplay(byId);
  const undoTargets = new Set(rows.flatMap(({ reverseTransactionIds }) => reverseTransactionIds ?? NONE));
  const past: StockHistory = { rows: byId, effects: new Map(), undone: new Set(), objections: new Map() };
  const shelf = new Shelf();
  const waiting = new Set<string>();
  const awaitedIds = new Set<string>();
  const skippedIds: string[] = [];
  /** What has taken effect, from the first purchase of a till slip on: a count may not have seen it all. */
  const since: StockTransaction[] | undefined = transactions.some(isPurchaseRow) ? [] : undefined;
  /** Since a count in a new unit, rows in the old one don't matter any more. */
  let isCountedAnew = false;

  for (const row of rows) {
    // The first form of a removal counts from the start, whenever it was recorded.
    const removal = isOlderDateRemoval(row) && readDateChange(row, byId);
    if (removal) shelf.changeDates(removal);
  }
  for (const row of rows) if (!takesEffect(row)) skippedIds.push(row.transactionId);
  const isSelfContained = [...references.values()].every((ids) => ids.every((id) => byId.has(id)));
  return { shelf, awaitedIds, skippedIds, objections: past.objections, isSelfContained };

  function takesEffect(row: StockTransaction): boolean {
    const own = references.get(row.transactionId) ?? NONE;
    // What was bought on a till slip counts from the moment its purchase is here: nothing waits for that.
    const awaited = own.filter((id) => waiting.has(id) || !(byId.has(id) || isRecorded(id) || isPurchaseLotId(id)));
    if (awaited.length > 0) {
      waiting.add(row.transactionId);
      for (const id of awaited) awaitedIds.add(id);
      return false;
    }
    if (otherPackings?.has(row.transactionId)) {
      return object(row, "Another device had stocked this purchase in other packages.");
    }
    if (circularIds.has(row.transactionId)) {
      return object(row, "Stock history contains a circular operation reference.");
    }
    if (own.some((id) => (byId.has(id) || !isPurchaseLotId(id)) && byId.get(id)?.unit !== row.unit)) {
      return object(row, "This stock operation references a different ingredient or unit.");
    }
    if (shelf.unit !== undefined && shelf.unit !== row.unit) {
      // Only a count of everything needs nothing of what was recorded in another unit.
      if (!isCountOfAll(row)) {
        if (!isCountedAnew) shelf.unit = null;
        return false;
      }
      shelf.clear();
      isCountedAnew = true;
    }
    // Only what somebody undoes must be remembered, and what a later count may have to make good.
    const isNoted = undoTargets.has(row.transactionId) || (since !== undefined && isCorrection(row));
    const change = since ? countUnseenStock(row, since, past.undone) : row;
    const outcome = isNoted ? shelf.note(() => changeStock(change, shelf, past)) : changeStock(change, shelf, past);
    if (typeof outcome === "string") return object(row, outcome);
    if (outcome) past.effects.set(row.transactionId, outcome);
    shelf.unit = row.unit;
    since?.push(outcome && isCorrection(row) ? asDone(row, outcome) : row);
    return true;
  }

  function object(row: StockTransaction, objection: string): false {
    past.objections.set(row.transactionId, objection);
    return false;
  }
}

function asDone(row: StockTransaction, { allocations }: StockEffect): StockTransaction {
  const quantityDelta = sumOf(allocations.map((share) => share.quantityDelta));
  return { ...row, quantityDelta, productAllocations: allocations };
}

const NONE: readonly string[] = [];
