import type { StockLedger } from "./ledgerFormat";
import type { StockLot } from "./lots";
import { isOlderDateRemoval } from "./packageDates";
import { isSameStock, orderForReplay } from "./replayOrder";
import { Shelf, type StockEffect } from "./shelf";
import { changeStock, readDateChange, type StockHistory } from "./stockChanges";
import type { StockTransaction } from "./transactionRecord";

export { consumeStockLots, isStockLotExpiredOn, roundStockQuantity, type StockLot } from "./lots";
export { compareStockTransactions } from "./replayOrder";

export interface StockReplayResult {
  /** Every lot made, emptied ones included, each ingredient's in the order made. */
  readonly lots: readonly StockLot[];
  /** What the household has of each ingredient that the ledger knows. */
  readonly quantities: ReadonlyMap<string, number>;
  /** The one unit of each of these ingredients. */
  readonly units: ReadonlyMap<string, string>;
  /** What was used of an ingredient beyond its lots. Later additions pay it back first. */
  readonly shortfalls: ReadonlyMap<string, number>;
  /** Transactions that others refer to and that haven't arrived yet. */
  readonly pendingReferenceIds: readonly string[];
  /** Ingredients with a transaction that waits for one of them. */
  readonly pendingIngredientIds: readonly string[];
  /** Transactions without effect: those that wait, and those that no longer fit what happened before them. */
  readonly skippedIds: ReadonlySet<string>;
  /**
   * Why a transaction doesn't fit, as the sentence that refuses it while it isn't recorded. Once recorded it stops
   * nothing: two devices that were offline can each be right about what they saw.
   */
  readonly objections: ReadonlyMap<string, string>;
}

/** What the transactions make of the household's stock: the same on every device that knows the same ones. */
export function replayStockLedger({ transactions }: Pick<StockLedger, "transactions">): StockReplayResult {
  const known = replays.get(transactions);
  if (known) return known;
  const result = replay(transactions);
  replays.set(transactions, result);
  return result;
}

/** What the ledger gives for an item, or undefined where it knows none in the item's own unit. */
export function findReplayedQuantity(
  { quantities, units }: StockReplayResult,
  { id, unit }: { readonly id: string; readonly unit: string },
): number | undefined {
  return units.get(id) === unit ? quantities.get(id) : undefined;
}

/** A ledger is replayed once, however many ask. */
const replays = new WeakMap<readonly StockTransaction[], StockReplayResult>();

function replay(transactions: readonly StockTransaction[]): StockReplayResult {
  const byId = new Map(transactions.map((row) => [row.transactionId, row]));
  const { rows, references, circularIds } = orderForReplay(byId);
  const undoTargets = new Set(rows.flatMap(({ reverseTransactionIds }) => reverseTransactionIds ?? []));
  const past: StockHistory = { rows: byId, effects: new Map(), undone: new Set(), objections: new Map() };
  const shelves = new Map<string, Shelf>();
  const waiting = new Set<string>();
  const pendingReferenceIds = new Set<string>();
  const pendingIngredientIds = new Set<string>();
  const skippedIds = new Set<string>();

  for (const row of rows) {
    const shelf = shelves.get(row.ingredientId) ?? new Shelf();
    shelves.set(row.ingredientId, shelf);
    // The first form of a removal counts from the start, whenever it was recorded.
    const removal = isOlderDateRemoval(row) && readDateChange(row, byId);
    if (removal) shelf.changeDates(removal);
  }
  for (const row of rows) {
    const effect = replayRow(row, shelves.get(row.ingredientId)!);
    if (!effect) skippedIds.add(row.transactionId);
    else if (undoTargets.has(row.transactionId)) past.effects.set(row.transactionId, effect);
  }
  const known = [...shelves].filter(([, { unit }]) => unit !== null);
  return {
    lots: known.flatMap(([, { lots }]) => lots),
    quantities: new Map(known.flatMap(([id, shelf]) => (shelf.unit ? [[id, shelf.sum()]] : []))),
    units: new Map(known.flatMap(([id, { unit }]) => (unit ? [[id, unit]] : []))),
    shortfalls: new Map(known.map(([id, { shortfall }]) => [id, shortfall])),
    pendingReferenceIds: [...pendingReferenceIds],
    pendingIngredientIds: [...pendingIngredientIds],
    skippedIds,
    objections: past.objections,
  };

  function replayRow(row: StockTransaction, shelf: Shelf): StockEffect | undefined {
    const own = references.get(row.transactionId) ?? NONE;
    const awaited = own.filter((id) => !byId.has(id) || waiting.has(id));
    if (awaited.length > 0) {
      waiting.add(row.transactionId);
      pendingIngredientIds.add(row.ingredientId);
      for (const id of awaited) pendingReferenceIds.add(id);
      return undefined;
    }
    if (circularIds.has(row.transactionId)) {
      return object(row, "Stock history contains a circular operation reference.");
    }
    if (own.some((id) => !isSameStock(row, byId.get(id)!))) {
      return object(row, "This stock operation references a different ingredient or unit.");
    }
    if (shelf.unit !== undefined && shelf.unit !== row.unit) shelf.unit = null;
    if (shelf.unit === null) return undefined;
    const outcome = shelf.attempt(() => changeStock(row, shelf, past));
    if (typeof outcome === "string") return object(row, outcome);
    shelf.unit = row.unit;
    return outcome;
  }

  function object(row: StockTransaction, objection: string): undefined {
    past.objections.set(row.transactionId, objection);
  }
}

const NONE: readonly string[] = [];
