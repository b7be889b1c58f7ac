import type { StockLedger } from "./ledgerFormat";
import type { StockTransaction } from "./transactionRecord";

/** A purchase of 5 g with its few members; give those that matter. */
export function stockRow(members: Partial<StockTransaction> & { transactionId: string }): StockTransaction {
  const quantityDelta = members.quantityDelta ?? 5;
  return {
    schemaVersion: Object.keys(members).some((name) => VERSION_2.has(name)) ? 2 : 1,
    idempotencyKey: members.transactionId,
    ingredientId: "ING-000001",
    kind: "purchase",
    quantityDelta,
    unit: "g",
    previousQuantity: 0,
    resultingQuantity: quantityDelta,
    originDeviceId: "device-a",
    occurredAt: "2027-01-01T08:00:00.000Z",
    recordedAt: "2027-01-01T08:00:00.000Z",
    ...members,
  };
}

export function stockLedger(...transactions: StockTransaction[]): StockLedger {
  return { schemaVersion: 1, transactions, updatedAt: "2027-01-01T08:00:00.000Z" };
}

const VERSION_2 = new Set([
  "localOrder",
  "canonicalOrder",
  "productAllocations",
  "productAbsoluteQuantity",
  "openedLotIds",
  "reverseTransactionIds",
  "sharedTripFence",
  "purchaseLineId",
  "purchaseCohortId",
]);
