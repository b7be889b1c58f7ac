import { compareCodeUnits } from "../base/order";
import { parsePackageDateChange } from "./packageDates";
import type { StockTransaction } from "./transactionRecord";

/**
 * The order in which every device replays: old rows by their time, then what the household has ordered, then what
 * it hasn't seen yet, each device's rows in the device's own order.
 */
export function compareStockTransactions(a: StockTransaction, b: StockTransaction): number {
  const group = groupOf(a);
  if (group !== groupOf(b)) return group - groupOf(b);
  if (group === OLD) {
    return (
      compareCodeUnits(a.occurredAt, b.occurredAt) ||
      compareCodeUnits(a.recordedAt, b.recordedAt) ||
      compareCodeUnits(a.transactionId, b.transactionId)
    );
  }
  return (
    (group === ORDERED ? a.canonicalOrder! - b.canonicalOrder! : a.localOrder! - b.localOrder!) ||
    (group === ORDERED ? 0 : compareCodeUnits(a.originDeviceId, b.originDeviceId)) ||
    compareCodeUnits(a.transactionId, b.transactionId)
  );
}

const OLD = 0;
const ORDERED = 1;
const LOCAL = 2;

function groupOf({ canonicalOrder, localOrder }: StockTransaction): number {
  if (canonicalOrder !== undefined) return ORDERED;
  return localOrder === undefined ? OLD : LOCAL;
}

/** The transactions that must be replayed before this one. */
export function referencesOf(row: StockTransaction): readonly string[] {
  if (row.schemaVersion === 1 && row.sourceId === undefined) return NONE;
  const dateTarget = parsePackageDateChange(row)?.targetId;
  const references = [
    ...(dateTarget === undefined ? NONE : [dateTarget]),
    ...(row.reverseTransactionIds ?? NONE),
    ...(row.openedLotIds ?? NONE),
    ...(row.receiptTargetSourceRecords ?? []).map(({ transactionId }) => transactionId),
    ...(row.productAllocations ?? [])
      .flatMap(({ lotId }) => lotId ?? [])
      .filter((lotId) => lotId !== row.transactionId),
  ];
  return references.length < 2 ? references : [...new Set(references)];
}

const NONE: readonly string[] = [];

export interface ReplayOrder {
  /** The rows, each after those that it refers to. */
  readonly rows: readonly StockTransaction[];
  /** What a row refers to, for those that refer to any. */
  readonly references: ReadonlyMap<string, readonly string[]>;
  /** Rows that refer, through others, to themselves. */
  readonly circularIds: ReadonlySet<string>;
}

export function orderForReplay(byId: ReadonlyMap<string, StockTransaction>): ReplayOrder {
  const rows: StockTransaction[] = [];
  const references = new Map<string, readonly string[]>();
  const circularIds = new Set<string>();
  const begun = new Set<string>();
  const placed = new Set<string>();

  for (const start of [...byId.values()].sort(compareStockTransactions)) {
    if (begun.has(start.transactionId)) continue;
    // A walk with a path of its own: a long chain of undos must not exhaust the engine's stack.
    const path = [begin(start)];
    while (path.length > 0) {
      const current = path.at(-1)!;
      const { transactionId } = current.row;
      const next = current.references[current.next++];
      if (next === undefined) {
        path.pop();
        placed.add(transactionId);
        rows.push(current.row);
        continue;
      }
      const row = byId.get(next);
      if (!row || placed.has(next)) continue;
      if (begun.has(next)) circularIds.add(transactionId);
      else if (isSameStock(row, current.row)) path.push(begin(row));
    }
  }
  return { rows, references, circularIds };

  function begin(row: StockTransaction) {
    const own = referencesOf(row);
    begun.add(row.transactionId);
    if (own.length > 0) references.set(row.transactionId, own);
    return { row, references: own, next: 0 };
  }
}

/** Whether two transactions speak of the same ingredient in the same unit. */
export function isSameStock(a: StockTransaction, b: StockTransaction): boolean {
  return a.ingredientId === b.ingredientId && a.unit === b.unit;
}
