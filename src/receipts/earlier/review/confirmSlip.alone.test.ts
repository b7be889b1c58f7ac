import { beforeEach, expect, test, vi } from "vitest";
import { readIngredientPriceLedger } from "../../../prices/priceLedger";
import { INBOX_KEY, readScannedItemsInbox } from "../../../products/inbox/inboxStore";
import { readNativeScans } from "../../../products/scans/nativeScans";
import { readShoppingHistory, tripList } from "../../../shopping/shoppingTrips";
import { STORAGE_KEYS } from "../../../storage/keys";
import { writeStoredValue } from "../../../storage/storedValues";
import { installDeviceStore } from "../../../testing/deviceStore";
import { deleteShoppingTrips } from "../../trips/deleteTrips";
import { stockEarlierTrip } from "../stockEarlierTrip";
import { chooseAtFirst, planItems } from "../stockPlan";
import { confirmSlip, NOT_ATTACHED } from "./confirmSlip";
import { LABEL, reviewedSlip, slipRow, tripOf } from "./testing";

vi.stubGlobal("window", new EventTarget());

const TIME = "2026-11-02T10:00:00.000Z";
const TRIP = tripOf(
  { itemName: "Cake flour", automaticItemId: "trip:0", inventoryClass: "food", buyQuantity: 1, unit: "kg" },
  { itemName: "Cake", automaticItemId: "trip:1", inventoryClass: "food", buyQuantity: 1, unit: "each" },
  { itemName: "Butter", automaticItemId: "trip:2", inventoryClass: "food", buyQuantity: 500, unit: "g" },
);
const label = (id: string) => ({ productLabelEvidence: { ...LABEL, scanInboxItemId: id } });
const REVIEW = {
  original: reviewedSlip([]),
  tripId: "trip",
  scanId: "scan",
  keptItems: [2],
  slip: reviewedSlip([
    slipRow("FLOUR", { matchTarget: "item:0", purchaseClass: "food", quantity: 2, ...label("flour"), lineTotal: 40 }),
    // Eaten long ago, and labelled before somebody remembered that.
    slipRow("CAKE", { matchTarget: "item:1", ...label("cake") }),
    slipRow("BAG", { quantity: 1, unit: "each" }),
  ]),
};
const record = (id: string) => ({
  schemaVersion: 1,
  id,
  source: "shopping",
  status: "pending-purchase",
  barcode: "",
  productName: id,
  packageCount: 1,
  createdAt: TIME,
  updatedAt: TIME,
});

beforeEach(() => {
  installDeviceStore();
  writeStoredValue(tripList.key, [TRIP]);
  writeStoredValue(INBOX_KEY, [record("flour"), record("cake")]);
  const scan = { schemaVersion: 1, id: "scan", kind: "receipt", pageCount: 1, sourceDeviceId: "phone" };
  writeStoredValue(STORAGE_KEYS.nativeScans, [
    { ...scan, capturedAt: TIME, updatedAt: TIME, nativeScanMediaId: "photos" },
  ]);
});

const readTrip = () => readShoppingHistory().value[0]!;
const statuses = () => readScannedItemsInbox().value.map(({ id, status }) => `${id} ${status}`);

test("a confirmed slip brings its price once, ends its scan, and its trip can be stocked", async () => {
  expect(confirmSlip(REVIEW)).toContain(
    "2 shopping items matched, 1 extra purchase, and 1 receipt price record updated",
  );
  confirmSlip(REVIEW);
  const trip = readTrip();
  expect(trip.tillSlips).toMatchObject([{ id: "slip", imageMediaId: "photos" }]);
  expect(trip.items.map(({ itemName, inventoryClass }) => `${itemName} ${inventoryClass}`)).toEqual([
    "Cake flour food",
    "Cake ignore",
    "Butter ignore",
    "BAG ignore",
  ]);
  expect(trip.items[0]).toMatchObject({
    buyQuantity: 2,
    capture: { productProfileId: "product", barcode: LABEL.barcode },
  });
  expect(readIngredientPriceLedger().value.map(({ lineTotalMinor }) => lineTotalMinor)).toEqual([4000]);
  expect(readNativeScans().value).toEqual([]);
  expect(statuses()).toEqual(["flour purchased-awaiting-stock", "cake dismissed"]);

  const { readPantryState } = await import("../../../pantry/pantryState");
  const choices = planItems(trip, readPantryState().value).map(chooseAtFirst);
  expect(await stockEarlierTrip("trip", choices)).toContain("1 food item(s) stocked");
  expect(statuses()).toEqual(["flour stocked", "cake dismissed"]);
});

test("a label whose trip is deleted waits for no trip any more", () => {
  confirmSlip(REVIEW);
  expect(deleteShoppingTrips(["trip"])).toBe(1);
  expect(statuses()).toEqual(["flour dismissed", "cake dismissed"]);
});

test("a trip that has changed under the review refuses its slip, and nothing is lost", () => {
  const cases = [
    [],
    [{ ...TRIP, stockedToPantry: true }],
    [{ ...TRIP, tillSlips: [{ id: "another", lines: [] }] }],
    [{ ...TRIP, items: [...TRIP.items, { itemName: "Tea", inventoryClass: "food" }] }],
  ];
  for (const trips of cases) {
    writeStoredValue(tripList.key, trips);
    expect(() => confirmSlip(REVIEW)).toThrow(NOT_ATTACHED);
    expect([readNativeScans().value.length, statuses()[1]]).toEqual([1, "cake pending-purchase"]);
  }
});
