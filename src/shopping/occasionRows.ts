import type { PantryItem } from "../pantry/pantryRecords";
import { applyShoppingPurchaseGuidance } from "./purchaseGuidance";
import { recomputeShoppingItemNeed } from "./shoppingNeeds";
import type { ShoppingListItem } from "./shoppingRecords";
import { keepTick } from "./ticks";

/** The rows without what one plan needs of them. A row that was for this plan alone goes. */
export function removeOccasionFromShoppingItems(
  rows: readonly ShoppingListItem[],
  occasionId: string,
  pantryItems: readonly PantryItem[] = [],
): ShoppingListItem[] {
  return rows.flatMap((row) => {
    const sources = row.sources?.filter((source) => source.occasionId !== occasionId) ?? [];
    if (sources.length === (row.sources?.length ?? 0)) return row;
    const [first] = sources;
    if (!first) return [];
    const left = {
      ...row,
      linkedRecipeId: first.recipeId,
      linkedRecipeTitle: first.recipeTitle,
      linkedRecipeRef: first.recipeRef,
      sources,
    };
    const settled = applyShoppingPurchaseGuidance(recomputeShoppingItemNeed(left, pantryItems, 1), pantryItems);
    return settled.quantity > 0 ? keepTick(row, settled) : [];
  });
}
