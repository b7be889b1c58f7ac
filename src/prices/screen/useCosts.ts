import { useMemo } from "react";
import type { PantryItem } from "../../pantry/pantryRecords";
import type { SavedShop } from "../../shopping/shopRecords";
import { listLastPackages } from "../confirmedPackage";
import type { Costing } from "../costing";
import { listCostingItems, listCostingPantryIds } from "../costingPantries";
import { buildIngredientPriceProfiles, type IngredientPriceProfiles } from "../priceProfiles";
import type { ShoppingCosts } from "../shoppingCosts";

/** What costs are worked out with. Each part stays the same object until it changes. */
export interface Costs {
  /** The newest prices, wherever they were paid. */
  readonly profiles: IngredientPriceProfiles;
  readonly pantryItems: readonly PantryItem[];
  readonly currency: string;
  /** The same for what has to be bought, as the shopping list counts it. */
  readonly shopping: ShoppingCosts;
}

/** None while costing is off, or while the recorded prices can't be read. */
export function useCosts(costing: Costing): Costs | undefined {
  const { enabled, currency, usesEstimates, pantryIds, pantryProfiles, priceHistory, pricesUnreadable } = costing;
  const { shop, shoppedItems } = costing;
  const isShown = enabled && !pricesUnreadable;
  const pantryItems = useMemo(() => {
    const settings = { costingEnabled: isShown, costingPantryIds: [...pantryIds] };
    return listCostingItems(pantryProfiles, listCostingPantryIds(settings, pantryProfiles));
  }, [isShown, pantryIds, pantryProfiles]);
  const prices = useMemo(() => {
    if (!isShown) return undefined;
    const build = (chosen?: SavedShop) =>
      buildIngredientPriceProfiles(priceHistory, currency, chosen, { includeReferencePrices: usesEstimates });
    const latest = build();
    const profiles = shop ? build(shop) : latest;
    return { latest, shopping: { profiles, lastPackages: listLastPackages(profiles, priceHistory), currency } };
  }, [isShown, priceHistory, currency, shop, usesEstimates]);
  return useMemo(
    () =>
      prices && {
        profiles: prices.latest,
        pantryItems,
        currency,
        shopping: { ...prices.shopping, pantryItems: shoppedItems },
      },
    [prices, pantryItems, shoppedItems, currency],
  );
}
