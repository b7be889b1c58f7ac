import { isFilledText, isRecord, type PlainRecord } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import { mapChanged } from "../base/reuse";
import { STORAGE_KEYS } from "../storage/keys";
import {
  byId,
  idOfRow,
  listedRecord,
  placeById,
  type SharedRecord,
  type SharedStore,
} from "../sync/service/sharedStore";
import { isAutomaticShoppingState, isSlipReader, isStoredLine, isStoredTask } from "./receiptGuard";
import type { SlipReader, StoredShopping } from "./receiptRecords";
import { readStoredShopping } from "./storedTasks";

/** What nobody else may know: earlier releases kept some of it within their tasks. */
const OWN =
  /token|secret|credential|password|consent|authorization|apiKey|accessKey|connectionId|requestId|allowAi|retryOnConnection|retryRequested|controller|signal|stockWhenReady|autoStockValidated|sharedEvidenceNeedsSync/i;

/** A record without what belongs to its device alone, at any depth. The very same one where it holds nothing of that. */
const withoutOwn = memoizeByObject((record: object): unknown => leaveOut(record));

function leaveOut(value: unknown): unknown {
  if (Array.isArray(value)) return mapChanged(value, leaveOut);
  if (!isRecord(value)) return value;
  const before = Object.entries(value);
  const after = before.flatMap(([name, member]) => (OWN.test(name) ? [] : [[name, leaveOut(member)] as const]));
  const isSame = after.length === before.length && after.every(([, member], at) => member === before[at]![1]);
  return isSame ? value : Object.fromEntries(after);
}

const holdsNothingOwn = (payload: unknown) => isRecord(payload) && withoutOwn(payload) === payload;

const task: SharedRecord<StoredShopping> = {
  recordType: "receipt-task",
  label: "Till slip",
  list: (value) => readStoredShopping(value).trips,
  idOf: idOfRow,
  toPayload: (row) => withoutOwn(row as object),
  isValid: (payload, recordId) => idOfRow(payload) === recordId && isStoredTask(payload) && holdsNothingOwn(payload),
  joining: { lists: { captures: byId, shoppingItems: byId } },
  place(value, versions) {
    const stored = readStoredShopping(value);
    return { ...stored, trips: placeById(stored.trips, versions) };
  },
};

const idOfLine = (row: unknown) =>
  isRecord(row) && isFilledText(row.tripId) && isFilledText(row.id) ? `${row.tripId} ${row.id}` : undefined;

const line: SharedRecord<StoredShopping> = {
  recordType: "receipt-line",
  label: "Till-slip item",
  list: (value) => readStoredShopping(value).lines,
  idOf: idOfLine,
  toPayload: (row) => withoutOwn(row as object),
  isValid: (payload, recordId) => idOfLine(payload) === recordId && isStoredLine(payload) && holdsNothingOwn(payload),
  place(value, versions) {
    const stored = readStoredShopping(value);
    return { ...stored, lines: placeById(stored.lines, versions, (payload: PlainRecord) => payload, idOfLine) };
  },
};

const readersOf = ({ readers = [] }: StoredShopping): readonly unknown[] => readers;

/** Both devices see their own name when they write it at once: the household takes one of them. */
const reader: SharedRecord<StoredShopping> = {
  ...(listedRecord({
    recordType: "slip-reader",
    label: "Reading of a till slip",
    isValid: isSlipReader,
    joining: { together: [["readingId", "after", "deviceId", "deviceName", "isOver"]] },
  }) as unknown as SharedRecord<StoredShopping>),
  list: (value) => readersOf(readStoredShopping(value)),
  findObjection(held, next) {
    const [before, after] = [held, next] as [SlipReader, SlipReader | undefined];
    return !after || after.readingId === before.readingId || after.after === before.readingId
      ? undefined
      : "Another device reads this till slip.";
  },
  place(value, versions) {
    const stored = readStoredShopping(value);
    return { ...stored, readers: placeById(readersOf(stored), versions) as readonly SlipReader[] };
  },
};

/** The tasks of till slips and scanned packages. Lines may come before their task, so these are asked for at the end. */
export const taskStore: SharedStore<StoredShopping> = {
  key: STORAGE_KEYS.automaticShopping,
  domain: "receipt-tasks",
  untouched: { version: 1, trips: [], lines: [] },
  isReadable: isAutomaticShoppingState,
  records: [task, line, reader],
  settle(value) {
    const stored = readStoredShopping(value);
    const known = new Set(stored.trips.map(idOfRow));
    // Somebody typed a slip that somebody else deleted meanwhile.
    const lines = stored.lines.filter((row) => !isStoredLine(row) || known.has(row.tripId));
    const readers = readersOf(stored).filter((row) => known.has(idOfRow(row)));
    const isSame = lines.length === stored.lines.length && readers.length === readersOf(stored).length;
    return isSame ? value : { ...stored, lines, readers: readers as readonly SlipReader[] };
  },
};
