import { beforeEach, expect, test, vi } from "vitest";
import { createPrefixedId } from "../base/ids";
import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { createTestIds } from "../testing/ids";
import { attachReceiptCountAnchor } from "./countAnchor";
import { isStockLedger, parseStockLedger, serializeStockLedger } from "./ledgerFormat";
import { replayStockLedger } from "./replay";
import { type PantryStockChangeOptions, planStockChange } from "./stockChangePlan";
import {
  appendPantryStockTransactions,
  applyStockLedgerQuantities,
  planPantryStockLedgerRead,
  readPantryStockLedger,
  readStockLedgerQuantities,
  seedStockLedgerFromBalances,
} from "./stockLedger";
import { stockLedger, stockRow } from "./testing";
import { buildStockTransaction } from "./transactionBuilder";
import { isStockTransaction, type StockTransaction } from "./transactionRecord";

const KEY = STORAGE_KEYS.pantryStockLedger;
const FLOUR = "ING-000001";
const flour = (quantity: number) => [{ id: FLOUR, quantity, unit: "g" }];

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

function change(
  rows: StockTransaction[],
  from: number,
  to: number,
  options: PantryStockChangeOptions = { kind: "manual-adjustment" },
) {
  const writer = {
    originDeviceId: "device-a",
    now: Date.parse("2027-01-05"),
    nextLocalOrder: 10,
    createId: createTestIds(),
  };
  return planStockChange(stockLedger(...rows), flour(from), flour(to), options, writer);
}

test("a decrease says which lots it takes from, in their order of use", () => {
  const rows = [
    stockRow({ transactionId: "sealed", quantityDelta: 5 }),
    stockRow({ transactionId: "open", quantityDelta: 2 }),
    stockRow({ transactionId: "mark", quantityDelta: 0, kind: "manual-adjustment", openedLotIds: ["open"] }),
  ];
  const { appendedTransactions, projectedQuantities, ledger } = change(rows, 7, 4);
  expect(appendedTransactions).toEqual([
    expect.objectContaining({
      quantityDelta: -3,
      localOrder: 10,
      productAllocations: [
        { productId: null, lotId: "open", quantityDelta: -2 },
        { productId: null, lotId: "sealed", quantityDelta: -1 },
      ],
    }),
  ]);
  expect(projectedQuantities.get(FLOUR)).toBe(4);
  expect(isStockLedger(ledger)).toBe(true);
});

test("stock that the ledger never saw opens it, and then changes", () => {
  const { appendedTransactions } = change([], 4, 3);
  expect(
    appendedTransactions.map(({ kind, idempotencyKey, quantityDelta, localOrder }) => [
      kind,
      idempotencyKey,
      quantityDelta,
      localOrder,
    ]),
  ).toEqual([
    ["opening-balance", `opening:${FLOUR}`, 4, undefined],
    ["manual-adjustment", "stock-transaction-1", -1, 10],
  ]);
  expect(change([], 0, 0).appendedTransactions).toEqual([]);
  expect(change([], 0, 0.0000005).appendedTransactions).toEqual([]);
});

test("one cause changes an ingredient once", () => {
  const bought: PantryStockChangeOptions = { kind: "purchase", sourceId: "trip" };
  const first = change([], 0, 5, bought);
  expect(first.appendedTransactions[0]?.transactionId).toMatch(/^stock-purchase-[0-9a-f]{64}$/);
  expect(change([...first.ledger.transactions], 5, 10, bought).appendedTransactions).toEqual([]);
});

test("a count tells what it includes, and the household can check it", () => {
  const rows = [
    stockRow({ transactionId: "buy", quantityDelta: 8 }),
    stockRow({ transactionId: "eat", quantityDelta: -3, kind: "cook-deduction" }),
    stockRow({ transactionId: "oil", ingredientId: "ING-000002" }),
  ];
  const [count] = change(rows, 5, 4, { kind: "manual-set" }).appendedTransactions;
  expect(count?.receiptTargetAnchor).toMatchObject({
    amount: 4,
    observedUsageIds: ["eat"],
    observedAdditionIds: ["buy"],
  });
  expect(isStockTransaction(count)).toBe(true);
  expect(isStockTransaction({ ...count, absoluteQuantity: 3 })).toBe(false);
  expect(
    isStockTransaction({ ...count, receiptTargetAnchor: { ...count?.receiptTargetAnchor, observedUsageIds: [] } }),
  ).toBe(false);
});

