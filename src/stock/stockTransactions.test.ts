import { expect, test } from "vitest";
import { validCalendarDate } from "../base/calendarDate";
import { canonicalJsonSha256, stableHashId } from "../base/hash";
import { nextStockActionOrder } from "./actionOrder";
import { parseStockLedger, serializeStockLedger } from "./ledgerFormat";
import { packageDateCorrectionSourceId, packageDateRemovalSourceId, parsePackageDateChange } from "./packageDates";
import { stockLedger, stockRow } from "./testing";
import { isSameStockTransaction } from "./transactionFacts";
import { isStockTransaction, type StockTransaction } from "./transactionRecord";

const use = (members: Partial<StockTransaction>) =>
  stockRow({ transactionId: "t", kind: "cook-deduction", quantityDelta: -2, ...members });

test("stable ids hash their parts as built, fingerprints hash members sorted", () => {
  const parts = ["purchase", { b: 1, a: "é" }];
  expect(stableHashId("stock-purchase", parts)).toBe(
    "stock-purchase-744fd51046224d435bd82ff61c847eb5cbdb236d11068b72a2e799030ccdf43a",
  );
  expect(canonicalJsonSha256(parts)).toBe("c399d8432779171c4299e8bfc6b0af41ae319131880bd3bf22e36c028ec0febb");
});

test.each<[string, boolean, StockTransaction]>([
  ["a plain change", true, stockRow({ transactionId: "t" })],
  ["a date with blanks around it", true, stockRow({ transactionId: "t", expiryDate: " 2027-02-28 " })],
  ["a date that doesn't exist", false, stockRow({ transactionId: "t", expiryDate: "2027-02-29" })],
  ["an order on a first-version row", false, stockRow({ transactionId: "t", localOrder: 1, schemaVersion: 1 })],
  ["a household order without the device's own", false, stockRow({ transactionId: "t", canonicalOrder: 1 })],
  ["half a purchase line", false, stockRow({ transactionId: "t", purchaseLineId: `purchase-line-${"a".repeat(64)}` })],
  [
    "opened lots on a change of stock",
    false,
    stockRow({ transactionId: "t", openedLotIds: ["a"], quantityDelta: 0.5 }),
  ],
  ["an undo of itself", false, stockRow({ transactionId: "t", reverseTransactionIds: ["t"] })],
  [
    "shares that miss the change by a rounding",
    true,
    use({ productAllocations: [{ productId: null, quantityDelta: -2.0000005 }] }),
  ],
  ["shares that miss the change", false, use({ productAllocations: [{ productId: null, quantityDelta: -2.00001 }] })],
  [
    "a cooking day on a cooked share of a lot",
    true,
    use({ productAllocations: [{ productId: null, quantityDelta: -2, lotId: "a", cookStockDay: "2027-01-01" }] }),
  ],
  [
    "a cooking day on waste",
    false,
    use({
      kind: "waste",
      productAllocations: [{ productId: null, quantityDelta: -2, lotId: "a", cookStockDay: "2027-01-01" }],
    }),
  ],
  [
    "a count that also undoes",
    false,
    stockRow({
      transactionId: "t",
      productAbsoluteQuantity: { productId: null, quantity: 1 },
      reverseTransactionIds: ["a"],
    }),
  ],
])("%s: valid %s", (_name, valid, row) => {
  expect(isStockTransaction(row)).toBe(valid);
});

test("a ledger survives its stored form, and keeps the older form while it can", () => {
  const old = [
    stockRow({ transactionId: "a", note: "Bought", dateConfidence: "medium", packagedDate: "2026-12-30" }),
    stockRow({ transactionId: "b", sourceId: "", absoluteQuantity: 0, kind: "manual-set" }),
  ];
  const newer = stockRow({
    transactionId: "c",
    localOrder: 1,
    sharedTripFence: { tripId: "trip", ownershipGeneration: 1, activityId: "activity" },
    productAllocations: [{ productId: null, quantityDelta: 5, profileId: "pack" }],
  });
  for (const [transactions, storageVersion, positions] of [
    [old, 2, 21],
    [[...old, newer], 3, 22],
  ] as const) {
    const text = serializeStockLedger(stockLedger(...transactions));
    expect(parseStockLedger(text)).toEqual({ ledger: stockLedger(...transactions), storageVersion });
    const stored = JSON.parse(text);
    expect(stored.transactions.map((tuple: unknown[]) => tuple.length)).toEqual(transactions.map(() => positions));
    expect(stored.timestamps).toHaveLength(1);
  }
  expect(parseStockLedger(JSON.stringify(stockLedger(...old)))?.storageVersion).toBe(1);
});

