import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createHousehold, deleteHousehold, listDevices } from "../../src/sync/service/households";
import { createPairingInvite, joinHousehold } from "../../src/sync/service/invites";
import type { StoredRecord } from "../../src/sync/service/serviceStore";
import { createEmptyHouseholdServiceState, createStateStore } from "../../src/sync/service/stateStore";
import { openHouseholdDatabase } from "./database";

const device = (deviceId: string) => ({ deviceId, displayName: deviceId, deviceKind: "phone", role: "full" }) as const;
const record = (recordKey: string, householdRevision: number): StoredRecord => ({ recordKey, householdRevision });

test.each([
  ["a database", () => openHouseholdDatabase(mkdtempSync(join(tmpdir(), "provendi-"))).store],
  ["one stored value", () => createStateStore(createEmptyHouseholdServiceState())],
])("the rules find the same in %s", (_, open) => {
  const work = { store: open(), at: "2026-05-01T12:00:00.000Z" };
  const { householdId } = createHousehold(work, { householdName: " ", device: device("home") });
  const { householdId: other } = createHousehold(work, { householdName: "Other", device: device("other") });
  const home = { householdId, deviceId: "home" };
  createPairingInvite(work, { householdId: other, deviceId: "other" });
  const { pairingCode, householdName } = createPairingInvite(work, home);
  expect(householdName).toBe("Provendi Household");
  expect(joinHousehold(work, { pairingCode, device: device("phone") })).toMatchObject({ householdId });
  expect(listDevices(work, home).map(({ deviceId }) => deviceId)).toEqual(["home", "phone"]);

  const { records, invites, households, photos } = work.store;
  for (const [key, revision] of [
    ["a", 1],
    ["b", 2],
    ["a", 3],
    ["c", 4],
  ] as const) {
    records.put(householdId, record(key, revision));
  }
  records.put(other, record("a", 1));
  expect(records.get(householdId, "a")).toEqual(record("a", 3));
  expect(records.listAfter(householdId, 2, 1)).toEqual([record("a", 3)]);
  expect(records.listAfter(householdId, 0, 9).map(({ recordKey }) => recordKey)).toEqual(["b", "a", "c"]);

  for (const mediaId of ["one", "two"]) {
    for (const of of [householdId, other]) {
      photos.put(of, { mediaId, mimeType: "image/png", byteLength: 1, received: 1 });
      photos.putPiece(of, mediaId, 0, new Uint8Array([7]));
    }
  }
  photos.remove(householdId, "one");
  const found = [householdId, other].map((of) => ["one", "two"].map((id) => photos.readPiece(of, id, 0)?.[0]));
  expect([found, photos.measure(householdId).count]).toEqual([
    [
      [undefined, 7],
      [7, 7],
    ],
    1,
  ]);

  deleteHousehold(work, home);
  expect(photos.measure()).toEqual({ count: 2, bytes: 2 });
  expect(records.listAfter(householdId, 0, 9)).toEqual([]);
  expect(records.get(other, "a")).toBeDefined();
  expect([households.count(), invites.list().length]).toEqual([1, 1]);
});

test("a household's records are measured together, also after a change that was taken back", () => {
  const { store, transact } = openHouseholdDatabase(mkdtempSync(join(tmpdir(), "provendi-")));
  const { records } = store;
  const sizeOf = (...rows: StoredRecord[]) => rows.reduce((sum, row) => sum + JSON.stringify(row).length, 0);
  const [a, b, longer] = [record("a", 1), record("b", 2), { ...record("a", 3), payload: "longer" }];
  records.put("home", a);
  expect(records.measure("home")).toBe(sizeOf(a));
  records.put("home", b);
  const change = () =>
    transact(() => {
      records.put("home", longer);
      expect(records.measure("home")).toBe(sizeOf(longer, b));
      throw new Error("no");
    });
  expect(change).toThrow("no");
  expect([records.measure("home"), records.measure("other")]).toEqual([sizeOf(a, b), 0]);
});

test("a damaged database makes way for a new one, and is kept", () => {
  const dataFolder = mkdtempSync(join(tmpdir(), "provendi-"));
  const folder = join(dataFolder, "households");
  const { store, close } = openHouseholdDatabase(dataFolder);
  for (let revision = 1; revision < 200; revision += 1) {
    store.records.put("home", {
      ...record(`recipes:recipe:${revision}`, revision),
      payload: "x".repeat(2000),
    } as StoredRecord);
  }
  close();
  const file = join(folder, "households.sqlite");
  const bytes = readFileSync(file);
  for (let at = 8192; at < bytes.length; at += 8192) bytes.fill(0x55, at, at + 900);
  writeFileSync(file, bytes);
  const anew = openHouseholdDatabase(dataFolder);
  expect(anew.store.records.lastRevision("home")).toBe(0);
  anew.close();
  expect(readdirSync(folder).filter((name) => name.includes("damaged"))).toHaveLength(1);
});

test("what fails halfway has never been", () => {
  const { store, transact } = openHouseholdDatabase(mkdtempSync(join(tmpdir(), "provendi-")));
  const work = { store, at: "2026-05-01T12:00:00.000Z" };
  const fail = () => {
    createHousehold(work, { householdName: "Home", device: device("home") });
    throw new Error("cut off");
  };
  expect(() => transact(fail)).toThrow("cut off");
  expect(store.households.count()).toBe(0);
  expect(transact(() => createHousehold(work, { householdName: "Home", device: device("home") }))).toBeDefined();
});
