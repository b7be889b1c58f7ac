import { compareCodeUnits } from "../base/order";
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
    observedTargets: [],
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

/** The record of a transaction that changed what the count counts. */
function observe(row: StockTransaction, count: StockTransaction): ReceiptCountSourceRecord | undefined {
  const isOther = row.ingredientId !== count.ingredientId || row.unit !== count.unit;
  if (isOther || row.kind === "manual-set" || row.reverseTransactionIds || row.openedLotIds) return undefined;
  const change = changeInScope(row, count.productAbsoluteQuantity?.productId);
  if (change === 0) return undefined;
  return {
    auditId: row.transactionId,
    transactionId: row.transactionId,
    businessFingerprint: fingerprintStockTransaction(row),
    kind: change < 0 ? "usage" : "addition",
  };
}

/** How much a transaction changed one product's stock, or all of it where the count has no product. */
function changeInScope({ quantityDelta, productAllocations }: StockTransaction, productId?: string | null): number {
  if (productId === undefined) return quantityDelta;
  const shares = productAllocations ?? [{ productId: null, quantityDelta }];
  return shares.reduce((sum, share) => (share.productId === productId ? sum + share.quantityDelta : sum), 0);
}
