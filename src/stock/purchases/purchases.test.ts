/*
 * Checks how purchases from till slips settle and what they do to the stock once they are replayed
 * together with its ordinary transactions. The first tests look only at which purchase of a line
 * counts and why others have no effect. The later ones turn purchases into rows, let counts, uses
 * and corrections refer to them, and compare the amounts that the replay arrives at. Small helpers
 * build undos and counts, where a count is tied to the very rows that its device is said to have
 * known.
 */
import fc from "fast-check";
import { expect, test } from "vitest";
import { attachReceiptCountAnchor } from "../countAnchor";
import { parseStockLedger, serializeStockLedger } from "../ledgerFormat";
import { listStockRows, replayStockLedger } from "../replay";
import { planStockChange } from "../stockChangePlan";
import { stockLedger, stockRow } from "../testing";
import { STOCK_CORRECTION, type StockTransaction } from "../transactionRecord";
import { settlePurchases } from "./purchaseLines";
import type { PurchaseTargetRevision } from "./purchaseTargetRecords";
import { purchaseOf } from "./testing";

const BUTTER = "ING-000001";
/**
 * The id, the purchase it undoes and the action come after the other members, so no test can
 * override them by accident.
 */
const undoOf = (id: string, observesRevisionId: string, members: Partial<PurchaseTargetRevision> = {}) =>
  purchaseOf({ ...members, id, observesRevisionId, action: "undo-target" } as Parameters<typeof purchaseOf>[0]);
/**
 * Purchases go in beside the transactions, not among them: the replay has to bring the two
 * together by itself.
 */
const amountOf = (purchases: readonly PurchaseTargetRevision[], ...rows: StockTransaction[]) =>
  replayStockLedger({ ...stockLedger(...rows), purchases }).quantities.get(BUTTER);
const inForce = (purchases: readonly PurchaseTargetRevision[]) => [...settlePurchases(purchases).inForceIds];

// S and C are of one generation, and an undo there outweighs even a later correction, so U counts
// although C has order 9. R builds on the undo and thereby opens the next generation, which is why
// it counts in the last case.
test("whatever arrives first, the same purchase of a line counts", () => {
  const stocked = purchaseOf({ id: "S", canonicalOrder: 3 });
  const undone = undoOf("U", "S", { canonicalOrder: 5, localOrder: 2 });
  const corrected = purchaseOf({ id: "C", canonicalOrder: 9, observesRevisionId: "S", originDeviceId: "device-b" });
  const restocked = purchaseOf({ id: "R", canonicalOrder: 6, observesRevisionId: "U", localOrder: 3 });
  const cases: readonly (readonly [readonly PurchaseTargetRevision[], string])[] = [
    [[stocked], "S"],
    [[stocked, corrected], "C"],
    [[stocked, undone, corrected], "U"],
    [[stocked, undone, corrected, restocked], "R"],
  ];
  for (const [purchases, expected] of cases) {
    // The minimum length is the full length, so each run is a reordering of all the purchases and
    // none is dropped.
    fc.assert(
      fc.property(fc.shuffledSubarray([...purchases], { minLength: purchases.length }), (shuffled) => {
        expect(inForce(shuffled)).toEqual([expected]);
      }),
    );
  }
});

// Brown has order 4 and red 5, so brown sets the food of their generation. The undo falls with red
// because it builds on a purchase that was refused; if it were taken for an undo of the line,
// brown would be gone too.
test("of one line stocked as two foods, the household's first counts, and undoing the other changes nothing", () => {
  const brown = purchaseOf({ id: "brown", canonicalOrder: 4 });
  const red = purchaseOf({
    id: "red",
    canonicalOrder: 5,
    originDeviceId: "device-b",
    facts: { ingredientId: "ING-000002" },
  });
  const undoRed = undoOf("undo", "red", { canonicalOrder: 6, facts: red.facts } as Partial<PurchaseTargetRevision>);
  const { inForceIds, objections } = settlePurchases([undoRed, red, brown]);
  expect([...inForceIds]).toEqual(["brown"]);
  expect([...objections.keys()].sort()).toEqual(["red", "undo"]);
});

