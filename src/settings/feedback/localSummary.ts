import type { ProvendiLocalData } from "../../shell/pagePart";

/** How much the kitchen holds, in numbers alone. What the page hasn't read yet, or can't read, isn't counted as nothing. */
export type LocalDataSummary = ReturnType<typeof summarizeLocalData>;

export function summarizeLocalData({ arrived, pantryItems, recipes, shoppingItems, settings }: ProvendiLocalData) {
  return {
    ...(arrived.has("pantryItems") && {
      pantryItemCount: pantryItems.length,
      stockedPantryItemCount: pantryItems.filter(({ quantity }) => quantity > 0).length,
    }),
    ...(arrived.has("recipes") && { recipeCount: recipes.length }),
    ...(arrived.has("shoppingItems") && {
      shoppingItemCount: shoppingItems.length,
      openShoppingItemCount: shoppingItems.filter(({ checked }) => !checked).length,
    }),
    unitSystem: settings.unitSystem,
  };
}
