import { beforeEach, expect, test, vi } from "vitest";
import { STORAGE_KEYS } from "../../storage/keys";
import { installDeviceStore } from "../../testing/deviceStore";
import { buildSyncRecordKey, isLocalOnlySyncRecord, parseSyncRecordKey } from "../service/recordKeys";
import { readSyncClientState, type SyncClientState, saveSyncClientState, writeSyncClientState } from "./clientState";
import { readSyncConflicts, replaceSyncConflicts, type SyncConflict, upsertSyncConflict } from "./conflicts";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const LINK: SyncClientState = {
  schemaVersion: 1,
  transport: "http-service",
  householdId: "household-1",
  householdName: "Home",
  lastHouseholdRevision: 4,
  connectionState: "up-to-date",
};

function conflict(recordId: string, detectedAt: string, recordType = "pantry-item"): SyncConflict {
  const recordKey = buildSyncRecordKey("pantry", recordType, recordId);
  const address = { domain: "pantry", recordType, recordId };
  const versions = { serverRevision: 2, householdRevision: 9, payload: { name: "Leek" } };
  return {
    schemaVersion: 1,
    conflictId: "sync-conflict-1234",
    recordKey,
    ...address,
    storageKey: STORAGE_KEYS.pantryState,
    localChangeId: "record-change-1",
    localChangedAt: detectedAt,
    localPayload: { name: "Leeks" },
    remoteRecord: { recordKey, ...address, ...versions, originDeviceId: "device-2", changedAt: detectedAt },
    detectedAt,
  };
}

test("a link is stored in its usual form, and what is none counts as no link", () => {
  writeSyncClientState({ ...LINK, lastError: "x".repeat(1500), sharedScanCapturePullRevision: 2.5, pairingCode: "" });
  expect(readSyncClientState()).toEqual({ ...LINK, lastError: "x".repeat(1000) });
  for (const change of [{ transport: "pigeon" }, { connectionState: "not-configured" }]) {
    store.setItem(STORAGE_KEYS.syncClientState, JSON.stringify({ ...LINK, ...change }));
    expect(readSyncClientState()).toBeUndefined();
  }
});

test("a full store forgets nothing of how the connection stands, but refuses a new link", () => {
  store = installDeviceStore(10);
  expect(() => writeSyncClientState(LINK)).toThrow();
  saveSyncClientState(LINK);
  expect(readSyncClientState()).toEqual(LINK);
  replaceSyncConflicts([conflict("leek", "2026-05-01")]);
  expect(readSyncConflicts()).toHaveLength(1);
  expect(() => replaceSyncConflicts([], { throwOnStorageError: true })).toThrow("The original item was kept.");
});

test("what only a window remembers ends with what is stored: another window may have left the household", () => {
  writeSyncClientState(LINK);
  const write = vi.spyOn(store, "setItem").mockImplementation(() => {
    throw new DOMException("The store is full.", "QuotaExceededError");
  });
  saveSyncClientState({ ...LINK, connectionState: "offline" });
  write.mockRestore();
  expect(readSyncClientState()?.connectionState).toBe("offline");
  store.removeItem(STORAGE_KEYS.syncClientState);
  expect(readSyncClientState()).toBeUndefined();
});

test("conflicts are kept without what the records hold, one for each record", () => {
  replaceSyncConflicts([conflict("a b:c", "2026-05-02"), conflict("leek", "2026-05-01")]);
  upsertSyncConflict(conflict("a b:c", "2026-05-01"));
  const kept = readSyncConflicts();
  expect(kept.map(({ recordId }) => recordId)).toEqual(["leek", "a b:c"]);
  expect(kept[1]).toMatchObject({
    conflictId: "sync-conflict:pantry:pantry-item:a%20b%3Ac",
    detectedAt: "2026-05-02",
    remoteRecord: { serverRevision: 2, householdRevision: 9, payload: null, changedAt: "2026-05-02" },
  });
  expect(store.getItem(STORAGE_KEYS.syncConflicts)).not.toContain("Leek");
  upsertSyncConflict(conflict("1", "2026-05-03", "offline-shopping-capture"));
  expect(readSyncConflicts()).toHaveLength(2);
});

test("a list that is damaged anywhere hides no half of itself, and an earlier version's is read", () => {
  replaceSyncConflicts([conflict("leek", "2026-05-01")]);
  const packed = JSON.parse(store.getItem(STORAGE_KEYS.syncConflicts)!);
  const [[prefix, id, , ...rest]] = packed.conflicts;
  store.setItem(STORAGE_KEYS.syncConflicts, JSON.stringify({ ...packed, conflicts: [[prefix, id, 7, ...rest]] }));
  expect(readSyncConflicts()).toEqual([]);
  const plain = { schemaVersion: 1, conflicts: [conflict("leek", "2026-05-01")] };
  store.setItem(STORAGE_KEYS.syncConflicts, JSON.stringify(plain));
  expect(readSyncConflicts()).toMatchObject([{ localPayload: null, localChangeId: "record-change-1" }]);
});

test("a record's key leads back to it; kinds of earlier layouts stay on their device", () => {
  expect(parseSyncRecordKey("pantry:pantry-item:a%20b%3Ac")?.recordId).toBe("a b:c");
  for (const malformed of ["shopping-list:x", ":a:b", "a:b:", "a:b:%E0%A4%A"]) {
    expect(parseSyncRecordKey(malformed), malformed).toBeUndefined();
  }
  expect(isLocalOnlySyncRecord({ recordKey: "shopping-history:pending-shopping-receipt:1" })).toBe(true);
  expect(isLocalOnlySyncRecord({ recordType: "active-shop" })).toBe(true);
  expect(isLocalOnlySyncRecord({ recordKey: "pantry:pantry-item:1", storageKey: "provendi-ai.recipes" })).toBe(false);
});
