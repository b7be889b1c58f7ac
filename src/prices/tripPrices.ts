import { hashCodeUnits } from "../base/fingerprint";
import { memoizeByObject } from "../base/memo";
import { withoutAbsent } from "../base/recordFields";
import type { ShoppingTrip, ShoppingTripItem } from "../shopping/tripRecords";
import { isCompletePriceDraft } from "./priceDraft";
import { isPriceLedgerEntry } from "./priceGuard";
import type { PriceLedgerEntry } from "./priceRecords";

/** The prices of purchases that were saved before there was a price history, and the purchases with links to them. */
export interface TakenOverPrices {
  readonly entries: readonly PriceLedgerEntry[];
  readonly trips: readonly ShoppingTrip[];
}

export const takeOverTripPrices = memoizeByObject((trips: readonly ShoppingTrip[]): TakenOverPrices => {
  const taken = trips.map(takeOverPrices);
  const isChanged = taken.some(({ trip }, index) => trip !== trips[index]);
  return {
    entries: taken.flatMap(({ entries }) => entries),
    trips: isChanged ? taken.map(({ trip }) => trip) : trips,
  };
});

/** Of one purchase, which stays the same value while it doesn't change: another one beside it costs the others nothing. */
const takeOverPrices = memoizeByObject((trip: ShoppingTrip) => {
  const entries: PriceLedgerEntry[] = [];
  const items = trip.items.map((item, index) => {
    const id = item.priceLedgerEntryId || legacyPriceEntryId(trip.id, index);
    const entry = buildTripItemPriceEntry(id, item, index, trip);
    if (!entry) return item;
    entries.push(entry);
    return item.priceLedgerEntryId === id ? item : { ...item, priceLedgerEntryId: id };
  });
  return { entries, trip: items.every((item, index) => item === trip.items[index]) ? trip : { ...trip, items } };
});

/** The same on every device that takes over the same purchase. */
function legacyPriceEntryId(tripId: string, index: number): string {
  return `price-legacy-${hashCodeUnits(`${tripId}:${index}`).toString(36)}-${index}`;
}

/** The price of one bought item, if it is food and all that a price needs is known. */
export function buildTripItemPriceEntry(
  id: string,
  item: ShoppingTripItem,
  index: number,
  trip: ShoppingTrip,
): PriceLedgerEntry | undefined {
  const { inventoryClass, receiptEvidence, purchaseCost: cost, capture } = item;
  const isFood = inventoryClass ? inventoryClass === "food" : receiptEvidence?.kind !== "extra";
  if (!isFood || !isCompletePriceDraft(cost)) return undefined;
  const ingredientName = cost.ingredientName?.trim() || item.itemName.trim();
  const label = capture?.originalProductName?.trim() || item.itemName.trim();
  const isOwnLabel = label !== "" && label.toLowerCase() !== ingredientName.toLowerCase();
  const entry = withoutAbsent({
    id,
    ingredientId: cost.ingredientId,
    ingredientName,
    productLabel: isOwnLabel ? label : undefined,
    brand: capture?.brand,
    barcode: capture?.barcode,
    barcodeFormat: capture?.barcodeFormat,
    productProfileId: capture?.productProfileId,
    productGroupId: capture?.productGroupId,
    packageCount: capture?.packageCount,
    packageQuantity: capture?.packageQuantity,
    packageUnit: capture?.packageUnit,
    packageLabel: capture?.packageLabel,
    receiptId: receiptEvidence?.tillSlipId,
    receiptLineIds: receiptEvidence?.lineIds,
    receiptDescriptions: receiptEvidence?.descriptions,
    shopId: trip.shopId,
    shopName: trip.shopName,
    purchasedAt: trip.purchaseDateTime,
    purchasedQuantity: cost.purchasedQuantity,
    purchasedUnit: cost.purchasedUnit,
    canonicalQuantity: cost.canonicalQuantity,
    canonicalUnit: cost.canonicalUnit,
    lineTotalMinor: cost.lineTotalMinor,
    currency: cost.currency,
    minorUnitDigits: cost.minorUnitDigits,
    source: "legacy-shopping-history",
    shoppingTripId: trip.id,
    shoppingTripItemIndex: index,
    recordedAt: cost.recordedAt || trip.purchaseDateTime,
  });
  // One odd entry would make all prices unreadable.
  return isPriceLedgerEntry(entry) ? entry : undefined;
}
