/*
 * Checks findMissingEvidence on both kinds of trip: one confirmed from a till slip and one
 * completed without a slip. Each slip case spoils one part of a fresh fixture and expects the
 * first message that results.
 */
import { expect, test } from "vitest";
import type { PlainRecord } from "../../base/guards";
import type { ShoppingTrip } from "../../shopping/tripRecords";
import { findMissingEvidence } from "./stockReadiness";
import { confirmedTrip } from "./testing";

const trip = (change: (trip: { items: PlainRecord[]; lines: PlainRecord[] }) => unknown = () => {}) => {
  const made = confirmedTrip("trip");
  const items = made.items as PlainRecord[];
  // The fixture leaves this item without a class. Setting it here makes the unchanged trip
  // complete, so each case shows the effect of its own change.
  items[1]!.inventoryClass = "ignore";
  const lines = (made.tillSlips as { lines: PlainRecord[] }[])[0]!.lines;
  change({ items, lines });
  return made as unknown as ShoppingTrip;
};

test("a trip is ready once its slip accounts for every food, and else says what is missing first", () => {
  const cases: [change: Parameters<typeof trip>[0], missing: string | undefined][] = [
    [() => {}, undefined],
    [({ items }) => delete items[1]!.inventoryClass, "Sunlight still needs a purchase classification."],
    [({ lines }) => delete lines[0]!.lineTotal, "Cake flour needs a valid receipt line total."],
    [({ lines }) => delete lines[0]!.unit, "Cake flour has an incomplete receipt amount or unit."],
    [
      ({ lines }) => Object.assign(lines[0]!, { matchTarget: "item:7" }),
      "Cake flour is not linked to a purchased item.",
    ],
    // A line without a class of its own has that of its item.
    [
      ({ lines }) => {
        // Both go: the item itself is still food, so the absent label is what gets reported.
        delete lines[0]!.purchaseClass;
        delete lines[0]!.productLabelEvidence;
      },
      "Cake flour: scan and save its product label before confirming the receipt.",
    ],
    [
      ({ items }) => delete items[2]!.receiptEvidence,
      "Auntie's secret sauce is not linked to confirmed till-slip evidence.",
    ],
  ];
  // The fixture is built anew at each call, so what one case deletes is there again for the next.
  for (const [change, missing] of cases) expect(findMissingEvidence(trip(change))).toBe(missing);
  expect(findMissingEvidence({ ...trip(), tillSlips: [] })).toContain("Confirm the till slip");
  // Whoever opens the dialog is asked for the class there.
  expect(
    findMissingEvidence(
      trip(({ items }) => delete items[1]!.inventoryClass),
      true,
    ),
  ).toBeUndefined();
});

test("a purchase without a slip needs whole packages", () => {
  const basic = (members: PlainRecord) => {
    const item = {
      itemName: "Flour",
      inventoryClass: "food",
      ingredientId: "ING-000001",
      buyQuantity: 1000,
      unit: "g",
    };
    // An empty basicCompletion is enough to choose the check without a slip, as it is only tested
    // for being there.
    return { id: "basic", basicCompletion: {}, items: [{ ...item, ...members }] } as unknown as ShoppingTrip;
  };
  // Two packages of 500 g make the 1000 g bought. One and a half fail twice over: 1.5 isn't whole,
  // and 750 isn't 1000.
  const packages = (quantity: number) => ({ purchasedPackages: [{ size: 500, quantity, unit: "g" }] });
  expect(findMissingEvidence(basic(packages(2)))).toBeUndefined();
  expect(findMissingEvidence(basic(packages(1.5)))).toBe("Flour needs a positive purchased amount and unit.");
});
