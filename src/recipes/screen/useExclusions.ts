/*
 * Gathers the exclusions from the page's store, with a way to open them where the page can open
 * recipes.
 */
import { useMemo } from "react";
import { useStore } from "zustand";
import type { Page } from "../../shell/pagePart";
import type { ChangeableExclusions } from "../exclusions";

/** What the household doesn't eat, for the recipes that a screen opens. */
export function useExclusions(page: Page): ChangeableExclusions {
  // Each selector picks a single value, so changes elsewhere in the store don't redraw the screen.
  const stockedIngredients = useStore(page.data, (data) => data.stockedIngredients);
  const excludedIngredientIds = useStore(page.data, (data) => data.settings.recipeExcludedIngredientIds);
  // The object stays the same until a dependency changes.
  return useMemo(
    () => ({
      stockedIngredients,
      excludedIngredientIds,
      onOpen: page.actions.openRecipes && (() => page.actions.openRecipes?.({ action: "exclusions" })),
    }),
    [page, stockedIngredients, excludedIngredientIds],
  );
}
