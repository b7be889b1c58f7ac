import { memoizeByObject } from "../../base/memo";
import { settlePurchases } from "../../stock/purchases/purchaseLines";
import type { PurchaseTargetRevision } from "../../stock/purchases/purchaseTargetRecords";
import type { AutomaticReceiptItem, AutomaticShoppingTrip } from "../receiptRecords";

/** A line of a slip with what became of it. */
export interface SlipLine {
  readonly item: AutomaticReceiptItem;
  /** Its place on the slip, counted from 1. */
  readonly number: number;
  readonly state: "open" | "later" | "stocked" | "undone" | "kept";
  /** The purchase that counts for it. */
  readonly purchase: PurchaseTargetRevision | undefined;
}

/** The lines of a slip. What was stocked is worked out from the purchases, wherever they were made. */
export function listSlipLines(
  trip: AutomaticShoppingTrip,
  purchases: readonly PurchaseTargetRevision[],
): readonly SlipLine[] {
  return trip.items.map((item, at) => {
    const purchase = findLinePurchase(purchases, trip.id, item.id);
    return { item, number: at + 1, purchase, state: stateOf(item, purchase) };
  });
}

function stateOf({ original, state }: AutomaticReceiptItem, purchase: SlipLine["purchase"]): SlipLine["state"] {
  if (purchase) return purchase.action === "stock-target" ? "stocked" : "undone";
  if (original.receiptItemDeletedAt) return "kept";
  // Earlier versions wrote some lines straight into the stock.
  if (state === "stocked" || state === "undone") return state;
  return state === "later" ? "later" : "open";
}

/** The purchase that counts for a line of a slip, also where only the shopping history still has the line. */
export function findLinePurchase(
  purchases: readonly PurchaseTargetRevision[],
  tripId: string,
  itemId: string,
): PurchaseTargetRevision | undefined {
  return findCurrent(purchases).get(`${tripId} ${itemId}`);
}

const findCurrent = memoizeByObject(
  (purchases: readonly PurchaseTargetRevision[]) =>
    new Map(
      settlePurchases(purchases).lines.flatMap(({ inForce }) =>
        inForce ? [[`${inForce.source.tripId} ${inForce.source.itemId}`, inForce] as const] : [],
      ),
    ),
);

export function isFinished({ state }: SlipLine): boolean {
  return state === "stocked" || state === "undone" || state === "kept";
}

/** Whether something stands on a slip already. Nobody reads it again then. A form that was only opened says nothing. */
export function isSlipRead({
  items,
  driveReceiptReview: review,
}: Pick<AutomaticShoppingTrip, "items" | "driveReceiptReview">): boolean {
  return items.length > 0 || Boolean(review && (review.confirmedAt || review.workingText || review.rawText));
}

/** Whether nothing is left to do: the items are confirmed, and each is stocked, undone or kept on the slip. */
export function isSlipComplete(
  { driveReceiptReview: review, historyDeletedAt }: AutomaticShoppingTrip,
  lines: readonly SlipLine[],
): boolean {
  return (
    !historyDeletedAt && lines.length > 0 && (!review || review.confirmedAt !== undefined) && lines.every(isFinished)
  );
}

/** Whether a purchase was made from a till slip, and not from packages. */
export function isSlipTrip({ captures }: AutomaticShoppingTrip): boolean {
  return captures.some(({ purpose }) => purpose === "receipt");
}

/** A slip is known by what was typed first from it, until its shop is known. */
export function nameSlip({ driveReceiptReview: review, items: [first] }: AutomaticShoppingTrip): string {
  return review?.shopName || (first ? `${first.description}…` : "Till slip");
}
