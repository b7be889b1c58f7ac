import { lazy } from "../base/lazy";
import { memoizeByObject } from "../base/memo";
import { compareCodeUnits } from "../base/order";
import { isPurchaseRow } from "./purchases/purchaseRows";
import { fingerprintStockTransaction } from "./transactionFacts";
import {
  fingerprintCountAnchor,
  type ReceiptCountAnchor,
  type ReceiptCountSourceRecord,
  type StockTransaction,
} from "./transactionRecord";

/**
 * A count with what its device knew of the ingredient when it counted: the household holds back a count that
 * doesn't say what it includes. Other transactions pass unchanged.
 */
export function attachReceiptCountAnchor(
  count: StockTransaction,
  { transactions }: { readonly transactions: readonly StockTransaction[] },
): StockTransaction {
  if (count.kind !== "manual-set" || count.receiptTargetContextVersion === 2) return count;
  return describeContext(count, transactions, observePurchases(count, transactions));
}

/** The packages of till slips that a count has counted, each with the purchase and the amount that counted then. */
function observePurchases(
  { ingredientId, unit, productAbsoluteQuantity }: StockTransaction,
  transactions: readonly StockTransaction[],
): ReceiptCountAnchor["observedTargets"] {
  return transactions
    .filter(isPurchaseRow)
    .filter((row) => row.ingredientId === ingredientId && row.unit === unit)
    .map((row) => ({ ...row.purchaseLot, quantity: changeInScope(row, productAbsoluteQuantity?.productId) }))
    .filter(({ quantity }) => quantity > 0)
    .sort((a, b) => compareCodeUnits(a.lotKey, b.lotKey));
}

function describeContext(
  count: StockTransaction,
  transactions: readonly StockTransaction[],
  observedTargets: ReceiptCountAnchor["observedTargets"],
): StockTransaction {
  const observed = transactions.flatMap((row) => observe(row, count) ?? []);
  const observedIds = (kind: ReceiptCountSourceRecord["kind"]) =>
    observed
      .filter((record) => record.kind === kind)
      .map(({ transactionId }) => transactionId)
      .sort(compareCodeUnits);
  const anchor: Omit<ReceiptCountAnchor, "fingerprint"> = {
    anchorVersion: 2,
    countId: count.transactionId,
    ownerDeviceId: count.originDeviceId,
    ...(count.localOrder !== undefined && { localOrder: count.localOrder }),
    ingredientId: count.ingredientId,
    unit: count.unit,
    amount: count.productAbsoluteQuantity?.quantity ?? count.absoluteQuantity ?? count.resultingQuantity,
    observedTargets,
    observedUsageIds: observedIds("usage"),
    observedAdditionIds: observedIds("addition"),
  };
  return {
    ...count,
    schemaVersion: 2,
    receiptTargetContextVersion: 2,
    receiptTargetAnchor: { ...anchor, fingerprint: fingerprintCountAnchor(anchor) },
    receiptTargetSourceRecords: observed,
  };
}

/**
 * A count knows every use before it, so its context grows with the ledger and would soon fill the device's store. Where
 * the rows before a count tell its context, the stored ledger leaves it out, but for the purchases that it has counted.
 * These are those counts: how a context is made out of rows is part of the stored form, and must never change for them.
 */
export function findToldCounts(transactions: readonly StockTransaction[]): ReadonlySet<StockTransaction> {
  const told = new Set<StockTransaction>();
  forEachCount(transactions, (count, earlier) => {
    if (count.receiptTargetAnchor && isToldBy(count, earlier)) told.add(count);
  });
  return told;
}

/** The rows of a stored ledger, with the contexts that it left out. */
export function retellCounts(transactions: readonly StockTransaction[]): readonly StockTransaction[] {
  const whole = new Map<StockTransaction, StockTransaction>();
  forEachCount(transactions, (count, earlier) => {
    if (!isUntoldCount(count)) return;
    const retold = tellCount(count, earlier);
    toldBy.set(retold, [...earlier]);
    whole.set(count, retold);
  });
  return whole.size === 0 ? transactions : transactions.map((row) => whole.get(row) ?? row);
}

/**
 * The rows with the contexts of these counts as the rows before them tell it now, where a count has none that still fits.
 * Older releases wrote counts without one, and a row that a count has seen may have given way to the household's.
 */
