import { isListOf } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import { STORAGE_KEYS } from "../storage/keys";
import { readStoredValue, type StorageBatchEntry, type StorageReadResult } from "../storage/storedValues";
import { isShoppingTrip, readShoppingTrip, type StoredTrip } from "./tripGuard";
import type { ShoppingTrip } from "./tripRecords";

const KEY = STORAGE_KEYS.shoppingHistory;

/** The purchases of the past, as an earlier version or another device has stored them. */
export function readShoppingHistory(): StorageReadResult<readonly ShoppingTrip[]> {
  const read = readStoredTrips();
  return { ...read, value: complete(read.value) };
}

const complete = memoizeByObject((stored: readonly StoredTrip[]) => stored.map(readShoppingTrip));

const readStoredTrips = () => readStoredValue(KEY, NO_TRIPS, { validate: isHistory });
const isHistory = (value: unknown) => isListOf(value, isShoppingTrip);
const NO_TRIPS: readonly StoredTrip[] = [];

/** Stores which prices these purchases name. All else stays as it is stored, also what no release understands. */
export function planPriceLinksWrite(trips: readonly ShoppingTrip[]): StorageBatchEntry {
  const linked = readStoredTrips().value.map((trip, at) => ({
    ...trip,
    items: trip.items.map((item, index) => ({
      ...item,
      priceLedgerEntryId: trips[at]?.items[index]?.priceLedgerEntryId,
    })),
  }));
  return { key: KEY, serializedValue: JSON.stringify(linked) };
}
