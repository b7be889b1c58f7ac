import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { serializeStockLedger } from "./ledgerFormat";
import { packageDatesOf } from "./lots";
import { correctPackageDates, type PackageDateCorrection, removePackageDates } from "./packageDateCorrections";
import { replayStockLedger } from "./replay";
import { readPantryStockLedger } from "./stockLedger";
import { stockLedger, stockRow } from "./testing";
import type { StockTransaction } from "./transactionRecord";

const KEY = STORAGE_KEYS.pantryStockLedger;
let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
  // An hour behind the device that recorded the purchases at eight.
  vi.useFakeTimers({ now: new Date("2027-01-01T07:00:00Z") });
});
afterEach(() => void vi.useRealTimers());

const keep = (...rows: StockTransaction[]) => store.setItem(KEY, serializeStockLedger(stockLedger(...rows)));
const milk = stockRow({ transactionId: "milk", expiryDate: "2027-01-09" });
const cream = stockRow({ transactionId: "cream", quantityDelta: 2, bestBeforeDate: "2027-01-08" });
const datesIn = (transactions: readonly StockTransaction[]) =>
  replayStockLedger({ transactions }).lots.map((lot) => {
    const { bestBeforeDate, expiryDate } = packageDatesOf(lot);
    return [lot.lotId, lot.quantity, bestBeforeDate, expiryDate];
  });

test("a package has its new dates on every device, whatever arrives first, and its purchase stays as it was", () => {
  keep(milk, cream);
  correctPackageDates({ transactionId: "milk", expiryDate: "2027-01-20", bestBeforeDate: "" });
  correctPackageDates({ transactionId: "milk", expiryDate: "2027-01-12", bestBeforeDate: "2027-01-11" });
  const rows = readPantryStockLedger().value.transactions;
  expect(rows.slice(0, 2)).toEqual([milk, cream]);
  const expected = [
    ["cream", 2, "2027-01-08", undefined],
    ["milk", 5, "2027-01-11", "2027-01-12"],
  ];
  expect(datesIn(rows)).toEqual(expected);
  const [first, second, third, fourth] = rows as [
    StockTransaction,
    StockTransaction,
    StockTransaction,
    StockTransaction,
  ];
  for (const order of [
    [fourth, third, second, first],
    [third, first, fourth, second],
  ]) {
    expect(datesIn(order)).toEqual(expected);
  }
});

test("dates that count already write nothing, and a removal takes everything that was read of them", () => {
  keep(stockRow({ transactionId: "yoghurt", sellByDate: "2027-01-05" }));
  const before = store.getItem(KEY);
  expect(correctPackageDates({ transactionId: "yoghurt" }).changed).toBe(false);
  expect(store.getItem(KEY)).toBe(before);
  expect(removePackageDates("yoghurt").removed).toBe(true);
  expect(removePackageDates("yoghurt").removed).toBe(false);

  keep(milk);
  expect(removePackageDates("milk").removed).toBe(true);
  expect(datesIn(readPantryStockLedger().value.transactions)).toEqual([["milk", 5, undefined, undefined]]);
});

test("of two windows that change one package's dates, the second is told", () => {
  keep(milk);
  const expectedDates = { expiryDate: "2027-01-09", revision: "original:milk" };
  correctPackageDates({ transactionId: "milk", expiryDate: "2027-01-10", expectedDates });
  const again = () => correctPackageDates({ transactionId: "milk", expiryDate: "2027-01-11", expectedDates });
  expect(again).toThrow("Package dates changed while Edit was open. Reopen Edit to review the current dates.");
  // Back to the printed date: the same date, but no longer the same revision.
  correctPackageDates({ transactionId: "milk", expiryDate: "2027-01-09" });
  expect(again).toThrow("Package dates changed while Edit was open.");
});

const used = stockRow({ transactionId: "used", kind: "cook-deduction", quantityDelta: -5 });
const waiting = stockRow({
  transactionId: "undo",
  kind: "manual-adjustment",
  quantityDelta: 1,
  reverseTransactionIds: ["still on its way"],
});
const unreadable = stockRow({
  transactionId: "change",
  kind: "manual-adjustment",
  quantityDelta: 0,
  sourceId: "pantry-date-correction-v1:milk",
});
test.each<[string, StockTransaction[], Partial<PackageDateCorrection>]>([
  ["Enter a valid full best-before date as YYYY-MM-DD.", [milk], { bestBeforeDate: "2027-02-31" }],
  ["Enter a full expiry date as YYYY-MM-DD, or leave it blank.", [milk], { expiryDate: " " }],
  ["The original package is unavailable.", [milk], { transactionId: "gone" }],
  ["This package has no remaining stock.", [milk, used], {}],
  ["Some stock changes are still syncing.", [milk, waiting], {}],
  ["A package-date change could not be read safely.", [milk, unreadable], {}],
])("%s", (refusal, rows, correction) => {
  keep(...rows);
  const before = store.getItem(KEY);
  expect(() => correctPackageDates({ transactionId: "milk", expiryDate: "2027-01-20", ...correction })).toThrow(
    refusal,
  );
  expect(store.getItem(KEY)).toBe(before);
});

test("an unreadable history is never written over", () => {
  store.setItem(KEY, "{");
  expect(() => removePackageDates("milk")).toThrow("Stock history could not be read safely.");
  expect(store.getItem(KEY)).toBe("{");
});
