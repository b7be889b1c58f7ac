/*
 * Compares two everyday actions with a baseline of their own, so that the limits are ratios and
 * don't depend on how fast the machine is. Both start from `fill`, which installs a store and
 * writes made-up trips into it. The first sets deleting a trip against writing the list, the
 * second sets stocking a slip inside a household against stocking it outside one.
 */
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { stockSlipItem } from "../src/receipts/purchases/stockSlipItem";
import { keepSlip, typeSlip } from "../src/receipts/testing";
import { deleteShoppingTrips } from "../src/receipts/trips/deleteTrips";
import { readShoppingHistory, tripList } from "../src/shopping/shoppingTrips";
import { writeStorageBatch } from "../src/storage/storedValues";
import { noteSharedChanges } from "../src/sync/client/noteChanges";
import { createTestHousehold, use } from "../src/sync/client/testing";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import { type Measurement, median } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "one of 500 shopping trips deleted",
    unit: "× storing the others",
    atMost: 3,
    run() {
      fill(500);
      let turn = 0;
      const store = processorTime(() => writeStorageBatch([tripList.planWrite([...readShoppingHistory().value])]), 15);
      // Each run takes the next trip, `trip-0`, then `trip-1`, so none is asked to delete a trip
      // that an earlier run has already removed. The plain write is timed before this, while the
      // list still has its 500.
      const remove = processorTime(() => void deleteShoppingTrips([`trip-${turn++}`]), 15);
      return remove / store;
    },
  },
  {
    name: "one line of a slip stocked in a household, beside a year of trips",
    unit: "× without one",
    atMost: 1.3,
    run() {
      const time = (isShared: boolean) => {
        fill(100);
        if (isShared) {
          // The texts are copied out before `use` brings in the household's store and are put back
          // afterwards, so both cases begin with the same trips.
          const texts = Array.from({ length: localStorage.length }, (_, at) => localStorage.key(at)!).map(
            (key) => [key, localStorage.getItem(key)!] as const,
          );
          use(createTestHousehold(["Home"]).devices[0]!.store);
          for (const [key, text] of texts) localStorage.setItem(key, text);
        }
        keepSlip("slip");
        const { items } = typeSlip(
          "slip",
          Array.from({ length: 40 }, (_, at) => `Butter 500 g ${at + 1}.99`).join("\n"),
        );
        const choice = { ingredientId: "ING-000001", pantryId: "my-pantry", packageCount: 1, size: 500, unit: "g" };
        // Collected just before the clock starts, or the garbage of the preparation might be
        // cleared away inside the measured time.
        collectGarbage();
        return processorTime(() => {
          for (const { id } of items) stockSlipItem("slip", id, choice);
        }, 1);
      };
      noteSharedChanges();
      // Neither pays for what both have in common: for code that is still to be compiled, or what the other has left behind.
      for (let round = 0; round < 5; round += 1) time(round % 2 === 0);
      // A busy machine slows both of a pair down alike.
      return median(Array.from({ length: 41 }, () => time(true) / time(false)));
    },
  },
];

// The flag has to come first: `gc` exists only in a context that is created once it is set, which
// is why it is fetched from a new one.
setFlagsFromString("--expose-gc");
const collectGarbage = runInNewContext("gc") as () => void;

function fill(count: number): void {
  installDeviceStore();
  // The trips go back one day at a time: number 0 is on 1 January 2027, number 1 on 31 December
  // 2026. With 25 items each, 100 trips hold 2,500 items.
  const trips = Array.from({ length: count }, (_, at) => ({
    id: `trip-${at}`,
    purchaseNumber: `AI-2027-01-01-${at}`,
    purchaseDateTime: new Date(Date.UTC(2027, 0, 1) - at * 86_400_000).toISOString(),
    shopName: "Harbour Market",
    stockedToPantry: true,
    items: Array.from({ length: 25 }, (_, line) => ({
      itemName: `Food ${line}`,
      inventoryClass: "food",
      buyQuantity: 500,
      unit: "g",
      automaticStockedAt: "2027-01-01T08:00:00.000Z",
    })),
  }));
  writeStorageBatch([tripList.planWrite(trips)]);
}
