import { takeSearchedIngredients } from "../../../import/discovery/keptIngredients";
import type { Page } from "../../../shell/pagePart";

/** Whoever left the recipe search to sign in finds it open again, with the same ingredients. */
export default function resumeRecipeSearch(page: Page): undefined {
  const tickedIds = takeSearchedIngredients();
  if (tickedIds) page.actions.openKitchenManager?.({ task: "recipe-search", tickedIds });
}
