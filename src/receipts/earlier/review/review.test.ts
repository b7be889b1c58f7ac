import { expect, test } from "vitest";
import { buildSlip } from "./buildSlip";
import { addRow, matchTo, takeRowValue } from "./changeSlip";
import { checkSlip } from "./checkSlip";
import { mergeReadings } from "./mergeReadings";
import { LABEL, readLine, readSlip, reviewedSlip, slipRow, tripOf } from "./testing";

const NEW = { pageCount: 1, currency: "NAD", capturedAt: "2026-11-02T10:00:00.000Z" };
const sent = (productName: string, lineTotal: string, more = {}) => ({ productName, lineTotal, ...more });

test("a phone's rows stay as they are, and what only this device has read is one more to look at", () => {
  const scan = { receiptLines: [sent("Milk 2L", "25,00"), sent("Milk 2L", "25.00")], rawText: "MILK", netTotal: "0" };
  const own = readSlip([readLine("MILK 2L", 25), readLine("MILK 2L", 25), readLine("MILK 2L", 25)], { total: 75 });
  const { recognition, sources, ownText } = mergeReadings(scan, own);
  expect(recognition.lines.map(({ description, rawText, confidence }) => [description, rawText, confidence])).toEqual([
    ["Milk 2L", "Milk 2L", "medium"],
    ["Milk 2L", "Milk 2L", "medium"],
    ["MILK 2L", "PC OCR candidate: MILK 2L", "low"],
  ]);
  expect(recognition).toMatchObject({ subtotal: 0, total: 75 });
  expect(Object.fromEntries(sources)).toEqual({ subtotal: "phone", total: "own", rawText: "own", lines: "both" });
  expect(ownText).toBe("MILK 2L\nMILK 2L\nMILK 2L");
  const { lines } = buildSlip(recognition, tripOf(), NEW);
  expect(lines.map(({ included }) => included)).toEqual([true, true, false]);
});

test("a row is the phone's by its name and price, or by its place and price", () => {
  const seen = (own: Parameters<typeof readLine>) =>
    mergeReadings({ receiptLines: [sent("Bread", "12.50"), sent("Eggs", "")] }, readSlip([readLine(...own)]))
      .recognition.lines.length === 2;
  expect(seen(["BREAD.", 12.5])).toBe(true);
  expect(seen(["BREAD", 13])).toBe(false);
  expect(seen(["8read", 12.5])).toBe(true);
  expect(seen(["8read", 12.5, { sourceOrder: 1 }])).toBe(false);
  expect(seen(["eggs", 30, { sourceOrder: 7 }])).toBe(true);
});

test("odd members of a scan, and a scan without any, stop nothing", () => {
  const odd = {
    shopName: 7,
    date: "09/08/2026",
    time: "14:05",
    receiptLines: [null, { lineTotal: 3 }, "Bread"],
    total: {},
  };
  const { recognition, sources } = mergeReadings(odd, undefined);
  expect(recognition).toMatchObject({ shopName: "7", purchaseDateTime: "09/08/2026 14:05", lines: [] });
  expect(sources.has("lines")).toBe(false);
  expect([...mergeReadings({}, undefined).sources]).toEqual([]);
});

test("the reader says whether a row is ticked, its match only what it is", () => {
  const trip = tripOf({ itemName: "Chicken breast", inventoryClass: "food" }, { itemName: "Eggs" });
  const slip = buildSlip(
    readSlip([
      readLine("Fresh Value Chicken Breasts kg", 50),
      readLine("Blue thingies", 9),
      readLine("Eggs", 30, { confidence: "low" }),
      readLine("Eggs"),
      readLine("TOTAL", 89, { kind: "total" }),
      // A reader may know better than the names.
      readLine("Hen fruit eggs", 5, { expectedItemIndex: 0 }),
    ]),
    trip,
    NEW,
  );
  expect(slip.lines.map((row) => [row.matchTarget, row.confidence, row.included, row.purchaseClass])).toEqual([
    ["item:0", "high", true, "food"],
    ["extra", "low", true, undefined],
    ["item:1", "high", false, undefined],
    ["item:1", "high", false, undefined],
    ["extra", "low", true, undefined],
  ]);
  expect(slip.recognitionLines).toHaveLength(6);
  expect(slip.shopName).toBe("Spar");
});

