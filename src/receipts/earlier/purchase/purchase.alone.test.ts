/*
 * Follows an unfinished purchase through its possible ends: saved with its slip, held back for
 * evidence, discarded, forgotten after a day, or stocked without a slip. Records are written
 * straight into the device store, the real functions run on them, and the list, trips, prices and
 * photos are read back. Two of the three ticked rows belong to the purchase, so the third shows
 * that the others on the list are left alone. Beginning the same purchase again over a saved trip
 * stands for an app that was ended halfway.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { fingerprintCanonicalValue } from "../../../base/fingerprint";
import type { PlainRecord } from "../../../base/guards";
import { resolveConnectedMilIngredientIdentity } from "../../../catalogue/identity/lookup";
import { readIngredientPriceLedger } from "../../../prices/priceLedger";
import { readShoppingItems, shoppingList } from "../../../shopping/shoppingList";
import { readShoppingHistory, tripList } from "../../../shopping/shoppingTrips";
import { getDeviceStore } from "../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../storage/keys";
import { readDetachedMedia } from "../../../storage/media/detachedQueue";
import { readShownPhotos } from "../../../storage/media/records/unusedPictures";
import { writeStoredValue } from "../../../storage/storedValues";
import { installDeviceStore } from "../../../testing/deviceStore";
import { deleteSlipEvidence, stockEarlierTrip } from "../stockEarlierTrip";
import { discardPurchase, finishPurchase } from "./finishPurchase";
import { findNextStep, type NextStep } from "./nextStep";
import {
  endOldPurchase,
  isForgotten,
  PURCHASE_KEY,
  readUnfinishedPurchase,
  type UnfinishedPurchase,
} from "./unfinishedPurchase";

vi.stubGlobal("window", new EventTarget());
// `void` matters here: vitest takes a function returned from `beforeEach` as a clean-up to run
// after the test.
beforeEach(() => void installDeviceStore());

const TOMATO = resolveConnectedMilIngredientIdentity("Tomatoes")!.ingredientId;
const row = (id: string, name: string, members: PlainRecord = {}) => ({
  id,
  name,
  quantity: 400,
  unit: "g",
  checked: true,
  notes: "",
  inventoryClass: "food",
  ...members,
});
/**
 * Tea is ticked like the others but is not among the purchase's ids, so being ticked alone must
 * not take a row off the list.
 */
const LIST = [row("tomatoes", "Tomatoes", { ingredientId: TOMATO }), row("butter", "Butter"), row("tea", "Tea")];

const label = { productProfileId: "p", scanInboxItemId: "s", imageCount: 1, name: "Label", barcode: "6001120000011" };
/**
 * `matchTarget` ties a line to a place among the purchase's ids: `item:0` is the tomatoes,
 * `item:1` the butter.
 */
const line = (at: number, description: string, members: PlainRecord) => ({
  id: `line-${at}`,
  kind: "product",
  included: true,
  description,
  lineTotal: 25.5,
  matchTarget: `item:${at}`,
  purchaseClass: "food",
  productLabelEvidence: label,
  ...members,
});
/**
 * The start lies in November and the slip says 09/08, so a trip dated August can only have its
 * date from the slip, read with the day first.
 */
const PURCHASE = {
  schemaVersion: 1,
  shopId: "spar",
  shoppingItemIds: ["tomatoes", "butter"],
  startedAt: "2026-11-02T10:00:00.000Z",
  operationId: "operation",
  confirmedTillSlip: {
    id: "slip",
    currency: "NAD",
    purchaseDateTime: "09/08/2026 14:05",
    imageMediaId: "photo",
    // The till has weighed the tomatoes and printed no unit.
    lines: [line(0, "TOMATOES", { quantity: 1 }), line(1, "BUTTER", { quantity: 500, unit: "g" })],
  },
} satisfies UnfinishedPurchase;

const SPAR = { id: "spar", name: "Spar", createdAt: PURCHASE.startedAt, updatedAt: PURCHASE.startedAt };

/**
 * Can be called again within a test: it puts back the record and all three rows, while trips and
 * prices saved meanwhile stay.
 */
function begin(purchase: PlainRecord = PURCHASE): void {
  writeStoredValue(PURCHASE_KEY, purchase);
  writeStoredValue(shoppingList.key, LIST);
  writeStoredValue(STORAGE_KEYS.savedShops, [SPAR]);
}

/**
 * Reads the store at each call, so a step found after a write sees what that write left.
 */
