import { useMemo } from "react";
import type { PantryItem } from "../../pantry/pantryRecords";
import type { Costing } from "../../prices/costing";
import { buildIngredientPriceProfiles } from "../../prices/priceProfiles";
import { useCosts } from "../../prices/screen/useCosts";
import {
  addShoppingCosts,
  describeShoppingItemCost,
  estimateShoppingItemCost,
  type ShoppingTotal,
} from "../../prices/shoppingCosts";
import { applyConfirmedPurchasePackage } from "../confirmedPackage";
import type { ShoppingListItem } from "../shoppingRecords";
import type { SavedShop } from "../shopRecords";

/** The list in the packages that the household last bought. */
export function useConfirmedPackages(
  rows: readonly ShoppingListItem[],
  pantryItems: readonly PantryItem[],
  { priceHistory, currency }: Costing,
  shop: SavedShop | undefined,
): readonly ShoppingListItem[] {
  const known = useMemo(
    () => ({
      pantryItems,
      profiles: buildIngredientPriceProfiles(priceHistory, currency, shop),
      ledgerEntries: new Map(priceHistory.map((entry) => [entry.id, entry])),
    }),
    [pantryItems, priceHistory, currency, shop],
  );
  return useMemo(() => rows.map((row) => applyConfirmedPurchasePackage(row, known)), [rows, known]);
}

export interface ShoppingCostTexts {
  /** What each row costs, by its id. */
  readonly notes: ReadonlyMap<string, string>;
  readonly total: ShoppingTotal;
}

/** None while costing is off. */
export function useShoppingCosts(
  rows: readonly ShoppingListItem[],
  costing: Costing,
  shop: SavedShop | undefined,
): ShoppingCostTexts | undefined {
  const costs = useCosts(costing, shop);
  return useMemo(() => {
    if (!costs) return undefined;
    const estimates = new Map(
      rows.flatMap((row) => {
        const estimate = estimateShoppingItemCost(row, costs);
        return estimate ? [[row.id, estimate] as const] : [];
      }),
    );
    const notes = Array.from(
      estimates,
      ([id, estimate]) => [id, describeShoppingItemCost(estimate, shop?.name)] as const,
    );
    return { notes: new Map(notes), total: addShoppingCosts(rows, estimates) };
  }, [rows, costs, shop]);
}
