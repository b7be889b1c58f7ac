/*
 * Keeps the shopping trips under one storage key, with tasks and receipt lines in two separate
 * lists, and joins them by trip id when reading. Reading reuses earlier objects wherever nothing
 * changed, and writing depends on that: a trip that is still the same object counts as untouched.
 * changeAutomaticShopping reads, applies a change and plans the write in one go;
 * planAutomaticShoppingWrite can also be used within a larger batch. The last value written, the
 * last state and the map of trips are shared by the whole module.
 */
import { groupBy } from "../base/groups";
import { keepUnchanged } from "../base/reuse";
import { purchaseList } from "../stock/purchases/purchaseStore";
import { chooseLines } from "../stock/purchases/slipReadings";
import { STORAGE_KEYS } from "../storage/keys";
import { writePlanned } from "../storage/plannedWrite";
import { storedList, textOfList } from "../storage/storedList";
import {
  readStoredValue,
  type StorageBatchEntry,
  type StorageReadResult,
  type WrittenValue,
} from "../storage/storedValues";
import {
  completeLine,
  completeTask,
  isAutomaticShoppingState,
  isSlipReader,
  isStoredLine,
  isStoredTask,
} from "./receiptGuard";
import type {
  AutomaticReceiptItem,
  AutomaticShoppingState,
  AutomaticShoppingTrip,
  StoredLine,
  StoredShopping,
  StoredTask,
} from "./receiptRecords";
import { readStoredShopping } from "./storedTasks";

export const TRIPS_KEY = STORAGE_KEYS.automaticShopping;

const NONE: StoredShopping = { version: 1, trips: [], lines: [] };
const taskList = storedList<StoredTask>({ key: TRIPS_KEY, isRow: isStoredTask, complete: completeTask });
/** Lines of older trips may have the same ids as those of others. */
const lineList = storedList<StoredLine>({
  key: TRIPS_KEY,
  isRow: isStoredLine,
  complete: completeLine,
  hasTwins: true,
});

/** What was written last. */
let latest: WrittenValue<StoredShopping> | undefined;

/** The trips of the household. One that doesn't fit hides itself alone. Never throws. */
export function readAutomaticShopping(): StorageReadResult<AutomaticShoppingState> {
  const { value, ...read } = readStored();
  return { ...read, value: readState(readStoredShopping(value)) };
}

/** The same for those who can't go on without them. */
export function readAutomaticShoppingStrict(): AutomaticShoppingState {
  // Changes start from here, so a state that couldn't be read is never taken as the basis of a
  // write.
  const { value, status } = readAutomaticShopping();
  if (status === "malformed") throw new Error("Saved AI shopping tasks could not be read safely.");
  return value;
}

const readStored = () => readStoredValue(TRIPS_KEY, NONE, { validate: isAutomaticShoppingState, written: latest });

/** The same state for the same stored value, and for the same purchases where these have a say. */
let lastState:
  | { readonly stored: StoredShopping; readonly purchases: unknown; readonly state: AutomaticShoppingState }
  | undefined;
/**
 * Ties each shown trip to the stored task it was made from. Replaced on every full run of
 * readState, and used by planAutomaticShoppingWrite to find the tasks.
 */
let trips = new Map<string, { readonly task: StoredTask; readonly trip: AutomaticShoppingTrip }>();

function readState(stored: StoredShopping): AutomaticShoppingState {
  // Purchases influence which lines chooseLines picks, so a change there has to lead to a new run
  // even if the trips are stored unchanged.
  const purchases = purchaseList.read().value;
  if (lastState?.stored === stored && lastState.purchases === purchases) return lastState.state;
  const lines = groupBy(lineList.sort(stored.lines).rows, ({ tripId }) => tripId);
  const before = trips;
  trips = new Map(
    taskList.sort(stored.trips).rows.map((task) => {
      const items = chooseLines(task.id, lines.get(task.id) ?? [], describeLine, purchases);
      const known = before.get(task.id);
      // The old trip object is kept only if its task and all its items are the very same objects
      // in the same order. A new object would make the trip look changed.
      const isSame = known?.task === task && isSameList(known.trip.items, items);
      return [task.id, isSame ? known : { task, trip: { ...task, items } }];
    }),
  );
  const { lines: _lines, readers, ...others } = stored;
  const all = Array.from(trips.values(), ({ trip }) => trip);
  // Purchases may have changed without affecting any trip. The old state then stays, so callers
  // that compare by identity see no change.
  const isSame = lastState?.stored === stored && isSameList(lastState.state.trips, all);
  const state = isSame
    ? lastState!.state
    : { ...others, trips: all, ...(readers && { readers: readers.filter(isSlipReader) }) };
  lastState = { stored, purchases, state };
  return state;
}

const describeLine = ({ id, readAt, lineIndex }: StoredLine) => ({ id, readAt, place: lineIndex });

const isSameList = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((one, at) => one === b[at]);

