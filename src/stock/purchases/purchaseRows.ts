import { validCalendarDate } from "../../base/calendarDate";
import { indexFirst } from "../../base/groups";
import { canonicalJsonSha256, stableHashId } from "../../base/hash";
import { withoutAbsent } from "../../base/recordFields";
import type { StockTransaction } from "../transactionRecord";
import type { PurchaseTargetPackage, PurchaseTargetRevision } from "./purchaseTargetRecords";

/** A package of a purchase as the replay sees it. Nothing stores it. */
export interface PurchaseRow extends StockTransaction {
  readonly purchaseLot: {
    readonly lotKey: string;
    /** The purchase that counts. */
    readonly revisionId: string;
  };
}

const LOT = "receipt-lot:";

export function isPurchaseRow(row: StockTransaction): row is PurchaseRow {
  return "purchaseLot" in row;
}

/** Whether an id names a package of a purchase, be it here or not. */
export function isPurchaseLotId(id: string): boolean {
  return id.startsWith(LOT);
}

export function receiptLineIdOf({
  purchaseOperationId,
  captureId,
  printedLineIndex,
}: PurchaseTargetRevision["source"]) {
  return stableHashId("receipt-line", [purchaseOperationId, captureId, printedLineIndex]);
}

/** A lot's id is made of its key as a JSON text, quotation marks and all. */
export function receiptLotIdOf(lotKey: string): string {
  return LOT + canonicalJsonSha256(lotKey);
}

/**
 * One row for each package that a line ever had, at the place of its food's first purchase and with the amount that counts
 * now: none where the line was undone or stands for another food by now, so that what refers to the package still finds it.
 */
export function buildLineRows(
  purchases: readonly PurchaseTargetRevision[],
  inForce: PurchaseTargetRevision | undefined,
): readonly PurchaseRow[] {
  const [any] = purchases;
  if (!any) return [];
  const receiptLineId = receiptLineIdOf(any.source);
  const foods = purchases.filter(({ action, facts }) => action === "stock-target" && facts.inventoryClass === "food");
  const firsts = indexFirst(foods, foodOf);
  const rows = new Map<string, PurchaseRow>();
  for (const purchase of foods.toSorted((a, b) => Number(a === inForce) - Number(b === inForce))) {
    const { source, facts } = purchase;
    const food = foodOf(purchase);
    const packages = facts.packages.length > 0 ? facts.packages : [{ ...facts, ordinal: 1 }];
    for (const one of packages) {
      const lotKey = JSON.stringify([source.purchaseOperationId, receiptLineId, one.ordinal]);
      const place = `${food} ${lotKey}`;
      const lotId = rows.get(place)?.transactionId ?? receiptLotIdOf(lotKey);
      const quantity = purchase === inForce ? one.quantity : 0;
      rows.set(place, {
        ...toRow(purchase, one, lotId, quantity, firsts.get(food)!),
        purchaseLot: { lotKey, revisionId: purchase.id },
      });
    }
  }
  // Whoever looks a package up by its id alone finds the one that counts: it comes last.
  return [...rows.values()].sort((a, b) => Number(a.quantityDelta > 0) - Number(b.quantityDelta > 0));
}

const foodOf = ({ facts }: PurchaseTargetRevision) => `${facts.ingredientId} ${facts.unit}`;

function toRow(
  { facts, requestedAt }: PurchaseTargetRevision,
  { productId, profileId, productName, ...dates }: Omit<PurchaseTargetPackage, "quantity">,
  lotId: string,
  quantity: number,
  first: PurchaseTargetRevision,
): StockTransaction {
  return withoutAbsent<StockTransaction>({
    schemaVersion: 2,
    transactionId: lotId,
    idempotencyKey: lotId,
    ingredientId: facts.ingredientId!,
    kind: "purchase",
    quantityDelta: quantity,
    unit: facts.unit,
    previousQuantity: 0,
    resultingQuantity: quantity,
    bestBeforeDate: validCalendarDate(dates.bestBeforeDate) || undefined,
    sellByDate: validCalendarDate(dates.sellByDate) || undefined,
    expiryDate: validCalendarDate(dates.expiryDate) || undefined,
    packagedDate: validCalendarDate(dates.packagedDate) || undefined,
    productName,
    originDeviceId: first.originDeviceId,
    occurredAt: first.requestedAt,
    recordedAt: requestedAt,
    productAllocations: [
      { productId: productId ?? null, quantityDelta: quantity, lotId, ...(profileId !== undefined && { profileId }) },
    ],
    localOrder: first.localOrder,
    canonicalOrder: first.canonicalOrder,
  });
}
