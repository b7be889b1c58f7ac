import type { ReviewedSlip, SlipRow } from "../receipts/earlier/review/slipRecords";
import type { ShoppingTrip } from "../shopping/tripRecords";

// A fixed slip and the trip it belongs to, so that its review can be looked at.

const TIME = "2026-08-09T14:00:00.000Z";
const SHOP = "Spar";

const row = (
  id: string,
  rawText: string,
  description: string,
  [quantity, unit]: readonly [number, string],
  lineTotal: number,
  more: Partial<SlipRow> = {},
): SlipRow => ({
  id,
  rawText,
  description,
  quantity,
  unit,
  lineTotal,
  sourcePage: 1,
  kind: "product",
  included: true,
  confidence: "medium",
  matchTarget: "extra",
  purchaseClass: "kitchen-consumable",
  ...more,
});

const matched = (at: number) =>
  ({ expectedItemIndex: at, confidence: "high", matchTarget: `item:${at}`, purchaseClass: "food" }) as const;

export const TILL_SLIP_REVIEW_FIXTURE_RECEIPT: ReviewedSlip = {
  id: "receipt-help-fixture",
  capturedAt: TIME,
  processedAt: TIME,
  purchaseDateTime: TIME,
  shopName: SHOP,
  branch: "Windhoek",
  receiptNumber: "12345",
  currency: "NAD",
  subtotal: 75,
  total: 75,
  pageCount: 1,
  lines: [
    row("line-onion", "BRN ONION 1KG 25.00", "Brown Onion", [1, "kg"], 25, matched(0)),
    row("line-milk", "FULL CRM MILK 2L 40.00", "Full Cream Milk", [2, "L"], 40, matched(1)),
    row("line-bag", "REUSABLE BAG 10.00", "Reusable Shopping Bag", [1, "each"], 10),
  ],
};

/** The same with a row that was given away. */
export const INVALID_TILL_SLIP: ReviewedSlip = {
  ...TILL_SLIP_REVIEW_FIXTURE_RECEIPT,
  id: "receipt-help-fixture-invalid",
  lines: [
    ...TILL_SLIP_REVIEW_FIXTURE_RECEIPT.lines,
    row("line-zero-price", "KITCHEN FOIL", "Kitchen Foil", [1, "roll"], 0),
  ],
};

const item = (itemName: string, buyQuantity: number, unit: string, category: string) => ({
  itemName,
  neededQuantity: buyQuantity,
  buyQuantity,
  unit,
  category,
  sourceNote: "",
  itemType: "manual",
  checkedAt: TIME,
});

export const TILL_SLIP_REVIEW_FIXTURE_TRIP: ShoppingTrip = {
  id: "trip-help-fixture",
  purchaseNumber: "2026-08-09-001",
  purchaseDateTime: TIME,
  shopId: "shop-spar",
  shopName: SHOP,
  stockedToPantry: false,
  stockedDateTime: null,
  items: [item("Brown Onion", 1000, "g", "Produce"), item("Full Cream Milk", 2000, "ml", "Dairy")],
};
