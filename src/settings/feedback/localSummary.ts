import type { ProvendiLocalData } from "../../shell/pagePart";

/** How much the kitchen holds, in numbers alone. */
export type LocalDataSummary = ReturnType<typeof summarizeLocalData>;

export function summarizeLocalData({ pantryItems, recipes, shoppingItems, settings }: ProvendiLocalData) {
  return {
    pantryItemCount: pantryItems.length,
    stockedPantryItemCount: pantryItems.filter(({ quantity }) => quantity > 0).length,
    recipeCount: recipes.length,
    shoppingItemCount: shoppingItems.length,
    openShoppingItemCount: shoppingItems.filter(({ checked }) => !checked).length,
    unitSystem: settings.unitSystem,
  };
}
