import { useMemo } from "react";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { Costing } from "../costing";
import { estimateRecipeCost, formatRecipeCostLabel } from "../recipeCosts";
import { useCosts } from "./useCosts";

/** The cost of each recipe as its card tells it, by the recipe's id; none while costs aren't shown. */
export function useRecipeCostLabels(
  recipes: readonly { readonly id: string; readonly source: SavedRecipe }[],
  costing: Costing,
  targetServings: number,
): ReadonlyMap<string, string> {
  const costs = useCosts(costing);
  return useMemo(
    () =>
      new Map(
        costs &&
          recipes.map(({ id, source }) => [
            id,
            formatRecipeCostLabel(estimateRecipeCost({ ...costs, recipe: source, targetServings })),
          ]),
      ),
    [recipes, costs, targetServings],
  );
}
