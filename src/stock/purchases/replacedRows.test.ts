import { expect, test } from "vitest";
import { attachReceiptCountAnchor } from "../countAnchor";
import { parseStockLedger } from "../ledgerFormat";
import { listStockRows, replayStockLedger, type StockSources } from "../replay";
import { stockRow } from "../testing";
import type { StockTransaction } from "../transactionRecord";
import { receiptLineIdOf, receiptLotIdOf } from "./purchaseRows";
import { replaceRow } from "./replacedRows";
import { purchaseOf } from "./testing";

const FOOD = "ING-000001";
const held = (sources: StockSources) => replayStockLedger(sources).quantities.get(FOOD);
const packet = (transactionId: string, localOrder: number) =>
  stockRow({ transactionId, quantityDelta: 500, localOrder });
const change = (transactionId: string, quantityDelta: number, members: Partial<StockTransaction>) =>
  stockRow({ transactionId, quantityDelta, kind: "manual-adjustment", localOrder: 5, ...members });

const use = change("use", -200, {
  kind: "cook-deduction",
  productAllocations: [{ productId: null, quantityDelta: -200, lotId: "old" }],
});
const undo = change("undo", -500, { reverseTransactionIds: ["old"] });
const count = stockRow({
  transactionId: "count",
  kind: "manual-set",
  quantityDelta: 0,
  absoluteQuantity: 450,
  localOrder: 3,
});

test("a damaged change of dates hides no stock", () => {
  const damaged = change("dates", 0, { sourceId: "pantry-date-correction-v1:%E0%A4%A:x" });
  const transactions = [packet("old", 1), packet("new", 4), damaged];
  expect(held({ transactions, replacedRows: [replaceRow("old", "new")] })).toBe(500);
});

test("a packet that was recorded twice counts once, and what names either record means it", () => {
  const purchase = purchaseOf({ id: "bought", localOrder: 4 });
  const lotKey = JSON.stringify([purchase.source.purchaseOperationId, receiptLineIdOf(purchase.source), 1]);
  const ledgers = {
    "two rows": { transactions: [packet("old", 1), packet("new", 4)], replacedRows: [replaceRow("old", "new")] },
    "a row and a purchase": {
      transactions: [packet("old", 1)],
      purchases: [purchase],
      replacedRows: [replaceRow("old", receiptLotIdOf(lotKey))],
    },
  };
  for (const [name, { transactions, ...ledger }] of Object.entries(ledgers)) {
    const seen = attachReceiptCountAnchor(count, { transactions: [packet("old", 1)] });
    const held = (...rows: StockTransaction[]) =>
      replayStockLedger({ transactions: [...transactions, ...rows], ...ledger }).quantities.get(FOOD);
    expect([held(), held(use), held(undo), held(count), held(seen), held(seen, use)], name).toEqual([
      500, 300, 0, 450, 450, 250,
    ]);
  }
});

test("records may stand for one another in a row, and none of a circle is left out", () => {
  const transactions = [packet("a", 1), packet("b", 2), packet("c", 3)];
  const ids = (...pairs: [string, string][]) =>
    listStockRows({ transactions: [...transactions], replacedRows: pairs.map((pair) => replaceRow(...pair)) }).map(
      ({ transactionId }) => transactionId,
    );
  expect(ids(["a", "b"], ["b", "c"])).toEqual(["c"]);
  expect(ids(["a", "b"], ["b", "a"])).toEqual(["a", "b", "c"]);
  expect(ids(["a", "not here"])).toEqual(["a", "b", "c"]);
});

test("the pairs of the oldest ledgers count at the first start, those that fit", () => {
  const alias = (sourceTransactionId: string, canonicalTransactionId: string) => ({
    sourceTransactionId,
    canonicalTransactionId,
  });
  const text = JSON.stringify({
    schemaVersion: 1,
    updatedAt: "",
    transactions: [packet("old", 1), packet("new", 4), stockRow({ transactionId: "small", quantityDelta: 5 })],
    purchaseAliases: [alias("old", "new"), alias("small", "new"), null],
  });
  expect(held(parseStockLedger(text)!.ledger)).toBe(505);
});
