import { changeInScope } from "./countAnchor";
import { roundStockQuantity } from "./lots";
import { isPurchaseRow } from "./purchases/purchaseRows";
import type { StockTransaction } from "./transactionRecord";

/**
 * A count with what its device hadn't heard of: somebody counts the butter while somebody else is buying some. This holds
 * from a food's first purchase on a till slip, since only then every count says what it saw. `before` is all that took
 * effect before the count; other rows pass as they are.
 */
export function countUnseenStock(
  row: StockTransaction,
  before: readonly StockTransaction[],
  undone: ReadonlySet<string>,
): StockTransaction {
  const { receiptTargetAnchor: anchor, productAbsoluteQuantity } = row;
  if (row.kind !== "manual-set" || !anchor || !before.some(isPurchaseRow)) return row;
  const productId = productAbsoluteQuantity?.productId;
  const seen = new Set([...anchor.observedUsageIds, ...anchor.observedAdditionIds]);
  const purchased = new Map(anchor.observedTargets.map(({ lotKey, quantity }) => [lotKey, quantity]));
  let amount = anchor.amount;
  for (const other of before) {
    if (other.unit !== row.unit || other.kind === "manual-set" || other.reverseTransactionIds) continue;
    if (isPurchaseRow(other))
      amount += changeInScope(other, productId) - (purchased.get(other.purchaseLot.lotKey) ?? 0);
    else if (!seen.has(other.transactionId) && !undone.has(other.transactionId))
      amount += changeInScope(other, productId);
  }
  const quantity = roundStockQuantity(amount);
  return productAbsoluteQuantity
    ? { ...row, productAbsoluteQuantity: { ...productAbsoluteQuantity, quantity } }
    : { ...row, absoluteQuantity: quantity };
}