test("cooking takes what is still good that day, and says which day it was", () => {
  const rows = [
    stockRow({ transactionId: "old", quantityDelta: 200, expiryDate: "2027-01-04" }),
    stockRow({ transactionId: "fresh", quantityDelta: 100, expiryDate: "2027-01-05" }),
  ];
  const cook = (to: number, cookStockDay?: string) =>
    change(rows, 300, to, { kind: "cook-deduction", cookStockDay }).appendedTransactions[0]?.productAllocations;
  expect(cook(200, "2027-01-05")).toEqual([
    { productId: null, lotId: "fresh", quantityDelta: -100, cookStockDay: "2027-01-05" },
  ]);
  expect(cook(200)).toEqual([{ productId: null, lotId: "old", quantityDelta: -100 }]);
  expect(() => cook(199, "2027-01-05")).toThrow("The available Pantry stock changed.");
});

test("two years of cooking and counting leave the device's store nearly empty, and come back as they were", () => {
  const rows: StockTransaction[] = [];
  const add = (members: Partial<StockTransaction>) => {
    const at = rows.length;
    const transactionId = createPrefixedId("stock-transaction");
    const recordedAt = new Date(Date.UTC(2027, 0, 1) + at * 10_000_000 + ((at * 7919) % 1000)).toISOString();
    const row = stockRow({ transactionId, occurredAt: recordedAt, recordedAt, localOrder: at + 1, ...members });
    rows.push(attachReceiptCountAnchor(row, { transactions: rows }));
  };
  const ingredientAt = (at: number) => `ING-${String((at * 31) % 120).padStart(6, "0")}`;
  for (let week = 0; week < 104; week += 1) {
    for (let meal = 0; meal < 5; meal += 1) {
      const sourceId = createPrefixedId("cook-session");
      for (let use = 0; use < 8; use += 1) {
        const ingredientId = ingredientAt(week * 41 + meal * 8 + use);
        const idempotencyKey = `cook-deduction:${sourceId}:${ingredientId}`;
        add({ kind: "cook-deduction", ingredientId, sourceId, idempotencyKey, quantityDelta: -(50 + use) });
      }
    }
    for (let count = 0; count < 15; count += 1) {
      const quantity = 400 + count;
      add({ kind: "manual-set", ingredientId: ingredientAt(week * 17 + count), absoluteQuantity: quantity });
    }
  }
  getDeviceStore()!.setItem(KEY, serializeStockLedger(stockLedger(...rows)));
  expect(store.getItem(KEY)!.length).toBeLessThan(5_000_000 / 5);
  expect(parseStockLedger(getDeviceStore()!.getItem(KEY)!)?.ledger.transactions).toEqual(rows);
});

test("a count whose context the rows before it don't tell keeps it in the store", () => {
  const buy = stockRow({ transactionId: "buy", quantityDelta: 8 });
  const count = attachReceiptCountAnchor(
    stockRow({ transactionId: "count", kind: "manual-set", absoluteQuantity: 4 }),
    stockLedger(buy),
  );
  // The purchase that the other device had counted arrived after the count.
  const ledger = stockLedger(count, buy);
  expect(parseStockLedger(serializeStockLedger(ledger))?.ledger).toEqual(ledger);
});

test("a new transaction that doesn't fit is refused, though a recorded one would stop nothing", () => {
  const rows = [
    stockRow({ transactionId: "use", quantityDelta: -2, localOrder: 1 }),
    stockRow({ transactionId: "buy", quantityDelta: 5, localOrder: 2 }),
  ];
  const undo = (id: string) => () => change(rows, 3, 5, { kind: "restore", reverseTransactionIds: [id] });
  expect(undo("use")).toThrow("This stock shortfall was settled afterwards. Correct the current stock manually.");
  expect(undo("gone")).toThrow("The original stock operation is unavailable. Stock was not changed.");
  // A count would wait for the use that it saw waiting, and so change nothing.
  const waiting = stockRow({
    transactionId: "w",
    quantityDelta: -1,
    productAllocations: [{ productId: null, quantityDelta: -1, lotId: "not here yet" }],
  });
  expect(() => change([...rows, waiting], 3, 9, { kind: "manual-set" })).toThrow(
    "Some stock changes are still syncing.",
  );
});

