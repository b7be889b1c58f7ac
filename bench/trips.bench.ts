import { deleteShoppingTrips } from "../src/receipts/trips/deleteTrips";
import { readShoppingHistory, tripList } from "../src/shopping/shoppingTrips";
import { writeStorageBatch } from "../src/storage/storedValues";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "one of 500 shopping trips deleted",
    unit: "× storing the others",
    atMost: 3,
    run() {
      fill(500);
      let turn = 0;
      const store = processorTime(() => writeStorageBatch([tripList.planWrite([...readShoppingHistory().value])]), 15);
      const remove = processorTime(() => void deleteShoppingTrips([`trip-${turn++}`]), 15);
      return remove / store;
    },
  },
];

function fill(count: number): void {
  installDeviceStore();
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
