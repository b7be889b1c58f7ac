import { useStore } from "zustand";
import type { PantryItem, PantryProfile } from "../pantry/pantryRecords";
import type { Page } from "../shell/pagePart";
import type { SavedShop } from "../shopping/shopRecords";
import type { PriceLedgerEntry } from "./priceRecords";

/** What every screen needs that shows prices or costs. `useCosts` makes the costs of it. */
export interface Costing {
  readonly enabled: boolean;
  readonly currency: string;
  readonly usesEstimates: boolean;
  readonly pantryIds: readonly string[];
  readonly pantryProfiles: readonly PantryProfile[];
  readonly priceHistory: readonly PriceLedgerEntry[];
  /** The recorded prices can't be read. They stay as they are, and none can be added. */
  readonly pricesUnreadable: boolean;
  /** The shop that is chosen in Shop: buying costs what it asks. */
  readonly shop?: SavedShop | undefined;
  /** The pantry as the shopping list counts it. */
  readonly shoppedItems: readonly PantryItem[];
}

/** For screens that show no costs. */
export const NO_COSTING: Costing = {
  enabled: false,
  currency: "",
  usesEstimates: false,
  pantryIds: [],
  pantryProfiles: [],
  priceHistory: [],
  pricesUnreadable: false,
  shoppedItems: [],
};

export function useCosting(page: Page): Costing {
  const settings = useStore(page.data, (data) => data.settings);
  return {
    enabled: settings.costingEnabled,
    currency: settings.costingCurrency,
    usesEstimates: settings.costingUseCheckersReferencePrices,
    pantryIds: settings.costingPantryIds,
    pantryProfiles: useStore(page.data, (data) => data.pantryProfiles),
    // A page without this subject has no such records.
    priceHistory: useStore(page.data, (data) => data.priceHistory) ?? NO_COSTING.priceHistory,
    pricesUnreadable: useStore(page.data, (data) => data.pricesUnreadable) ?? false,
    shop: useStore(page.data, ({ savedShops, activeShopId }) => savedShops?.find(({ id }) => id === activeShopId)),
    shoppedItems: useStore(page.data, (data) => data.recipePantryItems) ?? NO_COSTING.shoppedItems,
  };
}
