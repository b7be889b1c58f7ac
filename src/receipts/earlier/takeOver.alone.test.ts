/*
 * Runs the takeover on test devices that sync through one service, and checks that stock, supplies
 * and trips are counted once. The stored keys are mostly written directly, as an earlier version
 * would leave them. Reads and writes go to the store last given to use, so a test must switch
 * before it acts for the other device.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";
import { savePantryItemStock } from "../../pantry/pantryOperations";
import { readPantryState } from "../../pantry/pantryState";
import { supplyList } from "../../shopping/shopChecklist";
import { readShoppingHistory } from "../../shopping/shoppingTrips";
import { STORAGE_KEYS } from "../../storage/keys";
import { writeStoredValue } from "../../storage/storedValues";
import { noteSharedChanges } from "../../sync/client/noteChanges";
import { createTestHousehold, syncDevice, type TestDevice, use } from "../../sync/client/testing";
import { undoSlipItem } from "../purchases/stockSlipItem";
import { classifyTripItem } from "./stockEarlierTrip";
import { takeOverEarlierPurchases } from "./takeOver";
import { confirmedTrip, earlierTrip } from "./testing";

vi.stubGlobal("window", new EventTarget());

const FLOUR = resolveConnectedMilIngredientIdentity("Cake flour")!.ingredientId;
/**
 * The ending is the revision id that earlierTrip gives the first revision of the first line.
 */
const KEY = `${STORAGE_KEYS.earlierPurchases}trip-0-0`;

let household: ReturnType<typeof createTestHousehold>;
beforeEach(() => {
  noteSharedChanges();
  household = createTestHousehold(["A", "B"]);
});

async function meet(): Promise<void> {
  const [a, b] = household.devices as [TestDevice, TestDevice];
  // The first turn of A comes before B has sent anything, so both sync again until each has what
  // the other sent.
  for (const device of [a, b, a, b, a]) await syncDevice(device, household.service);
}

const inBoth = <Answer>(read: () => Answer) =>
  household.devices.map(({ store }) => {
    // The last device stays in use after this.
    use(store);
    return read();
  });
const flourHeld = () => readPantryState().value.stock.find(({ id }) => id === FLOUR)?.quantity ?? 0;
const suppliesHeld = () => supplyList.read().value.map(({ id, lastRecordedAmount }) => [id, lastRecordedAmount]);

// The flour is stored twice, in the trip and under a key of its own, and must still come to 500.
// Tablets and Foil share one supply, so 2 and 1 make 3.
test("two devices take over the same kitchen, each by itself, and every purchase counts once for both", async () => {
  const trip = earlierTrip("trip", [
    { name: "Cake flour", quantity: 500, ingredientId: FLOUR, price: 2599 },
    { name: "Tablets", quantity: 2, unit: "each", supplyId: "tablets" },
    { name: "Foil", quantity: 1, unit: "each", supplyId: "tablets" },
  ]);
  const line = (at: number) => ({
    id: `ai-receipt-line-trip-${at}`,
    lineIndex: at + 1,
    state: "stocked",
    original: {},
  });
  const task = {
    id: "trip",
    pantryId: "my-pantry",
    currency: "NAD",
    createdAt: trip.purchaseDateTime,
    items: [line(0), line(1), line(2)],
    captures: [{ id: "guided-receipt:trip", purpose: "receipt", mediaId: "photos", state: "done" }],
  };
  const slip = { id: "guided-receipt:trip", rawText: "", processedAt: trip.purchaseDateTime };
  for (const { store } of household.devices) {
    use(store);
    writeStoredValue(STORAGE_KEYS.shoppingHistory, [{ ...trip, tillSlips: [slip] }]);
    writeStoredValue(STORAGE_KEYS.automaticShopping, { version: 1, trips: [task] });
    writeStoredValue(KEY, { version: 1, target: (trip.stockTargets as object[])[0]!, session: trip });
    expect(await takeOverEarlierPurchases()).toEqual([]);
    // The purchase is in the list now, so its separate record has to be gone.
    expect(store.getItem(KEY)).toBeNull();
  }
  await meet();
  expect(inBoth(flourHeld)).toEqual([500, 500]);
  expect(inBoth(suppliesHeld)).toEqual([[["tablets", 3]], [["tablets", 3]]]);

  // Two purchases of one supply, undone on two devices that don't hear of each other.
  household.devices.forEach(({ store }, at) => {
    use(store);
    undoSlipItem("trip", `ai-receipt-line-trip-${at + 1}`);
  });
  await meet();
  expect(inBoth(suppliesHeld)).toEqual([[["tablets", undefined]], [["tablets", undefined]]]);
  for (const { store } of household.devices) {
    use(store);
    // Running it again after the undo must neither bring the flour in a second time nor add a
    // second trip.
    await takeOverEarlierPurchases();
  }
  await meet();
  expect(inBoth(() => [flourHeld(), readShoppingHistory().value.length])).toEqual([
    [500, 1],
    [500, 1],
  ]);
});

test("what two devices say of an old trip's lines, each by itself, is all there, once", async () => {
  for (const { store } of household.devices) {
    use(store);
    writeStoredValue(STORAGE_KEYS.shoppingHistory, [confirmedTrip("trip")]);
    await takeOverEarlierPurchases();
  }
  await meet();
  household.devices.forEach(({ store }, at) => {
    use(store);
    // One device answers for the second item and the other for the third, so neither answer may
    // overwrite the other when the trip is merged.
    classifyTripItem("trip", at + 1, "ignore");
  });
  await meet();
  const classes = () => readShoppingHistory().value[0]!.items.map(({ inventoryClass }) => inventoryClass);
  expect(inBoth(classes)).toEqual(Array(2).fill(["food", "ignore", "ignore", "food"]));
});

test("food changed before the purchases are taken over counts no other food twice", async () => {
  const [{ store }] = household.devices as [TestDevice];
  use(store);
  savePantryItemStock(FLOUR, { quantity: 500 });
  // An earlier version's pantry shows what was bought, and its ledger doesn't know it.
  store.removeItem(STORAGE_KEYS.pantryStockLedger);
  const flour = { name: "Cake flour", quantity: 500, ingredientId: FLOUR };
  writeStoredValue(STORAGE_KEYS.shoppingHistory, [earlierTrip("trip", [flour])]);
  // This saves another food while the ledger is gone and the trip isn't taken over yet. The 500 on
  // hand already includes the trip's 500, so 1000 would be a double count.
  savePantryItemStock("ING-000001", { quantity: 100 });
  await takeOverEarlierPurchases();
  expect(flourHeld()).toBe(500);
});

test("what another window writes while the purchases are worked out stays", async () => {
  const [{ store }] = household.devices as [TestDevice];
  use(store);
  const trips = ["one", "two"].map((id) =>
    earlierTrip(id, [{ name: "Cake flour", quantity: 500, ingredientId: FLOUR }]),
  );
  writeStoredValue(STORAGE_KEYS.shoppingHistory, trips.slice(0, 1));
  const done = takeOverEarlierPurchases();
  // The call above has read the kitchen with one trip before it gives up its turn, so this write
  // makes that reading out of date. The takeover has to start over and count both: 500 + 500 =
  // 1000.
  writeStoredValue(STORAGE_KEYS.shoppingHistory, trips);
  await done;
  expect([flourHeld(), readShoppingHistory().value.length]).toEqual([1000, 2]);
});
