import { groupBy } from "../base/groups";
import { lazy } from "../base/lazy";
import { memoizeByObject } from "../base/memo";
import { compareCodeUnits } from "../base/order";
import { type IngredientReplay, replayIngredient } from "./ingredientReplay";
import type { StockLedger } from "./ledgerFormat";
import type { StockLot } from "./lots";
import { findOtherPackings } from "./otherPackings";
import { settlePurchases } from "./purchases/purchaseLines";
import { applyReplacedRows, readPurchaseAliases } from "./purchases/replacedRows";
import { compareStockTransactions } from "./replayOrder";
import type { StockTransaction } from "./transactionRecord";

export interface StockReplayResult {
  /** Every lot made, emptied ones included, each ingredient's in the order made. */
  readonly lots: readonly StockLot[];
  /** What the household has of each ingredient that the ledger knows. */
  readonly quantities: ReadonlyMap<string, number>;
  /** The one unit of each of these ingredients. */
  readonly units: ReadonlyMap<string, string>;
  /** Ingredients recorded in two units and not counted since: nobody can say how much there is. */
  readonly unclearIds: ReadonlySet<string>;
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
export function replayStockLedger(ledger: StockSources): StockReplayResult {
  return replay(listStockRows(ledger));
}

export type StockSources = Pick<StockLedger, "transactions" | "purchases" | "purchaseAliases" | "replacedRows">;

/** All that changes the stock: the ledger's own rows, and those that its purchases come to. */
export function listStockRows(sources: StockSources): readonly StockTransaction[] {
  const { transactions, purchases = [], purchaseAliases = [], replacedRows = [] } = sources;
  if (purchases.length + purchaseAliases.length + replacedRows.length === 0) return transactions;
  const { rows } = settlePurchases(purchases);
  const known = joined.get(transactions);
  if (known?.rows === rows && known.replacedRows === sources.replacedRows) return known.all;
  const replaced = [...replacedRows, ...readPurchaseAliases(purchaseAliases, transactions)];
  const all = [...rows, ...transactions];
  const counting = replaced.length === 0 ? all : applyReplacedRows(all, replaced, compareStockTransactions);
  joined.set(transactions, { rows, replacedRows: sources.replacedRows, all: counting });
  return counting;
}

const joined = new WeakMap<
  readonly StockTransaction[],
  {
    readonly rows: readonly StockTransaction[];
    readonly replacedRows: StockSources["replacedRows"];
    readonly all: readonly StockTransaction[];
  }
>();

/** What the ledger gives for an item, or undefined where it knows none in the item's own unit. */
export function findReplayedQuantity(
  { quantities, units }: StockReplayResult,
  { id, unit }: { readonly id: string; readonly unit: string },
): number | undefined {
  return units.get(id) === unit ? quantities.get(id) : undefined;
}

/** Whether the ledger knows an ingredient, but not in this unit. */
export function isRecordedOtherwise({ units, unclearIds }: StockReplayResult, id: string, unit: string): boolean {
  return unclearIds.has(id) || (units.get(id) ?? unit) !== unit;
}

/** A ledger is replayed once, however many ask. */
const replay = memoizeByObject((transactions: readonly StockTransaction[]): StockReplayResult => {
  const getRecordedIds = lazy(() => new Set(transactions.map(({ transactionId }) => transactionId)));
  const otherPackings = findOtherPackings(transactions);
  // No transaction touches two ingredients, so each has a small history of its own.
  const parts = [...groupBy(transactions, ({ ingredientId }) => ingredientId)]
    .sort(([a], [b]) => compareCodeUnits(a, b))
    .map(([ingredientId, rows]) => ({
      ingredientId,
      ...replayOnce(ingredientId, rows, otherPackings, (id) => getRecordedIds().has(id)),
    }));
  const known = parts.flatMap(({ ingredientId, shelf }) => (shelf.unit === null ? [] : [{ ingredientId, shelf }]));
  const stocked = known.filter(({ shelf }) => shelf.unit !== undefined);
  return {
    lots: known.flatMap(({ shelf }) => shelf.lots),
    quantities: new Map(stocked.map(({ ingredientId, shelf }) => [ingredientId, shelf.sum()])),
    units: new Map(stocked.map(({ ingredientId, shelf }) => [ingredientId, shelf.unit!])),
    unclearIds: new Set(parts.flatMap(({ ingredientId, shelf }) => (shelf.unit === null ? [ingredientId] : []))),
    shortfalls: new Map(known.map(({ ingredientId, shelf }) => [ingredientId, shelf.shortfall])),
    pendingReferenceIds: [...new Set(parts.flatMap(({ awaitedIds }) => [...awaitedIds]))],
    pendingIngredientIds: parts.filter(({ awaitedIds }) => awaitedIds.size > 0).map(({ ingredientId }) => ingredientId),
    skippedIds: new Set(parts.flatMap(({ skippedIds }) => skippedIds)),
    objections: new Map(parts.flatMap(({ objections }) => [...objections])),
  };
});

/** A ledger that grew leaves most ingredients as they were: their last replay still holds. */
const lastReplays = new Map<string, { rows: readonly StockTransaction[]; replayed: IngredientReplay }>();

function replayOnce(
  ingredientId: string,
  rows: readonly StockTransaction[],
  otherPackings: ReadonlySet<string>,
  isRecorded: (transactionId: string) => boolean,
): IngredientReplay {
  // What another ingredient's packages say of these is no part of its last replay.
  if (rows.some(({ transactionId }) => otherPackings.has(transactionId))) {
    lastReplays.delete(ingredientId);
    return replayIngredient(rows, isRecorded, otherPackings);
  }
  const last = lastReplays.get(ingredientId);
  if (last?.rows.length === rows.length && rows.every((row, index) => row === last.rows[index])) return last.replayed;
  const replayed = replayIngredient(rows, isRecorded);
  if (replayed.isSelfContained) lastReplays.set(ingredientId, { rows, replayed });
  return replayed;
}
