import { getDeviceStore } from "../../storage/deviceStore";
import { removeStoredValue, writeStorageBatch } from "../../storage/storedValues";
import { parseSyncRecordKey } from "../service/recordKeys";
import type { PlacedVersion, SharedStore } from "../service/sharedStore";
import { findSharedKind, SHARED_STORES } from "../service/sharedStores";
import { keepDamagedText } from "./firstDownload";
import { listRows, planSharedWrite, readEarlierValue, readSharedValue, toPayload } from "./sharedValues";
import { planOutboxWrite, readSyncOutbox, type WaitingChange } from "./waitingChanges";

// What a fault of the disk has damaged in this device's kitchen comes again from the household, which has all of it but
// the changes that still waited here.

export function listDamagedStores(): SharedStore[] {
  return SHARED_STORES.filter((store) => readSharedValue(store) === undefined);
}

/** Whether the record belongs to one of these stores. */
export function isRecordOf(stores: readonly SharedStore[], recordKey: string): boolean {
  const address = parseSyncRecordKey(recordKey);
  const store = address && findSharedKind(address)?.store;
  return store !== undefined && stores.includes(store);
}

/** Keeps the texts as they are: somebody may still make sense of them. */
export async function keepDamagedTexts(stores: readonly SharedStore[]): Promise<void> {
  for (const { key } of stores) await keepDamagedText(key, getDeviceStore()?.getItem(key) ?? "");
}

/** Leaves in the stores only what waits for the household and can be read. Answers with what to tell of the rest. */
export function clearDamagedStores(stores: readonly SharedStore[]): string | undefined {
  const outbox = readSyncOutbox();
  const lost: WaitingChange[] = [];
  const changes = outbox.changes.map((change): WaitingChange => {
    const isDue = stores.some(({ key }) => key === change.storageKey);
    return isDue ? { ...change, refusal: undefined } : change;
  });
  for (const store of stores) {
    const waiting = changes.filter(({ storageKey, operation }) => storageKey === store.key && operation === "upsert");
    const { value, found } = findReadable(store, new Map(waiting.map((change) => [change.recordKey, change])));
    lost.push(...waiting.filter(({ recordKey }) => !found.has(recordKey)));
    if (found.size > 0) writeStorageBatch([planSharedWrite(store, value)], "remote");
    else removeStoredValue(store.key, "remote");
  }
  writeStorageBatch([planOutboxWrite({ ...outbox, changes: changes.filter((change) => !lost.includes(change)) })]);
  if (lost.length === 0) return undefined;
  const names = new Set(lost.map(({ displayNameHint }) => displayNameHint ?? "a record without a name"));
  return `Some of this device's data was damaged and came again from the household. Its newest changes are lost: ${[...names].slice(0, 5).join(", ")}.`;
}

function findReadable(store: SharedStore, waiting: ReadonlyMap<string, WaitingChange>) {
  const found = new Set<string>();
  let value = store.untouched;
  try {
    const damaged = readEarlierValue(store, getDeviceStore()?.getItem(store.key) ?? undefined);
    for (const record of store.records) {
      const versions = new Map<string, PlacedVersion>();
      for (const { recordKey, recordId, row } of listRows(store, record, damaged)) {
        const change = waiting.get(recordKey);
        const payload = change && toPayload(record, row);
        if (!change || !record.isValid(payload, recordId)) continue;
        found.add(recordKey);
        versions.set(recordId, { payload, changedAt: change.changedAt });
      }
      if (versions.size > 0) value = record.place(value, versions);
    }
  } catch {
    // Not even its form is left.
    found.clear();
  }
  return { value, found };
}
