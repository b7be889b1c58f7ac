import { type IDBPDatabase, openDB } from "idb";
import { isOneOf, isRecord, parseJson } from "../../base/guards";
import { loadBooksWithRecipes } from "../../recipes/books/startupBooks";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import {
  removeStoredValue,
  replaceStoredTexts,
  type StorageBatchEntry,
  writeStorageBatch,
  writeStoredValue,
} from "../../storage/storedValues";
import { copyStoredTexts, withStoredData } from "../../storage/withStoredData";
import { parseSyncRecordKey } from "../service/recordKeys";
import { type PlacedVersion, SINGLE_RECORD_ID } from "../service/sharedStore";
import { findSharedKind, SHARED_STORES } from "../service/sharedStores";
import { planClientStateWrite, readSyncClientState } from "./clientState";
import { clearSyncConflicts } from "./conflicts";
import { planRecordIndexWrite } from "./recordIndex";
import { planSharedWrite, readEarlierValue, readSharedValue, toPayload, walkRows } from "./sharedValues";
import { createEmptySyncOutbox, planOutboxWrite, readSyncOutbox } from "./waitingChanges";

/**
 * A device that joins a household takes over its kitchen. Until that has come whole, its own one waits in a database: two
 * large kitchens don't fit into the device's store.
 */
const DATABASE = "provendi-ai-set-aside-kitchen";
const TEXTS = "texts";
const KEY = STORAGE_KEYS.householdJoinBackup;

const KITCHEN_KEYS = SHARED_STORES.map(({ key }) => key);
const { syncClientState, syncOutbox, syncRecordIndex } = STORAGE_KEYS;
const REPLACED_KEYS = [...KITCHEN_KEYS, syncClientState, syncOutbox, syncRecordIndex, KEY];

/** "own": the device keeps its kitchen, and the household has yet to get all of it. */
type Stage = "asked" | "set-aside" | "own";

function readStage(): Stage | undefined {
  const stored = parseJson(getDeviceStore()?.getItem(KEY) ?? "");
  return isRecord(stored) && isOneOf(stored.stage, ["asked", "set-aside", "own"]) ? stored.stage : undefined;
}

/** Called where the device notes its household, once its user has agreed. */
export function askForFirstDownload(): void {
  writeStoredValue(KEY, { stage: "asked" satisfies Stage });
}

export function isFirstDownloadOpen(): boolean {
  const stage = readStage();
  return stage !== undefined && stage !== "own";
}

/** In place of a first download, for a device that brings its kitchen into the household. */
export function keepOwnKitchen(): void {
  writeStoredValue(KEY, { stage: "own" satisfies Stage });
}

export function isBringingKitchen(): boolean {
  return readStage() === "own";
}

/** Sets this device's kitchen aside, once. A download that was cut off goes on from where it was. */
export async function startFirstDownload(): Promise<void> {
  while (readStage() === "asked") {
    const texts = readKitchen();
    await withDatabase(async (database) => {
      const work = database.transaction(TEXTS, "readwrite", { durability: "strict" });
      // What an earlier attempt has taken out of the store already is here, and stays.
      await Promise.all([...[...texts].map(([key, text]) => work.store.put(text, key)), work.done]);
    });
    await copyStoredTexts(REPLACED_KEYS);
    await withStoredData(() => {
      const now = readKitchen();
      // Somebody wrote into it meanwhile: it is copied again.
      if (now.size !== texts.size || [...now].some(([key, text]) => texts.get(key) !== text)) return;
      const state = readSyncClientState();
      if (!state) throw new Error("This device has left its household.");
      clearSyncConflicts();
      const writes = [
        planClientStateWrite({ ...state, lastHouseholdRevision: 0, lastSyncAt: undefined }),
        planOutboxWrite(createEmptySyncOutbox()),
        planRecordIndexWrite(new Map()),
        { key: KEY, serializedValue: JSON.stringify({ stage: "set-aside" satisfies Stage }) },
      ];
      // What is left of a kitchen may be written into, and would then take the place of the whole one.
      replaceStoredTexts(replaceKitchen(writes));
    });
  }
}

/** The texts of a kitchen that has these alone. */
function replaceKitchen(writes: readonly StorageBatchEntry[]): Map<string, string | null> {
  const texts = new Map<string, string | null>(KITCHEN_KEYS.map((key) => [key, null]));
  for (const { key, serializedValue } of writes) texts.set(key, serializedValue);
  return texts;
}