const around = () => ({
  trips: readShoppingHistory().value,
  list: readShoppingItems().value,
  shops: [{ id: "spar", name: "Spar" }] as never,
  pantryItems: [],
});
/**
 * Shortens a step to what a test compares: the reason to wait, the names of the rows to weigh, or
 * the bare task.
 */
const describe = (step: NextStep | undefined) =>
  step?.task === "wait" ? step.reason : step?.task === "weigh" ? step.rows.map(({ row }) => row.name) : step?.task;
/**
 * Weights are given by row id. Only the tomatoes need one, as the butter's slip line has 500 g.
 */
const weights = new Map([["tomatoes", { quantity: 0.65, unit: "kg" }]]);
const idsLeft = () => readShoppingItems().value.map(({ id }) => id);

test("what comes next follows from the record and what is here", () => {
  begin();
  const next = (members: PlainRecord = {}) => describe(findNextStep(PURCHASE, { ...around(), ...members }));
  expect(next()).toEqual(["Tomatoes"]);
  expect(next({ shops: [] })).toContain("its original shop is no longer available");
  // Without the tomatoes one row is left for two ids, which is enough to wait.
  expect(next({ list: LIST.slice(1) })).toContain("original Shopping items are not available on this device yet");
});

test("a purchase is saved with its slip and prices once, however often it is begun", () => {
  begin();
  expect(() => finishPurchase()).toThrow("Confirm the purchased weights");
  // The refusal comes before anything is saved: no trip may be left behind by a purchase that
  // still lacks a weight.
  expect(readShoppingHistory().value).toEqual([]);
  const finished = finishPurchase(weights)!;
  expect([finished.missing, idsLeft(), readUnfinishedPurchase()]).toEqual([undefined, ["tea"], undefined]);
  // The app of an earlier version had been ended before it could forget the purchase.
  begin();
  // No weights are given this time. The trip is found by its operation id, so the step is to save
  // and nobody is asked again.
  expect(finishPurchase()?.tripId).toBe(finished.tripId);
  const [trip, ...others] = readShoppingHistory().value;
  expect(others).toEqual([]);
  expect(trip).toMatchObject({
    purchaseOperationId: "operation",
    items: [
      { buyQuantity: 0.65, unit: "kg" },
      { buyQuantity: 500, unit: "g" },
    ],
    tillSlips: [{ id: "slip" }],
  });
  // The day comes first on slips.
  expect(trip!.purchaseDateTime.slice(0, 7)).toBe("2026-08");
  // Two lines of 25.50 are 2550 cents each. Four entries here would mean that the second run had
  // recorded the prices again.
  expect(readIngredientPriceLedger().value.map(({ lineTotalMinor }) => lineTotalMinor)).toEqual([2550, 2550]);
});

test("a slip that can't be stocked yet keeps rows and record, and doesn't return once it is deleted", () => {
  const [tomatoes, butter] = PURCHASE.confirmedTillSlip.lines as readonly PlainRecord[];
  // Only the butter loses its label, and that alone holds back the whole trip, tomatoes included.
  const lines = [tomatoes, { ...butter, productLabelEvidence: undefined }];
  begin({ ...PURCHASE, confirmedTillSlip: { ...PURCHASE.confirmedTillSlip, lines } });
  const { tripId, missing } = finishPurchase(weights)!;
  expect(missing).toContain("scan and save its product label");
  expect(idsLeft()).toHaveLength(3);
  // The trip now has the slip but isn't stocked, so the next step comes from the trip's missing
  // evidence and gives the same sentence as finishing did.
  expect(describe(findNextStep(readUnfinishedPurchase()!, around()))).toBe(missing);
  const pricesOf = () =>
    readIngredientPriceLedger().value.map(({ lineTotalMinor, receiptId }) => [lineTotalMinor, receiptId]);
  expect(pricesOf()).toEqual(Array(2).fill([2550, "slip"]));
  deleteSlipEvidence(tripId, "slip");
  // What was paid stays known after the slip is deleted; the prices only lose their link to it.
  expect(pricesOf()).toEqual(Array(2).fill([2550, undefined]));
  expect(readUnfinishedPurchase()).toMatchObject({ operationId: "operation" });
  // The record must lose its slip too. With it, the next step would be to save, and the deleted
  // slip would come back.
  expect(readUnfinishedPurchase()!.confirmedTillSlip).toBeUndefined();
});

