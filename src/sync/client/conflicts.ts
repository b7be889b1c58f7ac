import { isFiniteNumber, isListOf, isOneOf, isRecord, isText, parseJson } from "../../base/guards";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { removeStoredValue, writeStoredValue } from "../../storage/storedValues";
import { isLocalOnlySyncRecord, parseSyncRecordKey, type SyncRecordAddress } from "../service/recordKeys";
import { createUnsavedCopy } from "./unsavedCopy";

/** A change that the household refused, since the record had changed there. Both versions are read afresh when needed. */
export interface SyncConflict extends SyncRecordAddress {
  readonly schemaVersion: 1;
  readonly conflictId: string;
  readonly recordKey: string;
  readonly storageKey: string;
  readonly localChangeId: string;
  readonly localChangedAt: string;
  readonly localPayload: unknown;
  readonly remoteRecord: ConflictingRecord;
  readonly detectedAt: string;
}

/** The household's version. */
interface ConflictingRecord extends SyncRecordAddress {
  readonly recordKey: string;
  readonly serverRevision: number;
  readonly householdRevision: number;
  readonly payload: unknown;
  readonly mediaObjects?: readonly unknown[];
  readonly mediaReferences?: readonly unknown[];
  readonly deletedAt?: string;
  readonly originDeviceId: string;
  readonly changedAt: string;
}

/** The stored form: what records share is written once, and their values aren't written at all. */
interface PackedSyncConflicts {
  readonly schemaVersion: 2;
  readonly detectedAt: string;
  readonly prefixes: readonly string[];
  readonly storageKeys: readonly string[];
  readonly conflicts: readonly PackedConflict[];
}

type PackedConflict = readonly [
  prefix: number,
  encodedId: string,
  storageKey: number,
  serverRevision: number,
  householdRevision: number,
  isDeleted: number,
];

const unsaved = createUnsavedCopy<readonly SyncConflict[]>(STORAGE_KEYS.syncConflicts);

export function readSyncConflicts(): readonly SyncConflict[] {
  const stored = parseJson(getDeviceStore()?.getItem(STORAGE_KEYS.syncConflicts) ?? "");
  return (unsaved.get() ?? unpack(stored) ?? readPlainForm(stored)).filter(
    (conflict) => !isLocalOnlySyncRecord(conflict),
  );
}

/** Replaces the list. Without room this window alone remembers it, or the caller asks for an error. */
export function replaceSyncConflicts(
  conflicts: readonly SyncConflict[],
  { throwOnStorageError = false } = {},
): readonly SyncConflict[] {
  const kept = conflicts.map(stripPayloads).filter((conflict) => !isLocalOnlySyncRecord(conflict));
  try {
    writeStoredValue(STORAGE_KEYS.syncConflicts, pack(kept));
    unsaved.drop();
  } catch (error) {
    if (throwOnStorageError) {
      const sentence = "Automatic household recovery could not be saved. The original item was kept.";
      throw new Error(sentence, { cause: error });
    }
    unsaved.keep(kept);
  }
  return kept;
}

/** Each record has one conflict at most. */
export function upsertSyncConflict(conflict: SyncConflict): readonly SyncConflict[] {
  const others = readSyncConflicts().filter(({ recordKey }) => recordKey !== conflict.recordKey);
  return replaceSyncConflicts([...others, conflict]);
}

export function removeSyncConflict(conflictId: string, options?: { throwOnStorageError?: boolean }) {
  const others = readSyncConflicts().filter((conflict) => conflict.conflictId !== conflictId);
  return replaceSyncConflicts(others, options);
}

export function clearSyncConflicts(): void {
  unsaved.drop();
  removeStoredValue(STORAGE_KEYS.syncConflicts);
}

function stripPayloads(conflict: SyncConflict): SyncConflict {
  const { mediaObjects: _objects, mediaReferences: _references, ...remoteRecord } = conflict.remoteRecord;
  return {
    ...conflict,
    conflictId: `sync-conflict:${conflict.recordKey}`,
    localPayload: null,
    remoteRecord: { ...remoteRecord, payload: null },
  };
}

