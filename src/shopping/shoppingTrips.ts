import { memoizeByObject } from "../base/memo";
import { keepUnchanged, mapChanged } from "../base/reuse";
import { purchaseList } from "../stock/purchases/purchaseStore";
import type { PurchaseTargetRevision } from "../stock/purchases/purchaseTargetRecords";
import { chooseLines, readingOf } from "../stock/purchases/slipReadings";
import { STORAGE_KEYS } from "../storage/keys";
import { type StoredList, storedList } from "../storage/storedList";
import type { StorageBatchEntry } from "../storage/storedValues";
import { isShoppingTrip, readShoppingTrip, type StoredTrip } from "./tripGuard";
import type { ShoppingTrip, ShoppingTripItem } from "./tripRecords";

const storedTrips = storedList<ShoppingTrip>({
  key: STORAGE_KEYS.shoppingHistory,
  isRow: isShoppingTrip,
  complete: readShoppingTrip,
});

/**
 * The purchases of the past, as an earlier version or another device has stored them. Where two people have read one slip,
 * each trip shows the lines of one reading, and the others stay stored.
 */
export const tripList: StoredList<ShoppingTrip> = {
  ...storedTrips,
  read() {
    const read = storedTrips.read();
    return { ...read, value: showTrips(read.value, purchaseList.read().value) };
  },
  planWrite: (trips) => storedTrips.planWrite(trips.map(withOtherLines)),
};

export const readShoppingHistory = tripList.read;

/** The same list for the same stored texts. */
let lastShown:
  | { readonly trips: readonly ShoppingTrip[]; readonly purchases: unknown; readonly value: readonly ShoppingTrip[] }
  | undefined;
/** What is stored of a trip that shows only some of its lines. */
interface WholeTrip {
  readonly trip: ShoppingTrip;
  /** Where each line that shows stands among all. */
  readonly places: readonly number[];
}
const wholeTrips = new WeakMap<ShoppingTrip, WholeTrip>();
let shownTrips = new Map<string, ShoppingTrip>();

function showTrips(trips: readonly ShoppingTrip[], purchases: readonly PurchaseTargetRevision[]) {
  if (lastShown?.trips === trips && lastShown.purchases === purchases) return lastShown.value;
  const before = shownTrips;
  shownTrips = new Map();
  const value = mapChanged(trips, (trip) => {
    if (hasOneReading(trip)) return trip;
    const items = chooseLines(trip.id, trip.items, describeItem, purchases);
    if (items === trip.items) return trip;
    const shown = keepUnchanged(before.get(trip.id), { ...trip, items });
    wholeTrips.set(shown, { trip, places: items.map((item) => trip.items.indexOf(item)) });
    shownTrips.set(trip.id, shown);
    return shown;
  });
  lastShown = { trips, purchases, value };
  return value;
}

const placeOf = ({ automaticItemId = "" }: ShoppingTripItem) => Number(/:(\d+)$/.exec(automaticItemId)?.[1] ?? 0);
const describeItem = (item: ShoppingTripItem) => ({
  id: item.automaticItemId ?? "",
  readAt: item.readAt,
  place: placeOf(item),
});

/** Most trips have the lines of one reading, in their order. */
const hasOneReading = memoizeByObject(({ items }: ShoppingTrip): boolean =>
  items.every((item, at) => {
    const before = items[at - 1];
    if (!before) return true;
    const [a, b] = [before, item].map(({ automaticItemId = "" }) => readingOf(automaticItemId));
    return a === b && placeOf(before) <= placeOf(item);
  }),
);

const findWhole = ({ id }: ShoppingTrip) => wholeTrips.get(shownTrips.get(id)!);

function withOtherLines(trip: ShoppingTrip): ShoppingTrip {
  const own = wholeTrips.get(trip);
  if (own) return own.trip;
  const whole = findWhole(trip);
  if (!whole) return trip;
  return { ...trip, items: [...trip.items, ...whole.trip.items.filter((_, at) => !whole.places.includes(at))] };
}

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
  const places = findWhole(trip)?.places;
  const links = new Map(trip.items.map(({ priceLedgerEntryId }, at) => [places?.[at] ?? at, { priceLedgerEntryId }]));
  return { ...stored, items: stored.items.map((item, at) => ({ ...item, ...links.get(at) })) };
}
