import { nextTask } from "../src/base/nextTask";
import { takeOverEarlierPurchases } from "../src/receipts/earlier/takeOver";
import { earlierTrip } from "../src/receipts/earlier/testing";
import { purchaseList } from "../src/stock/purchases/purchaseStore";
import { getDeviceStore } from "../src/storage/deviceStore";
import { STORAGE_KEYS } from "../src/storage/keys";
import { writeStorageBatch } from "../src/storage/storedValues";
import { withStoredData } from "../src/storage/withStoredData";
import { createHousehold } from "./household";
import { drawn } from "./spans";

/** A year of till slips as an earlier version kept them, beside a full ledger. */
const fillKitchen = () =>
  withStoredData(() => {
    const trips = Array.from({ length: 52 }, (_, trip) =>
      earlierTrip(
        `trip-${trip}`,
        Array.from({ length: 25 }, (_, line) => ({
          name: `Food ${line}`,
          quantity: 500 + line,
          price: 1000 + line,
          ingredientId: `ING-${String(((trip * 7 + line * 3) % 120) + 1).padStart(6, "0")}`,
        })),
      ),
    );
    writeStorageBatch([
      { key: STORAGE_KEYS.shoppingHistory, serializedValue: JSON.stringify(trips) },
      { key: STORAGE_KEYS.pantryStockLedger, serializedValue: createHousehold().stockLedger(5000) },
    ]);
  });

export async function takeOver(): Promise<void> {
  await fillKitchen();
  await drawn("taking over", async () => {
    // Only tasks that begin after the mark count.
    await nextTask();
    await takeOverEarlierPurchases();
  });
  if (purchaseList.read().value.length !== 52 * 25) throw new Error("Not all of the year was taken over.");
}

/** What taking over leaves, stored as it is. */
export async function store(): Promise<void> {
  await fillKitchen();
  await takeOverEarlierPurchases();
  const { shoppingHistory, stockPurchases, ingredientPriceLedger } = STORAGE_KEYS;
  const entries = [shoppingHistory, stockPurchases, ingredientPriceLedger].map((key) => ({
    key,
    serializedValue: getDeviceStore()!.getItem(key)!,
  }));
  await fillKitchen();
  await withStoredData(() => writeStorageBatch(entries.slice(1).map((entry) => ({ ...entry, serializedValue: "[]" }))));
  await drawn("storing", () => withStoredData(() => writeStorageBatch(entries)));
}
