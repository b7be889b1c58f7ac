import { beforeEach, expect, test, vi } from "vitest";
import { createZeroQuantityConnectedMilPantryCatalog } from "../catalogue/display/templates";
import { DEFAULT_SETTINGS, saveSettingsRecords } from "../settings/settings";
import { serializeStockLedger } from "../stock/ledgerFormat";
import { stockLedger, stockRow } from "../stock/testing";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import readStartupPantryData from "./startupPantry";

vi.mock("../catalogue/display/templates", async (load) => {
  const templates = await load<typeof import("../catalogue/display/templates")>();
  const { createZeroQuantityConnectedMilPantryCatalog: create } = templates;
  return { ...templates, createZeroQuantityConnectedMilPantryCatalog: vi.fn(create) };
});

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const FLOUR = "ING-000017";
const pantry = (changes: object) =>
  store.setItem(
    STORAGE_KEYS.pantryState,
    JSON.stringify({
      schemaVersion: 3,
      stock: [{ id: FLOUR, quantity: 1, unit: "g" }],
      profiles: [
        { id: "master", name: "Everything", ingredientIds: [FLOUR] },
        { id: "cabin", name: "Cabin", ingredientIds: [FLOUR] },
      ],
      activePantryId: "cabin",
      loadedPantryIds: [],
      updatedAt: "2026-12-01T08:00:00.000Z",
      ...changes,
    }),
  );

test("the first look at the pantries shows the stored ones, or the built-in ones where nothing can be read", () => {
  const untouched = readStartupPantryData();
  expect(untouched.pantryProfiles.map(({ name, items }) => [name, items.length > 100])).toEqual([
    ["Master Pantry", true],
    ["My Pantry", false],
  ]);
  expect(untouched.pantryItems).toEqual(untouched.pantryProfiles[0]!.items);
  pantry({ schemaVersion: 2 });
  expect(readStartupPantryData()).toEqual({ ...untouched, pantryUnreadable: true });

  pantry({});
  store.setItem(
    STORAGE_KEYS.pantryStockLedger,
    serializeStockLedger(stockLedger(stockRow({ transactionId: "bought", ingredientId: FLOUR, quantityDelta: 750 }))),
  );
  const { activePantryId, pantryItems, pantryProfiles } = readStartupPantryData();
  expect(activePantryId).toBe("cabin");
  expect(pantryItems.map(({ name, quantity }) => [name, quantity])).toEqual([["All-Purpose Flour", 750]]);
  expect(pantryProfiles[0]).toMatchObject({
    name: "Master Pantry",
    items: untouched.pantryItems.map(({ id }) => ({ id })),
  });
});

test("reading for the first screen writes nothing and builds the catalogue once", () => {
  pantry({});
  // A form of the ledger that is stored shorter today.
  store.setItem(STORAGE_KEYS.pantryStockLedger, JSON.stringify(stockLedger(stockRow({ transactionId: "bought" }))));
  const writes = [vi.spyOn(store, "setItem"), vi.spyOn(store, "removeItem")];
  for (let read = 0; read < 3; read += 1) readStartupPantryData();
  for (const write of writes) expect(write).not.toHaveBeenCalled();
  expect(createZeroQuantityConnectedMilPantryCatalog).toHaveBeenCalledTimes(1);
});

test("recipes go without what has expired while the household tracks dates, and the pantry still shows it", () => {
  vi.useFakeTimers({ now: new Date("2027-03-05T23:30:00") });
  pantry({});
  const bought = (transactionId: string, quantityDelta: number, expiryDate: string) =>
    stockRow({ transactionId, ingredientId: FLOUR, quantityDelta, expiryDate });
  store.setItem(
    STORAGE_KEYS.pantryStockLedger,
    serializeStockLedger(stockLedger(bought("old", 400, "2027-03-04"), bought("new", 600, "2027-03-05"))),
  );
  const read = () => {
    const { pantryItems, recipePantryItems, packageDateReminders } = readStartupPantryData();
    const dated = packageDateReminders.map(({ ingredientName, daysUntil }) => [ingredientName, daysUntil]);
    return [pantryItems[0]!.quantity, recipePantryItems[0]!.quantity, dated];
  };
  const before = read();
  saveSettingsRecords({ ...DEFAULT_SETTINGS, pantryDateTrackingEnabled: true });
  const tracked = read();
  vi.setSystemTime(new Date("2027-03-06T00:01:00"));
  const nextDay = read();
  vi.useRealTimers();
  const name = "All-Purpose Flour";
  expect([before, tracked, nextDay]).toEqual([
    [1000, 1000, []],
    [
      1000,
      600,
      [
        [name, -1],
        [name, 0],
      ],
    ],
    [
      1000,
      0,
      [
        [name, -2],
        [name, -1],
      ],
    ],
  ]);
});
