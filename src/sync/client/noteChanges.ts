import { createPrefixedId } from "../../base/ids";
import { nameOfRecord } from "../../base/recordName";
import { isSameValue } from "../../base/sameValue";
import { type DeviceStore, getDeviceStore } from "../../storage/deviceStore";
import type { StoredChange } from "../../storage/storedValues";
import { registerSyncRecorder, writeStorageBatch } from "../../storage/storedValues";
import { buildMutationIntent } from "../service/mutationIntent";
import { buildSyncRecordKey } from "../service/recordKeys";
import type { SharedRecord, SharedStore } from "../service/sharedStore";
import { findSharedStore } from "../service/sharedStores";
import { findKnownRecords, planLostRecords } from "./fetchAgain";
import { isSharingKitchen } from "./link";
import { type RecordIndex, readRecordIndex } from "./recordIndex";
import { readEarlierValue, rememberSharedValue, toPayload } from "./sharedValues";
import { withSpareRoom } from "./spareRoom";
import {
  nextLocalRevision,
  planOutboxWrite,
  readSyncOutbox,
  type SyncOutbox,
  type WaitingChange,
} from "./waitingChanges";

/** From here on every change of what is shared waits for the household, written in the same task as the change itself. */
export function noteSharedChanges(): void {
  registerSyncRecorder(recordSyncStorageChange);
}

/** Devices whose store had room for a change and none for its note. Only comparing finds such a change. */
export const unnoted = new WeakSet<DeviceStore>();

export function recordSyncStorageChange(change: StoredChange): void {
  try {
    note(change);
  } catch {
    noteAtLast(change);
  }
}

/** A store may refuse one write and take the next. */
function noteAtLast(change: StoredChange): void {
  try {
    note(change);
  } catch (error) {
    unnoted.add(getDeviceStore()!);
    throw error;
  }
}

function note({ key, serializedValue, value, previousValue }: StoredChange): void {
  const store = findSharedStore(key);
  if (!store) return;
  const before = readEarlierValue(store, previousValue);
  const after = value ?? readEarlierValue(store, serializedValue);
  if (serializedValue !== undefined) rememberSharedValue(key, serializedValue, after);
  if (!isSharingKitchen()) return;
  const index = readRecordIndex();
  const changes = findRecordChanges(store, before, after).map((change) => withSoundBase(change, index));
  // A store that is begun anew was lost, where the household has records of it.
  const isAnew = before === store.untouched;
  const lost = isAnew ? findKnownRecords(index, [store]) : [];
  const outbox = isAnew ? withoutStore(readSyncOutbox(), key) : readSyncOutbox();
  const noted = [
    ...(changes.length > 0 ? [planOutboxWrite(noteInOutbox(outbox, index, changes))] : []),
    ...(lost.length > 0 ? [planLostRecords(lost)] : []),
  ];
  if (noted.length > 0) withSpareRoom(() => writeStorageBatch(noted));
}

/** What waited of a store that was lost went with it. Sent now, it would name what has taken its place. */
function withoutStore(outbox: SyncOutbox, storageKey: string): SyncOutbox {
  const isLost = (change: WaitingChange) => change.storageKey === storageKey && change.operation === "upsert";
  return { ...outbox, changes: outbox.changes.filter((change) => !isLost(change)) };
}

/**
 * What was damaged or lost here is good in the household. Whoever makes it anew adds to that what it has now, and takes
 * nothing away.
 */
function withSoundBase(change: RecordChange, index: RecordIndex): RecordChange {
  const { store, record, recordId, previous, next } = change;
  if (next === undefined || (previous !== undefined && record.isValid(previous, recordId))) return change;
  const known = index.get(buildSyncRecordKey(store.domain, record.recordType, recordId));
  return known?.fingerprint ? { ...change, previous: {} } : change;
}

export interface RecordChange {
  readonly store: SharedStore;
  readonly record: SharedRecord;
  readonly recordId: string;
  /** Absent where there was none. */
  readonly previous?: unknown;
  /** Absent where the record was deleted. */
  readonly next?: unknown;
}

export function findRecordChanges(store: SharedStore, before: unknown, after: unknown): RecordChange[] {
  return store.records.flatMap((record) => {
    const [old, now] = withoutCommonEnds(record.list(before), record.list(after));
    const previousById = new Map(old.map((row) => [record.idOf(row), row]));
    const nextById = new Map(now.map((row) => [record.idOf(row), row]));
    previousById.delete(undefined);
    nextById.delete(undefined);
    return [...new Set([...previousById.keys(), ...nextById.keys()])].flatMap((recordId): RecordChange[] => {
      const [from, to] = [previousById.get(recordId), nextById.get(recordId)];
      if (from === to) return [];
      const previous = from === undefined ? undefined : toPayload(record, from);
      const next = to === undefined ? undefined : toPayload(record, to);
      const isSame =
        previous !== undefined &&
        next !== undefined &&
        (isSameValue(previous, next) || isSameValue(toCompared(record, previous), toCompared(record, next)));
      return isSame ? [] : [{ store, record, recordId: recordId!, previous, next }];
    });
  });
}

function toCompared(record: SharedRecord, payload: unknown): unknown {
  return record.toCompared ? record.toCompared(payload) : payload;
}

/** Most writes change one row of many, and the others stay the same objects. */
function withoutCommonEnds(old: readonly unknown[], now: readonly unknown[]): [readonly unknown[], readonly unknown[]] {
  const shorter = Math.min(old.length, now.length);
  let start = 0;
  while (start < shorter && old[start] === now[start]) start += 1;
  let end = 0;
  while (end < shorter - start && old[old.length - 1 - end] === now[now.length - 1 - end]) end += 1;
  return [old.slice(start, old.length - end), now.slice(start, now.length - end)];
}

/** The list with these changes: each record has one, which names all that was changed since the household had it. */
export function noteInOutbox(outbox: SyncOutbox, index: RecordIndex, changes: readonly RecordChange[]): SyncOutbox {
  const waiting = new Map(outbox.changes.map((change) => [change.recordKey, change]));
  const changedAt = new Date().toISOString();
  let revision = nextLocalRevision(outbox);
  for (const { store, record, recordId, previous, next } of changes) {
    const recordKey = buildSyncRecordKey(store.domain, record.recordType, recordId);
    const replaced = waiting.get(recordKey);
    const known = index.get(recordKey);
    const wasDeleted = replaced ? replaced.operation === "delete" : known !== undefined && !known.fingerprint;
    const madeAnew = replaced?.madeAnew ?? (next !== undefined && wasDeleted);
    const name = nameOfRecord(next ?? previous);
    const change: WaitingChange = {
      changeId: createPrefixedId("record-change"),
      recordKey,
      storageKey: store.key,
      operation: next === undefined ? "delete" : "upsert",
      // Where the browser ended between the two, only one of them is up to date.
      baseServerRevision: Math.max(replaced?.baseServerRevision ?? 0, known?.serverRevision ?? 0),
      localRevision: revision,
      changedAt,
      mutationIntent: buildMutationIntent({
        previous,
        next,
        epoch: outbox.mutationEpoch,
        revision,
        replaced: replaced?.mutationIntent,
        rules: record.joining,
      }),
      ...(madeAnew && { madeAnew }),
      ...(name && { displayNameHint: name }),
    };
    waiting.set(recordKey, change);
    revision += 1;
  }
  return { ...outbox, nextLocalRevision: revision, changes: [...waiting.values()] };
}