test("what was printed on a package is kept in bounds", () => {
  const row = buildStockTransaction({
    ...stockRow({ transactionId: "" }),
    productName: ` ${"n".repeat(250)}`,
    bestBeforeDate: "2027-02-30",
    expiryDate: " 2027-02-28 ",
  });
  expect([row.productName, row.bestBeforeDate, row.expiryDate]).toEqual(["n".repeat(200), undefined, "2027-02-28"]);
});

test("the ledger is stored, read back as it was, and an unreadable one is never touched", () => {
  const { ledger } = appendPantryStockTransactions([], flour(5), { kind: "import", note: "First" });
  expect(parseStockLedger(store.getItem(KEY)!)?.ledger).toEqual(ledger);
  expect(readPantryStockLedger()).toMatchObject({ status: "available", value: ledger });
  expect(applyStockLedgerQuantities(flour(1))).toEqual(flour(5));

  store.setItem(KEY, '{"schemaVersion":9}');
  expect(readPantryStockLedger().status).toBe("malformed");
  expect(applyStockLedgerQuantities(flour(1))).toEqual(flour(1));
  expect(() => appendPantryStockTransactions([], flour(6))).toThrow("could not be read safely");
  seedStockLedgerFromBalances(flour(6));
  expect(store.getItem(KEY)).toBe('{"schemaVersion":9}');
});

test("an older stored form is kept shorter, without changing what it says", () => {
  const ledger = stockLedger(...["a", "b", "c"].map((transactionId) => stockRow({ transactionId })));
  store.setItem(KEY, JSON.stringify(ledger));
  const stored = store.getItem(KEY);
  expect(readPantryStockLedger().value).toEqual(ledger);
  // The next change takes it along. Storing it at a read might put an old text over what another window wrote.
  expect(planPantryStockLedgerRead().writes).toEqual([{ key: KEY, serializedValue: serializeStockLedger(ledger) }]);
  expect(store.getItem(KEY)).toBe(stored);
});

test("seeding gives the ledger what the pantry shows, and nothing the second time", () => {
  seedStockLedgerFromBalances(flour(7));
  expect(readStockLedgerQuantities()).toEqual(new Map([[FLOUR, 7]]));
  expect(seedStockLedgerFromBalances(flour(7)).ledgerChanged).toBe(false);
});

test("rows that another window records meanwhile are kept", () => {
  appendPantryStockTransactions([], flour(5));
  const other = stockRow({ transactionId: "other window", ingredientId: "ING-000002" });
  const getItem = store.getItem.bind(store);
  let reads = 0;
  vi.spyOn(store, "getItem").mockImplementation((key) => {
    const text = getItem(key);
    // It writes after this window has read the ledger to plan its own change.
    if (key === KEY && ++reads === 2) {
      const { ledger } = parseStockLedger(text!)!;
      store.setItem(KEY, serializeStockLedger({ ...ledger, transactions: [...ledger.transactions, other] }));
    }
    return text;
  });
  appendPantryStockTransactions(flour(5), flour(3), { kind: "manual-adjustment" });
  expect(replayStockLedger(readPantryStockLedger().value).quantities).toEqual(
    new Map([
      [FLOUR, 3],
      ["ING-000002", 5],
    ]),
  );
});

test("a row's kept text is that row's, whatever ledger it stands in", () => {
  const rows = ["g", "ml", "g", "each"].map((unit, at) =>
    stockRow({
      transactionId: `row-${at}`,
      unit,
      note: at % 2 ? `Note ${at}` : undefined,
      originDeviceId: `phone-${at % 3}`,
    }),
  );
  const count = stockRow({
    transactionId: "count",
    unit: "g",
    kind: "manual-set",
    quantityDelta: 0,
    absoluteQuantity: 9,
  });
  const told = attachReceiptCountAnchor(count, { transactions: rows });
  const [first, second, third, last] = rows as [StockTransaction, StockTransaction, StockTransaction, StockTransaction];
  for (const kept of [rows, [last, third, second], [...rows, told], [told, ...rows], [third, told, first], rows]) {
    const ledger = stockLedger(...kept);
    // Copies have no kept text.
    expect(serializeStockLedger(ledger)).toBe(serializeStockLedger(structuredClone(ledger)));
    expect(parseStockLedger(serializeStockLedger(ledger))?.ledger).toEqual(ledger);
  }
});