test("a stored ledger is read whole or not at all", () => {
  const text = serializeStockLedger(stockLedger(stockRow({ transactionId: "a", note: "one" })));
  const damaged = (change: (stored: { [name: string]: unknown; transactions: unknown[][] }) => void) => {
    const stored = JSON.parse(text);
    change(stored);
    return parseStockLedger(JSON.stringify(stored))?.ledger.transactions;
  };
  const setPosition = (place: number, value: unknown) =>
    damaged(({ transactions }) => {
      transactions[0]![place] = value;
    });

  expect(setPosition(10, -7)).toEqual([stockRow({ transactionId: "a" })]);
  expect(damaged(({ transactions }) => transactions[0]!.splice(19))).toHaveLength(1);
  expect(damaged(({ transactions }) => transactions[0]!.splice(20))).toBeUndefined();
  expect(setPosition(10, 1)).toBeUndefined();
  expect(setPosition(9, 4)).toBeUndefined();
  expect(setPosition(3, 0.5)).toBeUndefined();
  expect(damaged(({ transactions }) => transactions.push(transactions[0]!))).toBeUndefined();
  expect(damaged((stored) => Object.assign(stored, { schemaVersion: 3 }))).toBeUndefined();
  expect(damaged((stored) => Object.assign(stored, { purchaseAliases: [{}] }))).toHaveLength(1);
  expect(parseStockLedger("{")).toBeUndefined();
});

test("two copies are one transaction while their facts agree", () => {
  const row = stockRow({ transactionId: "a", localOrder: 1, reverseTransactionIds: ["x", "y"] });
  const copy = { ...row, note: "later", canonicalOrder: 9, recordedAt: "2028", reverseTransactionIds: ["y", "x"] };
  expect(isSameStockTransaction(row, copy)).toBe(true);
  expect(isSameStockTransaction(row, { ...copy, productName: "Milk" })).toBe(false);
});

test("a change of package dates is read from its marker", () => {
  const change = (sourceId: string, members: Partial<StockTransaction> = {}) =>
    parsePackageDateChange(
      stockRow({ transactionId: "c", kind: "manual-adjustment", quantityDelta: 0, sourceId, ...members }),
    );
  const correction = packageDateCorrectionSourceId("stock:1 ü", "change");
  expect(change(correction, { expiryDate: "2027-03-01" })).toEqual({
    targetId: "stock:1 ü",
    dates: { expiryDate: "2027-03-01", revision: "c" },
    removed: false,
  });
  expect(change(packageDateRemovalSourceId("a", "x"), { expiryDate: "2027-03-01" })).toEqual({
    targetId: "a",
    dates: { revision: "c" },
    removed: true,
  });
  expect(change(correction, { expiryDate: " 2027-03-01" })).toBeUndefined();
  expect(change(correction, { resultingQuantity: 1 })).toBeUndefined();
  for (const broken of ["a", "a: ", "c:x", "%zz:x", ":x", "%20a:x"]) {
    expect(change(`pantry-date-correction-v1:${broken}`), broken).toBeUndefined();
  }
});

test.each([
  [" 2031-07-04 ", "2031-07-04"],
  ["2024-02-29", "2024-02-29"],
  ["2100-02-29", ""],
  ["2024-04-31", ""],
  ["2024-04-00", ""],
  ["1999-12-31", ""],
  ["2200-12-31", "2200-12-31"],
  [undefined, ""],
])("the date %j reads as %j", (text, date) => {
  expect(validCalendarDate(text)).toBe(date);
});

test("the next stock action comes after every one known, and an unreadable counter stops it", () => {
  const counter = (text: string | null) => ({ getItem: () => text });
  expect(
    nextStockActionOrder(
      stockLedger(stockRow({ transactionId: "a", localOrder: 41 }), stockRow({ transactionId: "b" })),
      counter(null),
    ),
  ).toBe(42);
  expect(nextStockActionOrder(stockLedger(stockRow({ transactionId: "a", localOrder: 41 })), counter("50"))).toBe(51);
  for (const text of ["abc", "-1", "1.5", String(Number.MAX_SAFE_INTEGER)]) {
    expect(() => nextStockActionOrder(stockLedger(), counter(text)), text).toThrow("could not be read safely");
  }
});
