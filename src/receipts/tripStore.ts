import { STORAGE_KEYS } from "../storage/keys";
import { writePlanned } from "../storage/plannedWrite";
import { storedList } from "../storage/storedList";
import {
  readStoredValue,
  type StorageBatchEntry,
  type StorageReadResult,
  type WrittenValue,
} from "../storage/storedValues";
import { isAutomaticShoppingState, isAutomaticShoppingTrip } from "./receiptGuard";
import type { AutomaticShoppingState, AutomaticShoppingTrip } from "./receiptRecords";

export const TRIPS_KEY = STORAGE_KEYS.automaticShopping;

const NONE: AutomaticShoppingState = { version: 1, trips: [] };
const tripList = storedList<AutomaticShoppingTrip>({ key: TRIPS_KEY, isRow: isAutomaticShoppingTrip });

/** What was written last, and each stored value as it is read. */
let latest: WrittenValue<AutomaticShoppingState> | undefined;
const states = new WeakMap<AutomaticShoppingState, AutomaticShoppingState>();

/** The trips of this device. One that doesn't fit hides itself alone. Never throws. */
export function readAutomaticShopping(): StorageReadResult<AutomaticShoppingState> {
  const read = readStored();
  const { rows, odd } = tripList.sort(read.value.trips);
  if (odd.length === 0) return read;
  const value = states.get(read.value) ?? { ...read.value, trips: rows };
  states.set(read.value, value);
  return { ...read, value };
}

/** The same for those who can't go on without them. */
export function readAutomaticShoppingStrict(): AutomaticShoppingState {
  const { value, status } = readAutomaticShopping();
  if (status === "malformed") throw new Error("Saved AI shopping tasks could not be read safely.");
  return value;
}

const readStored = () => readStoredValue(TRIPS_KEY, NONE, { validate: isAutomaticShoppingState, written: latest });

/** Belongs into the batch that changes what a trip is about. Trips that can't be read stay as they are stored. */
export function planAutomaticShoppingWrite(state: AutomaticShoppingState): StorageBatchEntry {
  const trips = tripList.join(state.trips, tripList.sort(readStored().value.trips));
  const value = { ...state, trips } as AutomaticShoppingState;
  const serializedValue = JSON.stringify(value);
  latest = { text: serializedValue, value };
  return { key: TRIPS_KEY, serializedValue, value };
}

/** Changes the trips as they are stored now. The same state back stores nothing. */
export function changeAutomaticShopping(
  change: (state: AutomaticShoppingState) => AutomaticShoppingState,
): AutomaticShoppingState {
  return writePlanned([TRIPS_KEY], () => {
    const before = readAutomaticShoppingStrict();
    const state = change(before);
    return { state, writes: state === before ? [] : [planAutomaticShoppingWrite(state)] };
  }).state;
}

/** The trip, or the sentence that says why it can't be worked on. */
export function requireAutomaticTrip({ trips }: AutomaticShoppingState, tripId: string): AutomaticShoppingTrip {
  const trip = trips.find(({ id }) => id === tripId);
  if (!trip || trip.historyDeletedAt) throw new Error(TRIP_DELETED);
  return trip;
}

/** Whoever still has a trip's id had the trip. */
export const TRIP_DELETED = "This shopping trip was deleted. Saved Pantry stock and prices remain unchanged.";

export function withTrip(state: AutomaticShoppingState, trip: AutomaticShoppingTrip): AutomaticShoppingState {
  const isKnown = state.trips.some(({ id }) => id === trip.id);
  const trips = isKnown ? state.trips.map((one) => (one.id === trip.id ? trip : one)) : [trip, ...state.trips];
  return { ...state, trips };
}
