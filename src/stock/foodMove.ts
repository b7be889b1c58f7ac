import { groupBy } from "../base/groups";
import { stableHashId } from "../base/hash";
import { sumOf } from "../base/numbers";
import type { StockLedger } from "./ledgerFormat";
import { packageDatesOf, type StockLot, toAllocation } from "./lots";
import { replayStockLedger } from "./replay";
import { refuseMisfits, type StockChangeWriter } from "./stockChangePlan";
import { buildStockTransaction, type StockTransactionRequest } from "./transactionBuilder";
import { STOCK_CORRECTION, type StockTransaction } from "./transactionRecord";

/** The food that packages turn out to hold. */
interface PackageFood {
  readonly ingredientId: string;
  readonly unit: string;
  readonly productId?: string | undefined;
  /** What an amount of the food that they were taken for comes to. Throws the sentence that refuses it. */
  readonly convert: (quantity: number, unit: string) => number;
}

type Change = Omit<StockTransactionRequest, "previousQuantity" | "resultingQuantity" | "originDeviceId" | "recordedAt">;

/**
 * The ledger with what is left of these packages as another food, each with its dates. All ids follow from the packages and
 * the cause: moved on two devices that know nothing of each other, they are there once.
 */
export function movePackagesToFood(
  base: StockLedger,
  lots: readonly StockLot[],
  food: PackageFood,
  cause: string,
  { originDeviceId, now, nextLocalOrder }: StockChangeWriter,
): StockLedger {
  const { ingredientId, unit, productId = null } = food;
  const amounts = new Map(replayStockLedger(base).quantities);
  const recordedAt = new Date(now).toISOString();
  const rows: StockTransaction[] = [];
  const add = (change: Change): string => {
    const previousQuantity = amounts.get(change.ingredientId) ?? 0;
    const resultingQuantity = previousQuantity + change.quantityDelta;
    amounts.set(change.ingredientId, resultingQuantity);
    const localOrder = nextLocalOrder + rows.length;
    const writing = { previousQuantity, resultingQuantity, originDeviceId, recordedAt, localOrder };
    const row = buildStockTransaction({ note: "A package's food was corrected.", ...change, ...writing });
    rows.push(row);
    return row.transactionId;
  };
  for (const [lotId, shares] of groupBy(lots, (lot) => lot.lotId)) {
    const [lot] = shares as [StockLot];
    const { profileId, occurredAt, openedAt } = lot;
    const quantity = sumOf(shares.map((share) => share.quantity));
    add({
      kind: "manual-adjustment",
      // Where others have used some of it meanwhile, nothing is owed.
      sourceId: `${STOCK_CORRECTION}:${cause}:${lotId}`,
      ingredientId: lot.ingredientId,
      unit: lot.unit,
      quantityDelta: -quantity,
      occurredAt: recordedAt,
      productAllocations: shares.map((share) => toAllocation(share, -share.quantity)),
    });
    const purchaseLineId = stableHashId("purchase-line", [cause, lotId]);
    const quantityDelta = food.convert(quantity, lot.unit);
    const { bestBeforeDate, expiryDate } = packageDatesOf(lot);
    const { sellByDate, packagedDate, productName } = lot.transaction;
    const movedId = add({
      kind: "purchase",
      sourceId: `${cause}:${lotId}`,
      purchaseLineId,
      purchaseCohortId: stableHashId("purchase-cohort", [purchaseLineId, ingredientId, unit]),
      ingredientId,
      unit,
      quantityDelta,
      occurredAt,
      ...{ bestBeforeDate, expiryDate, sellByDate, packagedDate, productName },
      productAllocations: [{ productId, quantityDelta, ...(profileId && { profileId }) }],
    });
    if (!openedAt) continue;
    add({
      kind: "manual-adjustment",
      sourceId: `${cause}:${lotId}:opened`,
      ingredientId,
      unit,
      quantityDelta: 0,
      occurredAt: openedAt,
      openedLotIds: [movedId],
    });
  }
  const ledger = { ...base, transactions: [...base.transactions, ...rows], updatedAt: recordedAt };
  refuseMisfits(rows, replayStockLedger(ledger));
  return ledger;
}
