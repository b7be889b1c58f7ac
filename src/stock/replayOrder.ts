import { compareCodeUnits } from "../base/order";
import { parsePackageDateChange } from "./packageDates";
import { isPurchaseRow } from "./purchases/purchaseRows";
import type { StockTransaction } from "./transactionRecord";

/**
 * The order in which every device replays: old rows by their time, then what the household has ordered, then what
 * it hasn't seen yet, each device's rows in the device's own order.
 */
export function compareStockTransactions(a: StockTransaction, b: StockTransaction): number {
  const isOld = groupOf(a) === OLD;
  return (
    compareStockPlaces(a, b) ||
    (isOld && (compareCodeUnits(a.occurredAt, b.occurredAt) || compareCodeUnits(a.recordedAt, b.recordedAt))) ||
    compareCodeUnits(a.transactionId, b.transactionId)
  );
}

/** What a row and a purchase both say of their place among all changes of stock. */
export type StockPlace = Partial<Pick<StockTransaction, "canonicalOrder" | "localOrder" | "originDeviceId">>;

/** The same order, as far as places tell it. */
export function compareStockPlaces(a: StockPlace, b: StockPlace): number {
  const group = groupOf(a);
  if (group !== groupOf(b)) return group - groupOf(b);
  if (group === OLD) return 0;
  if (group === ORDERED) return a.canonicalOrder! - b.canonicalOrder!;
  return a.localOrder! - b.localOrder! || compareCodeUnits(a.originDeviceId ?? "", b.originDeviceId ?? "");
}

const OLD = 0;
const ORDERED = 1;
const LOCAL = 2;

function groupOf({ canonicalOrder, localOrder }: StockPlace): number {
  if (canonicalOrder !== undefined) return ORDERED;
  return localOrder === undefined ? OLD : LOCAL;
}

const NONE: readonly string[] = [];

/** The transactions that must be replayed before this one. A count names the purchases that it saw by their lots' keys. */
function referencesOf(row: StockTransaction, purchased: ReadonlyMap<string, string>): readonly string[] {
  const { reverseTransactionIds, openedLotIds, receiptTargetSourceRecords, productAllocations } = row;
  const dateTarget = parsePackageDateChange(row)?.targetId;
  // Most rows refer to nothing.
  if (!reverseTransactionIds && !openedLotIds && !receiptTargetSourceRecords && !productAllocations && !dateTarget) {
    return NONE;
  }
  const references = new Set([
    ...(dateTarget ? [dateTarget] : NONE),
    ...(reverseTransactionIds ?? NONE),
    ...(openedLotIds ?? NONE),
    ...(receiptTargetSourceRecords ?? []).map(({ transactionId }) => transactionId),
    ...(row.receiptTargetAnchor?.observedTargets ?? []).flatMap(({ lotKey }) => purchased.get(lotKey) ?? NONE),
    ...(productAllocations ?? []).flatMap(({ lotId }) => (lotId && lotId !== row.transactionId ? [lotId] : NONE)),
  ]);
  return [...references];
}

interface ReplayOrder {
  /** The rows, each after those that it refers to. */
  readonly rows: readonly StockTransaction[];
  /** What a row refers to, for those that refer to any. */
  readonly references: ReadonlyMap<string, readonly string[]>;
  /** Rows that refer, through others, to themselves. */
  readonly circularIds: ReadonlySet<string>;
}

/** Puts one ingredient's transactions in their order. */
export function orderForReplay(byId: ReadonlyMap<string, StockTransaction>): ReplayOrder {
  const rows = new Set<StockTransaction>();
  const references = new Map<string, readonly string[]>();
  const circularIds = new Set<string>();
  // The way from a row to what it waits for. It isn't the engine's own stack, which a long chain of undos exhausts.
  const path: { row: StockTransaction; next: number }[] = [];
  const purchased = new Map(
    [...byId.values()].filter(isPurchaseRow).map((row) => [row.purchaseLot.lotKey, row.transactionId]),
  );

  for (const start of [...byId.values()].sort(compareStockTransactions)) {
    visit(start);
    while (path.length > 0) {
      const current = path.at(-1)!;
      const { transactionId } = current.row;
      const id = references.get(transactionId)![current.next++];
      const row = id && byId.get(id);
      if (id === undefined) {
        rows.add(current.row);
        path.pop();
      } else if (row && !rows.has(row)) {
        if (references.has(id)) circularIds.add(transactionId);
        else if (row.unit === current.row.unit) visit(row);
      }
    }
  }
  return { rows: [...rows], references, circularIds };

  function visit(row: StockTransaction): void {
    if (rows.has(row)) return;
    const own = referencesOf(row, purchased);
    if (own.length === 0) {
      rows.add(row);
      return;
    }
    references.set(row.transactionId, own);
    path.push({ row, next: 0 });
  }
}
