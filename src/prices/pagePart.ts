import { useStore } from "zustand";
import { type Page, type PagePart, screenPart } from "../shell/pagePart";
import type { ShoppingTrip } from "../shopping/tripRecords";
import { STORAGE_KEYS } from "../storage/keys";
import { withStoredData } from "../storage/withStoredData";
import { useCosting } from "./costing";
import type { PriceLedgerEntry } from "./priceRecords";
import type { PricesCostsScreenProps } from "./screen/PricesCostsScreen";

declare module "../shell/pagePart" {
  interface LocalRecords {
    /** Every price that the household has recorded, with those that were corrected or withdrawn. */
    readonly priceHistory: readonly PriceLedgerEntry[];
    readonly pricesUnreadable: boolean;
    /** The purchases of the past. */
    readonly shoppingHistory: readonly ShoppingTrip[];
  }
}

// Until the prices have a list of their own, they come from the purchases.
const PRICE_KEYS = [STORAGE_KEYS.ingredientPriceLedger, STORAGE_KEYS.shoppingHistory, STORAGE_KEYS.stockPurchases];

export const pricesPart: PagePart = {
  records: [
    {
      empty: { priceHistory: [], pricesUnreadable: false },
      keys: PRICE_KEYS,
      when: "idle",
      load: () => import("./startupPrices"),
    },
    {
      empty: { shoppingHistory: [] },
      keys: [STORAGE_KEYS.shoppingHistory],
      when: "needed",
      load: async () => {
        const { readShoppingHistory } = await import("../shopping/shoppingTrips");
        return { default: () => ({ shoppingHistory: readShoppingHistory().value }) };
      },
    },
  ],
  screens: [
    screenPart({
      id: "prices-costs",
      load: () => import("./screen/PricesCostsScreen"),
      useProps: usePricesCostsScreen,
      needs: ["priceHistory", "shoppingHistory", "pantryProfiles"],
    }),
  ],
  settings: () => import("./screen/settings/settingRows"),
  upkeep: [
    {
      stage: "move",
      run: async () => {
        const { storeTakenOverPrices } = await import("./priceLedger");
        await withStoredData(storeTakenOverPrices);
      },
    },
  ],
  backup: () => import("./backup"),
  dataTool: () => import("./screen/priceSpreadsheetTool"),
};

function usePricesCostsScreen(page: Page): PricesCostsScreenProps {
  const openKitchenManager = useStore(page.data, (data) =>
    data.pantryUnreadable ? undefined : page.actions.openKitchenManager,
  );
  return {
    costing: useCosting(page),
    shoppingHistory: useStore(page.data, (data) => data.shoppingHistory),
    dateTrackingEnabled: useStore(page.data, (data) => data.settings.pantryDateTrackingEnabled),
    onSettingsChange: page.updateSettings,
    onOpenBulkCosting: openKitchenManager && (() => openKitchenManager({ task: "cost-pricing" })),
    onReturn: () => page.goBack(),
  };
}
