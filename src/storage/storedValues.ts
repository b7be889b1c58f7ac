import { isQuotaError } from "../base/errors";
import { areDistinct } from "../base/guards";
import { notifyStorageChange, type StorageChangeSource } from "./changeBus";
import { type DeviceStore, getDeviceStore } from "./deviceStore";
import { RETIRED_STORAGE_KEYS, STORAGE_KEYS } from "./keys";
import { noteWrite } from "./turns";

/** What a read found. The value is the caller's fallback unless the status is `available`. */
export interface StorageReadResult<T> {
  value: T;
  status: "available" | "missing" | "malformed";
  key: string;
  /** The key the value came from; absent when there was none. */
  sourceKey?: string;
  error?: string;
}

export interface StorageBatchEntry {
  key: string;
  /** The JSON text to store. */
  serializedValue: string;
  /** What the text says, where its writer has it at hand: household sync then finds by identity what has changed. */
  value?: unknown;
}

/** A finished change of one key, as household sync records it. */
export interface StoredChange {
  key: string;
  operation: "upsert" | "remove";
  serializedValue?: string;
  value?: unknown;
  previousValue?: string;
}

/** What a writer made its text from: it gets the same objects back while the text stands. */
export interface WrittenValue<T> {
  readonly text: string;
  readonly value: T;
}

/**
 * Reads a registered key. Never throws. The value is frozen and shared by all readers of the same stored text: an
 * unchanged key is parsed once, and a change is written as a new value.
 */
export function readStoredValue<T>(
  key: string,
  fallback: T,
  { validate, written }: { validate?: (value: unknown) => boolean; written?: WrittenValue<T> } = {},
): StorageReadResult<T> {
  try {
    const text = getDeviceStore()?.getItem(key) ?? null;
    if (written && text === written.text) return { value: written.value, status: "available", key, sourceKey: key };
    if (text === null) {
      parsed.delete(key);
      return { value: fallback, status: "missing", key };
    }
    const { value, accepted } = text === "" ? { value: fallback, accepted: undefined } : parseOnce(key, text);
    if (validate && !accepted?.has(validate)) {
      if (!validate(value)) {
        return { value: fallback, status: "malformed", key, sourceKey: key, error: "Validation failed" };
      }
      accepted?.add(validate);
    }
    return { value: value as T, status: "available", key, sourceKey: key };
  } catch (error) {
    const message = error instanceof Error && error.message ? error.message : "Unknown parse error";
    return { value: fallback, status: "malformed", key, sourceKey: key, error: message };
  }
}

/** Writes one value as JSON. Throws the store's own error when it can't be kept. */
export function writeStoredValue(key: string, value: object | string | number | boolean | null): void {
  writeStoredString(key, JSON.stringify(value));
}

/** Writes one text that is JSON already. */
export function writeStoredString(key: string, serializedValue: string): void {
  writeStorageBatch([{ key, serializedValue }]);
}

/**
 * Writes several keys, or none of them: after a failure every key has its previous value again. What came from the
 * household is written as "remote", so that it isn't sent back there.
 */
export function writeStorageBatch(entries: readonly StorageBatchEntry[], source: StorageChangeSource = "local"): void {
  if (entries.length === 0) return;
  const keys = entries.map(({ key }) => key);
  if (!areDistinct(keys)) {
    throw new Error("A browser-storage transaction cannot contain the same key more than once.");
  }
  noteWrite(keys);
  const store = openDeviceStore();
  const before = store.hold(keys);
  const storeAll = () => {
    try {
      for (const { key, serializedValue } of entries) store.setItem(key, serializedValue);
    } catch (error) {
      before.putBack();
      throw error;
    }
  };
  try {
    storeAll();
  } catch (error) {
    if (!isQuotaError(error) || !makeRoom(store, keys)) throw error;
    storeAll();
  }
  if (source === "remote") {
    for (const { key } of entries) notifyStorageChange(key, source);
    return;
  }
  entries.forEach(({ key, serializedValue, value }, index) => {
    const previousValue = before.texts[index] ?? undefined;
    reportStoredChange({ key, operation: "upsert", serializedValue, value, previousValue });
  });
}

export function removeStoredValue(key: string, source: StorageChangeSource = "local"): void {
  noteWrite([key]);
  const store = openDeviceStore();
  const previousValue = store.getItem(key) ?? undefined;
  store.removeItem(key);
  if (source === "remote") notifyStorageChange(key, source);
  else reportStoredChange({ key, operation: "remove", previousValue });
}

/**
 * Makes these keys hold other data, or nothing where the text is null: all of them, or none. Other windows hear of it as
 * of records that came from elsewhere. What fits in the end fits on the way, and no key is empty in between.
 */
export function replaceStoredTexts(texts: ReadonlyMap<string, string | null>): void {
  const keys = [...texts.keys()];
  noteWrite(keys);
  const store = openDeviceStore();
  const replaceAll = () => {
    for (const [key, text] of texts) if (text === null) store.removeItem(key);
    let waiting = [...texts].flatMap(([key, text]) => (text === null ? [] : [{ key, text }]));
    while (waiting.length > 0) {
      // What finds no room waits until others have shrunk.
      const refused: { key: string; text: string; error: unknown }[] = [];
      for (const { key, text } of waiting) {
        try {
          store.setItem(key, text);
        } catch (error) {
          refused.push({ key, text, error });
        }
      }
      if (refused.length === waiting.length) throw refused[0]!.error;
      waiting = refused;
    }
  };
  store.copy.changeWhole(replaceAll, store.hold(keys).putBack);
  for (const key of keys) notifyStorageChange(key, "remote");
}

/**
 * What every finished write ends with: household sync records it, then all windows hear of it. Only stores that
 * write their key past this module call it themselves.
 */
function reportStoredChange(change: StoredChange): void {
  try {
    recordChange?.(change);
  } catch (error) {
    console.error("[Provendi] Local data saved, but household sync could not take note of it.", error);
  }
  notifyStorageChange(change.key);
}

let recordChange: ((change: StoredChange) => void) | undefined;

/** Household sync hands in its bookkeeping here. Without it nothing is recorded, as on a device without a household. */
export function registerSyncRecorder(recorder: (change: StoredChange) => void): void {
  recordChange = recorder;
}

interface ParsedText {
  text: string;
  value: unknown;
  /** The validators that this value has passed. */
  accepted: WeakSet<(value: unknown) => boolean>;
}

const parsed = new Map<string, ParsedText>();

function parseOnce(key: string, text: string): ParsedText {
  let known = parsed.get(key);
  if (known?.text !== text) {
    known = { text, value: freeze(JSON.parse(text)), accepted: new WeakSet() };
    parsed.set(key, known);
  }
  return known;
}

function freeze<T>(value: T): T {
  if (typeof value === "object" && value !== null) {
    for (const member of Object.values(value)) freeze(member);
    Object.freeze(value);
  }
  return value;
}

const NO_STORE = "Nothing was saved: this browser keeps no data for Provendi. Allow site data and try again.";

function openDeviceStore(): DeviceStore {
  const store = getDeviceStore();
  if (!store) throw new Error(NO_STORE);
  return store;
}

/** Drops what can be worked out again and what nothing reads any more, and says whether there was any. */
function makeRoom(store: DeviceStore, keysInUse: readonly string[]): boolean {
  const spare = [STORAGE_KEYS.recipeAvailabilityCache, ...Object.values(RETIRED_STORAGE_KEYS)].filter(
    (key) => !keysInUse.includes(key) && store.getItem(key) !== null,
  );
  for (const key of spare) store.removeItem(key);
  return spare.length > 0;
}