function pack(conflicts: readonly SyncConflict[]): PackedSyncConflicts {
  const prefixes: string[] = [];
  const storageKeys: string[] = [];
  const placeIn = (table: string[], text: string) => {
    const place = table.indexOf(text);
    return place < 0 ? table.push(text) - 1 : place;
  };
  const packed = conflicts.flatMap(({ recordKey, storageKey, remoteRecord }): PackedConflict[] => {
    const address = parseSyncRecordKey(recordKey);
    if (!address) return [];
    const prefix = `${address.domain}:${address.recordType}:`;
    const { serverRevision, householdRevision, deletedAt } = remoteRecord;
    const [atPrefix, atKey] = [placeIn(prefixes, prefix), placeIn(storageKeys, storageKey)];
    return [[atPrefix, recordKey.slice(prefix.length), atKey, serverRevision, householdRevision, deletedAt ? 1 : 0]];
  });
  const latest = conflicts
    .map(({ detectedAt }) => detectedAt)
    .sort()
    .at(-1);
  return {
    schemaVersion: 2,
    detectedAt: latest ?? new Date().toISOString(),
    prefixes,
    storageKeys,
    conflicts: packed,
  };
}

/** Undefined where anything is out of order: half a list would hide conflicts. */
function unpack(stored: unknown): SyncConflict[] | undefined {
  if (!isRecord(stored) || stored.schemaVersion !== 2 || !isText(stored.detectedAt)) return undefined;
  const { detectedAt, prefixes, storageKeys, conflicts } = stored;
  if (!isListOf(prefixes, isText) || !isListOf(storageKeys, isText) || !isListOf(conflicts, isPackedConflict)) {
    return undefined;
  }
  const unpacked = conflicts.map(([atPrefix, encodedId, atKey, serverRevision, householdRevision, isDeleted]) => {
    const recordKey = `${prefixes[atPrefix]}${encodedId}`;
    const address = prefixes[atPrefix] ? parseSyncRecordKey(recordKey) : undefined;
    const storageKey = storageKeys[atKey];
    if (!address || !storageKey) return undefined;
    const remoteRecord: ConflictingRecord = {
      recordKey,
      ...address,
      serverRevision,
      householdRevision,
      payload: null,
      ...(isDeleted === 1 && { deletedAt: detectedAt }),
      originDeviceId: "",
      changedAt: detectedAt,
    };
    return {
      schemaVersion: 1 as const,
      conflictId: `sync-conflict:${recordKey}`,
      recordKey,
      ...address,
      storageKey,
      localChangeId: "",
      localChangedAt: detectedAt,
      localPayload: null,
      remoteRecord,
      detectedAt,
    };
  });
  return unpacked.every((conflict) => conflict !== undefined) ? unpacked : undefined;
}

function isPackedConflict(value: unknown): value is PackedConflict {
  return (
    Array.isArray(value) &&
    value.length === 6 &&
    value.every((member, place) => (place === 1 ? isText(member) : isFiniteNumber(member))) &&
    isOneOf(value[5], [0, 1])
  );
}

/** As earlier versions stored it. */
function readPlainForm(stored: unknown): SyncConflict[] {
  if (!isRecord(stored) || stored.schemaVersion !== 1) return [];
  return isListOf(stored.conflicts, isConflict) ? stored.conflicts.map(stripPayloads) : [];
}

const TEXTS = [
  "conflictId",
  "recordKey",
  "recordId",
  "recordType",
  "domain",
  "storageKey",
  "localChangeId",
  "localChangedAt",
  "detectedAt",
] as const satisfies (keyof SyncConflict)[];

function isConflict(value: unknown): value is SyncConflict {
  return (
    isRecord(value) &&
    value.schemaVersion === 1 &&
    TEXTS.every((name) => isText(value[name])) &&
    isRecord(value.remoteRecord) &&
    isText(value.remoteRecord.recordKey) &&
    isFiniteNumber(value.remoteRecord.serverRevision)
  );
}