export function tellCounts(
  transactions: readonly StockTransaction[],
  isWanted: (count: StockTransaction) => boolean,
): readonly StockTransaction[] {
  const told = new Map<StockTransaction, StockTransaction>();
  const getById = lazy(() => new Map(transactions.map((row) => [row.transactionId, row])));
  forEachCount(transactions, (count, earlier) => {
    if (!isWanted(count) || isToldBy(count, earlier) || hasFittingContext(count, getById())) return;
    told.set(count, tellCount(count, earlier));
  });
  return told.size === 0 ? transactions : transactions.map((row) => told.get(row) ?? row);
}

/** Another device's count may stand behind rows that it hasn't seen. */
function hasFittingContext(
  { receiptTargetAnchor: anchor, receiptTargetSourceRecords: sources = [] }: StockTransaction,
  byId: ReadonlyMap<string, StockTransaction>,
): boolean {
  return (
    anchor !== undefined &&
    sources.length === anchor.observedUsageIds.length + anchor.observedAdditionIds.length &&
    sources.every(({ transactionId, businessFingerprint }) => {
      const row = byId.get(transactionId);
      return row !== undefined && fingerprintOnce(row) === businessFingerprint;
    })
  );
}

export function isUntoldCount(row: Partial<StockTransaction>): boolean {
  return row.kind === "manual-set" && row.receiptTargetContextVersion === 2 && !row.receiptTargetAnchor;
}

function forEachCount(
  transactions: readonly StockTransaction[],
  visit: (count: StockTransaction, earlier: readonly StockTransaction[]) => void,
): void {
  const others = new Map<string, StockTransaction[]>();
  for (const row of transactions) {
    const earlier = others.get(row.ingredientId) ?? [];
    others.set(row.ingredientId, earlier);
    // No count speaks of another.
    if (row.kind === "manual-set") visit(row, earlier);
    else earlier.push(row);
  }
}

/** The rows that were last seen to tell a count's context: nothing has to be hashed again while they are the same. */
const toldBy = new WeakMap<StockTransaction, readonly StockTransaction[]>();

function isToldBy(count: StockTransaction, earlier: readonly StockTransaction[]): boolean {
  const known = toldBy.get(count);
  if (known?.length === earlier.length && known.every((row, at) => row === earlier[at])) return true;
  const told = tellCount(count, earlier);
  const contextOf = (row: StockTransaction) =>
    JSON.stringify([row.receiptTargetAnchor, row.receiptTargetSourceRecords]);
  if (contextOf(told) !== contextOf(count)) return false;
  toldBy.set(count, [...earlier]);
  return true;
}

function tellCount(count: UntoldCount, transactions: readonly StockTransaction[]): StockTransaction {
  const { countedPurchases, ...row } = count;
  return describeContext(row, transactions, row.receiptTargetAnchor?.observedTargets ?? countedPurchases ?? []);
}

/** A count as the stored ledger has it. */
type UntoldCount = StockTransaction & { readonly countedPurchases?: ReceiptCountAnchor["observedTargets"] };

/** The record of a transaction that changed what the count counts. */
function observe(row: StockTransaction, count: StockTransaction): ReceiptCountSourceRecord | undefined {
  const isOther = row.ingredientId !== count.ingredientId || row.unit !== count.unit;
  if (isOther || isPurchaseRow(row) || row.kind === "manual-set" || row.reverseTransactionIds || row.openedLotIds)
    return undefined;
  const change = changeInScope(row, count.productAbsoluteQuantity?.productId);
  if (change === 0) return undefined;
  return {
    auditId: row.transactionId,
    transactionId: row.transactionId,
    businessFingerprint: fingerprintOnce(row),
    kind: change < 0 ? "usage" : "addition",
  };
}

const fingerprintOnce = memoizeByObject(fingerprintStockTransaction);

/** How much a transaction changed one product's stock, or all of it where the count has no product. */
export function changeInScope(
  { quantityDelta, productAllocations }: StockTransaction,
  productId?: string | null,
): number {
  if (productId === undefined) return quantityDelta;
  const shares = productAllocations ?? [{ productId: null, quantityDelta }];
  return shares.reduce((sum, share) => (share.productId === productId ? sum + share.quantityDelta : sum), 0);
}
