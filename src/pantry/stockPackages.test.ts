import { beforeEach, expect, test } from "vitest";
import { serializeStockLedger } from "../stock/ledgerFormat";
import { removePackageDates } from "../stock/packageDateCorrections";
import { stockLedger, stockRow } from "../stock/testing";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { markPantryLotOpened } from "./openedPackages";
import { savePantryItemStock } from "./pantryOperations";
import { readProductStockSnapshot } from "./stockEditing";
import { groupStockPackages } from "./stockPackages";

const MILK = "ING-000816";
const KEY = STORAGE_KEYS.pantryStockLedger;

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
  const bought = (transactionId: string, expiryDate: string) =>
    stockRow({ transactionId, ingredientId: MILK, unit: "ml", quantityDelta: 1000, expiryDate });
  store.setItem(KEY, serializeStockLedger(stockLedger(bought("first", "2027-03-05"), bought("second", "2027-03-09"))));
});

const packages = () =>
  groupStockPackages(readProductStockSnapshot(MILK).lots, null).map((row) => [
    row.transactionId,
    row.quantity,
    row.hasOpened,
    row.expiryDate,
  ]);

test("the opened package is used first, though the other one ends sooner", () => {
  markPantryLotOpened(MILK, "second");
  const marked = store.getItem(KEY);
  markPantryLotOpened(MILK, "second");
  expect(store.getItem(KEY)).toBe(marked);
  savePantryItemStock(MILK, { quantity: 1400 });
  expect(packages()).toEqual([
    ["first", 1000, false, "2027-03-05"],
    ["second", 400, true, "2027-03-09"],
  ]);
  expect(() => markPantryLotOpened(MILK, "gone")).toThrow("This stock lot is no longer available.");
});

test("a package without its date is still there", () => {
  removePackageDates("first");
  expect(packages()).toEqual([
    ["first", 1000, false, undefined],
    ["second", 1000, false, "2027-03-09"],
  ]);
});
