import { expect, test } from "vitest";
import type { ShoppingTrip } from "../../shopping/tripRecords";
import { attachSlip, type ConfirmedSlip } from "./attachSlip";
import { summarizeSpend } from "./spendSummary";
import { confirmedTrip } from "./testing";

const { tillSlips, ...trip } = confirmedTrip("trip") as unknown as ShoppingTrip;
const [slip] = tillSlips as unknown as readonly [ConfirmedSlip];
const [flour, sunlight, sauce, thingies] = slip.lines as readonly object[];
const cleaning = { ...sunlight, purchaseClass: "kitchen-consumable", discount: 1 };
const sums = { currency: "NAD", otherPurchasesSpend: 0, ignoredSpend: 12, kitchenConsumablesSpend: 10 };

test("a slip that is attached to an earlier trip says what it was made of", () => {
  const lines = [flour, cleaning, { ...sauce, purchaseClass: undefined, matchTarget: "ignore" }, thingies];
  const attached = attachSlip(trip, { ...slip, lines }, [], "2027-01-02T10:00:00.000Z").trip;
  expect(attached.spendSummary).toEqual({ ...sums, receiptTotal: 46, foodSpend: 23 });
  // Without a printed total, its lines are one; another currency doesn't add up.
  const others = [
    { ...slip, lines, total: 0 },
    { ...slip, currency: "ZAR" },
  ];
  expect(summarizeSpend(others, attached.items)).toEqual({ ...sums, receiptTotal: 45, foodSpend: 23 });
  expect(summarizeSpend([{ ...slip, currency: "" }], attached.items)).toBeUndefined();
});
