import { STORAGE_KEYS } from "../storage/keys";
import { storedList } from "../storage/storedList";
import type { StorageBatchEntry } from "../storage/storedValues";
import { isShoppingTrip, readShoppingTrip, type StoredTrip } from "./tripGuard";
import type { ShoppingTrip } from "./tripRecords";

/** The purchases of the past, as an earlier version or another device has stored them. */
export const tripList = storedList<ShoppingTrip>({
  key: STORAGE_KEYS.shoppingHistory,
  isRow: isShoppingTrip,
  complete: readShoppingTrip,
});

export const readShoppingHistory = tripList.read;

/** Stores which prices these purchases name. All else stays as it is stored, also what no release understands. */
export function planPriceLinksWrite(trips: readonly ShoppingTrip[]): StorageBatchEntry {
  const linked = new Map(trips.map((trip) => [trip.id, trip]));
  const value = tripList.read().list.map((stored) => {
    const trip = isShoppingTrip(stored) && linked.get(stored.id);
    return trip ? withPriceLinks(stored as StoredTrip, trip) : stored;
  });
  return { key: tripList.key, serializedValue: JSON.stringify(value), value };
}

function withPriceLinks(stored: StoredTrip, trip: ShoppingTrip): StoredTrip {
  const items = stored.items.map((item, at) => ({ ...item, priceLedgerEntryId: trip.items[at]?.priceLedgerEntryId }));
  return { ...stored, items };
}