/** The household's kitchen has come whole. */
export async function finishFirstDownload(): Promise<void> {
  await showWholeKitchen();
  await forgetSetAsideKitchen();
}

/** Both kitchens are one, here and in the household. */
export async function finishBringingKitchen(): Promise<void> {
  if (isBringingKitchen()) await showWholeKitchen();
}

function showWholeKitchen(): Promise<void> {
  return withStoredData(() => {
    removeStoredValue(KEY, "remote");
    loadBooksWithRecipes();
  });
}

export async function forgetSetAsideKitchen(): Promise<void> {
  await withDatabase((database) => database.clear(TEXTS));
}

/**
 * For a device that leaves before that: what this answers puts its own kitchen back, with what was written here since. It
 * is called in the same task that clears the link.
 */
export async function prepareKitchenReturn(): Promise<() => void> {
  if (!isFirstDownloadOpen()) return () => removeStoredValue(KEY, "remote");
  if (readStage() === "asked") return prepareMissingPart();
  const texts = await readSetAsideKitchen();
  return () => {
    const writes = SHARED_STORES.flatMap((store): StorageBatchEntry[] => {
      const text: string | undefined = texts.get(store.key);
      let value = readEarlierValue(store, text);
      const added = findWrittenHere(store.key);
      for (const record of store.records) {
        const versions = added.get(record.recordType);
        if (versions) value = record.place(value, versions);
      }
      if (added.size > 0) return [planSharedWrite(store, value)];
      return text === undefined ? [] : [{ key: store.key, serializedValue: text }];
    });
    // On a full device, one kitchen makes room for the other.
    replaceStoredTexts(replaceKitchen(writes).set(KEY, null));
  };
}

/** All of the kitchen is still here, unless the browser ended while it was being set aside. */
async function prepareMissingPart(): Promise<() => void> {
  const texts = await readSetAsideKitchen().catch(() => new Map<string, string>());
  return () => {
    const present = readKitchen();
    const missing = [...texts].flatMap(([key, serializedValue]) => (present.has(key) ? [] : { key, serializedValue }));
    writeStorageBatch(missing, "remote");
    removeStoredValue(KEY, "remote");
  };
}

function readSetAsideKitchen(): Promise<Map<string, string>> {
  return withDatabase(async (database) => {
    const work = database.transaction(TEXTS);
    const [keys, texts] = await Promise.all([work.store.getAllKeys(), work.store.getAll()]);
    return new Map(keys.map((key, at) => [String(key), String(texts[at])]));
  });
}

/** By their types. What there is one of in each kitchen stays as it was here. */
function findWrittenHere(storageKey: string): Map<string, Map<string, PlacedVersion>> {
  const found = new Map<string, Map<string, PlacedVersion>>();
  for (const change of readSyncOutbox().changes) {
    const address = parseSyncRecordKey(change.recordKey);
    const kind = address && findSharedKind(address);
    const isOwn = change.storageKey === storageKey && change.operation === "upsert";
    if (!isOwn || !kind || address.recordId === SINGLE_RECORD_ID) continue;
    const value = readSharedValue(kind.store);
    const rows = value === undefined ? [] : [...walkRows(kind.store, kind.record, value)];
    const row = rows.find(({ recordKey }) => recordKey === change.recordKey);
    if (!row) continue;
    const versions = found.get(address.recordType) ?? new Map<string, PlacedVersion>();
    versions.set(address.recordId, { payload: toPayload(kind.record, row.row), changedAt: change.changedAt });
    found.set(address.recordType, versions);
  }
  return found;
}

function readKitchen(): Map<string, string> {
  const store = getDeviceStore();
  return new Map(
    KITCHEN_KEYS.flatMap((key): [string, string][] => {
      const text = store?.getItem(key);
      return typeof text === "string" ? [[key, text]] : [];
    }),
  );
}

async function withDatabase<Result>(work: (database: IDBPDatabase) => Promise<Result>): Promise<Result> {
  const database = await openDB(DATABASE, 1, { upgrade: (created) => void created.createObjectStore(TEXTS) });
  try {
    return await work(database);
  } finally {
    database.close();
  }
}
