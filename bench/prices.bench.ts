import { planConfirmedIngredientPrice } from "../src/prices/priceLedger";
import type { PriceLedgerEntry } from "../src/prices/priceRecords";
import { recordPrice } from "../src/prices/testing";
import { pantryItem } from "../src/recipes/testing";
import { STORAGE_KEYS } from "../src/storage/keys";
import { writeStorageBatch, writeStoredValue } from "../src/storage/storedValues";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import { compareInBrowser, PLAIN_LIST_UNIT } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "a price recorded beside 10,000",
    unit: "× the same beside 1,000",
    atMost: 12,
    run() {
      const time = (count: number) => {
        installDeviceStore(100_000_000);
        const flour = pantryItem("Flour", 0);
        const { entry } = recordPrice(flour, 10);
        writeStoredValue(STORAGE_KEYS.ingredientPriceLedger, createPrices(entry, count));
        let price = 10;
        const { id: _id, source: _source, ...paid } = entry;
        return processorTime(() => {
          price += 1;
          const plan = planConfirmedIngredientPrice({
            ...paid,
            source: "manual-pic",
            sourceEvidenceId: `bench ${price}`,
            ingredient: flour,
            lineTotal: price,
          });
          writeStorageBatch(plan.writes);
        }, 15);
      };
      time(1000);
      return time(10_000) / time(1000);
    },
  },
  {
    name: "a key press in the filter of 10,000 prices, until the list is painted",
    unit: PLAIN_LIST_UNIT,
    atMost: 3,
    run: () => compareInBrowser("prices.page.tsx", "typeInFilter"),
  },
];

function createPrices(entry: PriceLedgerEntry, count: number): PriceLedgerEntry[] {
  return Array.from({ length: count }, (_, at) => ({ ...entry, id: `price-${at}`, sourceEvidenceId: `pic ${at}` }));
}
