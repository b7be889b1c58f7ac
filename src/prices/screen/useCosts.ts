import { useMemo } from "react";
import type { PantryItem } from "../../pantry/pantryRecords";
import type { Costing } from "../costing";
import { listCostingItems, listCostingPantryIds } from "../costingPantries";
import { buildIngredientPriceProfiles, type IngredientPriceProfiles } from "../priceProfiles";

/** What costs are worked out with. Each part stays the same object until it changes. */
export interface Costs {
  readonly profiles: IngredientPriceProfiles;
  readonly pantryItems: readonly PantryItem[];
  readonly currency: string;
}

/** None while costing is off, or while the recorded prices can't be read. */
export function useCosts(costing: Costing, shop?: { readonly id: string; readonly name: string }): Costs | undefined {
  const { enabled, currency, usesEstimates, pantryIds, pantryProfiles, priceHistory, pricesUnreadable } = costing;
  const isShown = enabled && !pricesUnreadable;
  const pantryItems = useMemo(() => {
    const settings = { costingEnabled: isShown, costingPantryIds: [...pantryIds] };
    return listCostingItems(pantryProfiles, listCostingPantryIds(settings, pantryProfiles));
  }, [isShown, pantryIds, pantryProfiles]);
  const profiles = useMemo(
    () =>
      isShown
        ? buildIngredientPriceProfiles(priceHistory, currency, shop, { includeReferencePrices: usesEstimates })
        : undefined,
    [isShown, priceHistory, currency, shop, usesEstimates],
  );
  return useMemo(() => profiles && { profiles, pantryItems, currency }, [profiles, pantryItems, currency]);
}