test("what builds on a purchase that isn't here, or on itself, is left out and named", () => {
  const good = purchaseOf({ id: "good", source: { printedLineIndex: 1 } });
  const lost = purchaseOf({ id: "late", observesRevisionId: "unknown" });
  // Both sit on a printed line of their own, so that the circle leaves that line without any
  // purchase in force and can't touch the good one.
  const circle = [
    undoOf("a", "b", { source: { ...good.source, printedLineIndex: 2 } }),
    undoOf("b", "a", { source: { ...good.source, printedLineIndex: 2 } }),
  ];
  const { inForceIds, objections } = settlePurchases([lost, ...circle, good]);
  expect([...inForceIds]).toEqual(["good"]);
  expect([...objections.keys()].sort()).toEqual(["a", "b", "late"]);
});

// The digest is written out on purpose. Corrections and uses name packages by this id, so a change
// to the members of the lot key, their order or the way it is hashed would cut them off from their
// packages.
test("a lot's id is the same on every device and in every release", () => {
  const rows = listStockRows({ transactions: [], purchases: [purchaseOf({ id: "s", packages: [500] })] });
  expect(rows.map(({ transactionId }) => transactionId)).toEqual([
    "receipt-lot:696d6a14fa4c992c06febbf434b7ec1c0c70c722d66976c9affdc28025d71d9f",
  ]);
});

/**
 * The rows in "seen" are what the device knew when it counted. The anchor made from them lets the
 * replay tell what the amount already includes from what has to be added to it.
 */
const countOf = (amount: number, seen: readonly StockTransaction[], members: Partial<StockTransaction>) =>
  attachReceiptCountAnchor(
    stockRow({
      transactionId: `count-${amount}`,
      kind: "manual-set",
      quantityDelta: 0,
      absoluteQuantity: amount,
      resultingQuantity: amount,
      ...members,
    }),
    { transactions: seen },
  );

test("a count keeps what its device hadn't heard of", () => {
  const bought = purchaseOf({ id: "s", canonicalOrder: 5 });
  const old = stockRow({ transactionId: "old", quantityDelta: 200, localOrder: 1, canonicalOrder: 1 });
  // Only the old 200 g were known, so the 500 g bought come on top: 200 + 500 = 700, whether the
  // household places the purchase before the count or after it.
  const unaware = countOf(200, [old], { localOrder: 2, canonicalOrder: 6 });
  expect(amountOf([bought], old, unaware), "somebody counts 200 g while 500 g are bought").toBe(700);
  expect(amountOf([{ ...bought, canonicalOrder: 7 }], old, unaware), "the count came first").toBe(700);
  const aware = countOf(600, listStockRows({ transactions: [old], purchases: [bought] }), {
    localOrder: 2,
    canonicalOrder: 6,
  });
  expect(amountOf([bought], old, aware)).toBe(600);
  // It replaces the 500 g by 700 g, so only the difference is new to the count. The use has an
  // earlier place than the count but wasn't known to it, hence 600 + 200 - 50 = 750.
  const more = purchaseOf({ id: "c", canonicalOrder: 8, observesRevisionId: "s", packages: [700] });
  const use = stockRow({
    transactionId: "use",
    kind: "cook-deduction",
    quantityDelta: -50,
    localOrder: 9,
    canonicalOrder: 2,
  });
  expect(amountOf([bought, more], old, use, aware), "200 g more of it, and a use that the count didn't know").toBe(750);
});

// Each correction finds 500 g left of 2000 g, so both report the same 1500 g as gone. The count
// knew of neither, and 1900 - 1500 = 400; taking both off would end below zero.
test("a count takes off once what two others have found gone", () => {
  const bought = purchaseOf({ id: "s", canonicalOrder: 1, packages: [2000] });
  const [packet] = listStockRows({ transactions: [], purchases: [bought] });
  const corrections = [2, 3].map((canonicalOrder) =>
    stockRow({
      transactionId: `${canonicalOrder}`,
      kind: "manual-adjustment",
      sourceId: `${STOCK_CORRECTION}-${canonicalOrder}`,
      quantityDelta: -1500,
      resultingQuantity: 500,
      productAllocations: [{ productId: null, quantityDelta: -1500, lotId: packet!.transactionId }],
      localOrder: 2,
      canonicalOrder,
    }),
  );
  const count = countOf(1900, [packet!], { localOrder: 2, canonicalOrder: 4 });
  expect(amountOf([bought], ...corrections, count)).toBe(400);
});

// Without a purchase the count simply sets the amount, and the 300 g that it hadn't seen are not
// added. A purchase that comes later must not change that: 100 + 500 = 600, not 900.
test("counts before a food's first purchase keep their amounts", () => {
  const unseen = stockRow({ transactionId: "x", quantityDelta: 300, localOrder: 1, canonicalOrder: 1 });
  const count = countOf(100, [], { localOrder: 1, canonicalOrder: 2 });
  expect(amountOf([], unseen, count)).toBe(100);
  expect(amountOf([purchaseOf({ id: "s", canonicalOrder: 3 })], unseen, count)).toBe(600);
});