/** Belongs into the batch that changes what a trip is about. What can't be read, or isn't shown, stays as it is stored. */
export function planAutomaticShoppingWrite(state: AutomaticShoppingState): StorageBatchEntry {
  const stored = readStoredShopping(readStored().value);
  // Has to run before the tasks are built, because readState also brings the trips map up to date
  // with what is stored now.
  const before = new Map(readState(stored).trips.map((trip) => [trip.id, trip]));
  const after = new Map(state.trips.map((trip) => [trip.id, trip]));
  const tasks = state.trips.map((trip) => {
    if (before.get(trip.id) === trip) return trips.get(trip.id)!.task;
    // The items are stored apart as lines, so they are taken out of the task.
    const { items: _items, ...task } = trip;
    return keepUnchanged(trips.get(trip.id)?.task, task);
  });
  const sorted = lineList.sort(stored.lines);
  // The items of new or changed trips that have no place in the stored lines yet. Untouched trips
  // are left out, as their lines are kept as they are.
  const waiting = new Map(
    state.trips.flatMap((trip) =>
      before.get(trip.id) === trip ? [] : trip.items.map((item) => [keyOfLine(trip.id, item.id), item] as const),
    ),
  );
  const kept = sorted.rows.flatMap((line) => {
    const [old, trip] = [before.get(line.tripId), after.get(line.tripId)];
    // Keeps a line if its trip is untouched or appears in neither state. A line of a changed trip
    // that wasn't among its shown items is kept too, as the change couldn't know of it. Lines of a
    // removed trip go on and are dropped below.
    if (old === trip || (trip && !old?.items.includes(line))) return line;
    const key = keyOfLine(line.tripId, line.id);
    // An item with the same id takes the place of its line. If there is none, the line was removed
    // from the trip and is dropped.
    const item = waiting.get(key);
    waiting.delete(key);
    return item ? toLine(item, line.tripId) : [];
  });
  // delete is true only for keys still waiting, so an item already placed above, or a second one
  // with the same id, isn't added again.
  const added = state.trips.flatMap(({ id, items }) =>
    items.filter((item) => waiting.delete(keyOfLine(id, item.id))).map((item) => toLine(item, id)),
  );
  const { trips: _trips, ...others } = state;
  const rows = {
    trips: taskList.join(tasks, taskList.sort(stored.trips)),
    lines: lineList.join([...kept, ...added], sorted),
  };
  const value: StoredShopping = { ...others, ...rows };
  const texts = `"trips":${textOfList(rows.trips)},"lines":${textOfList(rows.lines)}`;
  // Cuts the closing brace off the other fields and appends both lists: {"version":1} becomes
  // {"version":1,"trips":…,"lines":…}. The comma is valid because others holds at least the
  // version.
  const serializedValue = `${JSON.stringify(others).slice(0, -1)},${texts}}`;
  // Text and value must describe the same state, since the next reads hand this pair to
  // readStoredValue.
  latest = { text: serializedValue, value };
  return { key: TRIPS_KEY, serializedValue, value };
}

const keyOfLine = (tripId: string, id: string) => `${tripId} ${id}`;
/**
 * An item that already has the trip's id is returned as the same object, not as a copy.
 */
const toLine = (item: AutomaticReceiptItem, tripId: string): StoredLine =>
  item.tripId === tripId ? (item as StoredLine) : { ...item, tripId };

/** Changes the trips as they are stored now. The same state back stores nothing. */
export function changeAutomaticShopping(
  change: (state: AutomaticShoppingState) => AutomaticShoppingState,
): AutomaticShoppingState {
  return writePlanned([TRIPS_KEY], () => {
    const before = readAutomaticShoppingStrict();
    const state = change(before);
    // Compared by identity. A change that wants to store nothing must return the state it was
    // given, as an equal copy would still be written.
    return { state, writes: state === before ? [] : [planAutomaticShoppingWrite(state)] };
  }).state;
}

/** The trip, or the sentence that says why it can't be worked on. */
export function requireAutomaticTrip({ trips }: AutomaticShoppingState, tripId: string): AutomaticShoppingTrip {
  const trip = trips.find(({ id }) => id === tripId);
  // A deleted trip can still be in the list, marked by historyDeletedAt, and is refused like one
  // that isn't there.
  if (!trip || trip.historyDeletedAt) throw new Error(TRIP_DELETED);
  return trip;
}

/** Whoever still has a trip's id had the trip. */
export const TRIP_DELETED = "This shopping trip was deleted. Saved Pantry stock and prices remain unchanged.";

/**
 * Replaces a known trip in its place and puts a new one first. The result is a new state each
 * time, so returning it from a change leads to a write.
 */
export function withTrip(state: AutomaticShoppingState, trip: AutomaticShoppingTrip): AutomaticShoppingState {
  const isKnown = state.trips.some(({ id }) => id === trip.id);
  const trips = isKnown ? state.trips.map((one) => (one.id === trip.id ? trip : one)) : [trip, ...state.trips];
  return { ...state, trips };
}