const FLOUR = { itemName: "Flour", inventoryClass: "food", buyQuantity: 1, unit: "kg" } as const;
const food = { purchaseClass: "food", productLabelEvidence: LABEL } as const;
const problemsOf = (...given: Parameters<typeof checkSlip>) => checkSlip(...given).problems.map(({ text }) => text);

test("whatever stands between a slip and its trip is named", () => {
  const flour = (more = {}) => slipRow("FLOUR", { matchTarget: "item:0", ...food, ...more });
  const cases: [row: ReturnType<typeof slipRow>, problem: RegExp | undefined][] = [
    [flour(), undefined],
    [flour({ lineTotal: 0 }), undefined],
    [flour({ discount: 11 }), /FLOUR: enter a valid line total/],
    [flour({ quantity: undefined, unit: undefined }), undefined],
    [flour({ unit: undefined }), /FLOUR: enter a complete quantity/],
    [flour({ unit: "florps" }), /Flour: FLOUR uses florps, which cannot be combined with kg/],
    [flour({ productLabelEvidence: undefined }), /FLOUR: scan and save its product label/],
    [flour({ purchaseClass: "ignore", productLabelEvidence: undefined }), undefined],
    [flour({ purchaseClass: undefined }), /FLOUR: choose Food Ingredient or Receipt only/],
    [flour({ description: " " }), /Receipt product 1: choose or enter a product description/],
  ];
  for (const [row, problem] of cases) {
    const { problems, canConfirm } = checkSlip(reviewedSlip([row]), { trip: tripOf(FLOUR) });
    expect([problems.length, canConfirm], problem?.source).toEqual(problem ? [problems.length, false] : [0, true]);
    if (problem) expect(problems[0]!.text).toMatch(problem);
  }
  // What isn't eaten is counted as well.
  const bag = slipRow("BAG", { purchaseClass: "kitchen-consumable", quantity: undefined, unit: undefined });
  expect(problemsOf(reviewedSlip([bag]), { trip: tripOf() })).toEqual([
    expect.stringContaining("BAG: enter a complete"),
  ]);
});

test("an item without a row wasn't bought, or stays on the receipt only", () => {
  const task = { trip: tripOf(FLOUR, { itemName: "Soap", inventoryClass: "other" }) };
  const slip = reviewedSlip([slipRow("TEA")]);
  expect(checkSlip(slip, task).problems).toEqual([
    { text: expect.stringContaining("Flour: match this bought item"), missingItem: 0 },
  ]);
  expect(checkSlip(slip, task, [0])).toMatchObject({ canConfirm: true, pricedRows: 1, matchedItems: 0, sum: 10 });
});

test("what a shop weighs may wait until the slip is confirmed", () => {
  const slip = reviewedSlip([slipRow("FLOUR", { matchTarget: "item:0", ...food, unit: undefined })]);
  const trip = tripOf(FLOUR);
  expect(problemsOf(slip, { trip, purchase: { weighed: [] } })).toHaveLength(1);
  expect(checkSlip(slip, { trip, purchase: { weighed: [0] } })).toMatchObject({ canConfirm: true, waitingItems: [0] });
});

test("a row takes what its item is, and a typed one stands for the first item that has none", () => {
  const trip = tripOf(FLOUR, { itemName: "Tea", buyQuantity: 2, unit: "each" });
  expect(matchTo("ignore", trip)).toMatchObject({ included: false, purchaseClass: "ignore" });
  expect(matchTo("item:0", trip)).toMatchObject({ included: true, purchaseClass: "food" });
  const slip = addRow(reviewedSlip([slipRow("FLOUR", { matchTarget: "item:0" })]), trip);
  expect(slip.lines[1]).toMatchObject({ description: "Tea", quantity: 2, unit: "each", matchTarget: "item:1" });
  expect(addRow(slip, trip).lines[2]).toMatchObject({ description: "", matchTarget: "extra" });
});

test("a value that a reader has for a product which the slip lacks makes one row, unticked", () => {
  const from = { sourcePage: 2, sourceOrder: 4 };
  const slip = reviewedSlip([]);
  expect(takeRowValue(slip, "new", "lineTotal", undefined, from)).toBe(slip);
  const named = takeRowValue(slip, "new", "description", "Bread", from);
  const priced = takeRowValue(named, "new", "lineTotal", 12, from);
  expect(priced.lines).toMatchObject([{ description: "Bread", lineTotal: 12, included: false, sourcePage: 2 }]);
  expect(takeRowValue(priced, "new", "lineTotal", undefined, from).lines[0]).not.toHaveProperty("lineTotal");
});