// Using 5 of a packet of 3 leaves 2 owing, which the next packet of 4 pays: 4 - 2 = 2.
test("what was used beyond a packet comes off the next one, and what was used before stays used", () => {
  const three = purchaseOf({ id: "a", canonicalOrder: 1, packages: [3] });
  const use = stockRow({
    transactionId: "u",
    kind: "cook-deduction",
    quantityDelta: -5,
    localOrder: 2,
    canonicalOrder: 2,
  });
  const four = purchaseOf({ id: "b", canonicalOrder: 3, packages: [4], source: { printedLineIndex: 1 } });
  expect(amountOf([three, four], use)).toBe(2);
  // Half an old packet was used and counted before a dated one is bought: the new one is full.
  const old = stockRow({ transactionId: "old", quantityDelta: 500, localOrder: 1 });
  const half = stockRow({ transactionId: "half", kind: "cook-deduction", quantityDelta: -250, localOrder: 2 });
  const count = countOf(250, [old, half], { localOrder: 3 });
  const dated = purchaseOf({
    id: "dated",
    localOrder: 4,
    facts: { packages: [{ ordinal: 1, quantity: 500, unit: "g", expiryDate: "2027-02-01" }], quantity: 500 },
  });
  // Empty lots are left out before comparing. The 250 g used earlier must stay with the old
  // packet, or the dated one would no longer hold its full 500 g.
  const { lots } = replayStockLedger({ ...stockLedger(old, half, count), purchases: [dated] });
  expect(lots.filter(({ quantity }) => quantity > 0).map(({ quantity }) => quantity)).toEqual([250, 500]);
});

test("a stored count still names the purchases that it has counted, and a hundred take hardly more room", () => {
  // Sets the amount a hundred times, to 1, 2, 3 and so on, feeding each plan the ledger that the
  // last one left. Local orders start at 11, after the old row and the purchase.
  const write = (purchases: readonly PurchaseTargetRevision[]) => {
    let ledger = { ...stockLedger(stockRow({ transactionId: "old", quantityDelta: 200, localOrder: 1 })), purchases };
    for (let turn = 1; turn <= 100; turn += 1) {
      const before = [{ id: BUTTER, quantity: amountOf(purchases, ...ledger.transactions)!, unit: "g" }];
      const change = planStockChange(
        ledger,
        before,
        [{ id: BUTTER, quantity: turn, unit: "g" }],
        { kind: "manual-set" },
        {
          originDeviceId: "device-a",
          now: Date.parse("2027-01-02"),
          nextLocalOrder: turn + 10,
          createId: (prefix) => `${prefix}-${turn}`,
        },
      );
      ledger = { ...ledger, transactions: change.ledger.transactions };
    }
    return ledger;
  };
  const bought = write([purchaseOf({ id: "s", localOrder: 2 })]);
  const text = serializeStockLedger(bought);
  // The ledger must come back from its text unchanged, with what each count has noted about
  // purchases.
  expect(parseStockLedger(text)?.ledger.transactions).toEqual(bought.transactions);
  expect(bought.transactions.at(-1)?.receiptTargetAnchor?.observedTargets).toMatchObject([
    { revisionId: "s", quantity: 500 },
  ]);
  // The other ledger has the same hundred counts but no purchase, so the tenth allowed on top is
  // all that noting the purchase may cost.
  expect(text.length).toBeLessThan(serializeStockLedger(write([])).length * 1.1);
});

// The butter is in the items but in no transaction, since only the purchase accounts for it.
// Adding milk must therefore append the milk alone; an opening row for the butter would be a
// second transaction and could count its 500 g twice.
test("food that only purchases know is no opening balance", () => {
  const base = { ...stockLedger(), purchases: [purchaseOf({ id: "s" })] };
  const items = [{ id: BUTTER, quantity: 500, unit: "g" }];
  const writer = { originDeviceId: "device-a", now: 0, nextLocalOrder: 2 };
  const milk = { id: "ING-000002", quantity: 3, unit: "g" };
  const { ledger, appendedTransactions } = planStockChange(
    base,
    items,
    [...items, milk],
    { kind: "manual-set" },
    writer,
  );
  expect(appendedTransactions).toHaveLength(1);
  expect(replayStockLedger(ledger).quantities.get(BUTTER)).toBe(500);
});