test("a discarded purchase leaves the list as it was, unless its trip is saved, and its photo goes", () => {
  begin();
  // Nothing else names it, and the clean-up of photos keeps what is shown.
  expect([...readShownPhotos()!]).toEqual(["native-scan:photo"]);
  discardPurchase();
  expect([readUnfinishedPurchase(), idsLeft().length, readShownPhotos()!.size]).toEqual([undefined, 3, 0]);
  // The photo is queued as detached once the record that named it is gone.
  expect(readDetachedMedia(getDeviceStore()!)).toMatchObject([{ family: "native-scan", mediaId: "photo" }]);
  begin();
  // A saved trip with the same operation id means that the goods were bought, so discarding now
  // takes the two rows off the list as well.
  writeStoredValue(tripList.key, [{ id: "trip", purchaseOperationId: "operation", items: [] }]);
  discardPurchase();
  expect([readUnfinishedPurchase(), idsLeft()]).toEqual([undefined, ["tea"]]);
});

test("a purchase without a slip is forgotten after a day", () => {
  const { confirmedTillSlip: _slip, ...purchase } = PURCHASE;
  const day = Date.parse(PURCHASE.startedAt) + 86_400_000;
  // The limit itself still counts as within the day: at exactly 86,400,000 ms the purchase is
  // kept, one millisecond later it is forgotten.
  expect([isForgotten(purchase, [], day), isForgotten(purchase, [], day + 1)]).toEqual([false, true]);
  // A confirmed slip keeps the purchase, whatever its age.
  expect(isForgotten(PURCHASE, [], day * 2)).toBe(false);
});

test("a trip stocked without a slip takes its rows off the list, now or when its phone comes back to it", async () => {
  const { confirmedTillSlip: _slip, ...purchase } = PURCHASE;
  const [tomatoes, butter] = LIST as readonly PlainRecord[] as [PlainRecord, PlainRecord];
  const item = (row: PlainRecord, members: PlainRecord) => ({
    itemName: row.name,
    inventoryClass: "food",
    ingredientId: TOMATO,
    buyQuantity: 500,
    unit: "g",
    purchasedPackages: [{ size: 500, quantity: 1, unit: "g" }],
    sourceShoppingItemId: row.id,
    ...members,
  });
  // An empty `basicCompletion` is enough, since the code that ends such a purchase only asks
  // whether there is one.
  const basic = {
    id: "basic",
    purchaseOperationId: "operation",
    basicCompletion: {},
    items: [
      item(tomatoes, { sourceShoppingItemFingerprint: fingerprintCanonicalValue(tomatoes) }),
      // The row was stored anew since, and says the same.
      item(butter, { ingredientId: undefined, capture: { matchedIngredientId: TOMATO }, neededQuantity: 400 }),
    ],
  };
  begin(purchase);
  writeStoredValue(tripList.key, [basic]);
  // The purchase has just begun and its trip isn't stocked, so neither reason to end it holds and
  // the list stays whole.
  endOldPurchase(Date.parse(PURCHASE.startedAt));
  expect(idsLeft()).toHaveLength(3);
  await stockEarlierTrip("basic", [
    { action: "stock", ingredientId: TOMATO, quantity: 500, unit: "g" },
    { action: "skip" },
  ]);
  // Tomatoes leave by their fingerprint. Butter has none on its item, so it leaves because name,
  // need of 400 g and notes still agree. Tea has no place in the purchase and stays. A skipped
  // item's row goes too.
  expect([idsLeft(), readUnfinishedPurchase()]).toEqual([["tea"], undefined]);

  // What is in the pantry already stays as it is.
  const [first, second] = basic.items;
  writeStoredValue(tripList.key, [{ ...basic, items: [{ ...first, automaticStockedAt: PURCHASE.startedAt }, second] }]);
  const stock = { action: "stock", ingredientId: TOMATO, quantity: 500, unit: "g" } as const;
  expect(await stockEarlierTrip("basic", [stock, stock])).toContain("2 food item(s)");

  // An earlier version had stocked it and was ended. Somebody needs more butter meanwhile.
  begin(purchase);
  // Butter now asks for 900 where the trip had noted a need of 400, so it is a new wish and must
  // stay. Tea is left out of this list, which is why butter stands alone below.
  writeStoredValue(shoppingList.key, [tomatoes, { ...butter, quantity: 900 }]);
  writeStoredValue(tripList.key, [{ ...basic, stockedToPantry: true }]);
  endOldPurchase(Date.parse(PURCHASE.startedAt));
  expect([idsLeft(), readUnfinishedPurchase()]).toEqual([["butter"], undefined]);
});
