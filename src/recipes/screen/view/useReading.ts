import { useMemo } from "react";
import type { UnitSystem } from "../../../catalogue/units/unitSystems";
import type { PantryItem } from "../../../pantry/pantryRecords";
import { groupBlockingIngredients } from "../../availability/blockingIngredients";
import { getRecipeAvailabilitySnapshot, summarizeRecipeAvailability } from "../../readiness";
import type { SavedRecipe } from "../../recipeRecords";
import { scaleRecipeForServings } from "../../servings";

export type RecipeReading = ReturnType<typeof readRecipe>;

/** A recipe for a number of servings, read against the pantries. */
export function useReading(
  recipe: SavedRecipe,
  pantryItems: readonly PantryItem[],
  servings: number,
  unitSystem: UnitSystem,
): RecipeReading {
  return useMemo(
    () => readRecipe(recipe, pantryItems, servings, unitSystem),
    [recipe, pantryItems, servings, unitSystem],
  );
}

function readRecipe(recipe: SavedRecipe, pantryItems: readonly PantryItem[], servings: number, unitSystem: UnitSystem) {
  const scaled = scaleRecipeForServings(recipe, servings);
  const snapshot = getRecipeAvailabilitySnapshot(recipe, pantryItems, scaled.desiredServings);
  const groups = groupBlockingIngredients(snapshot.summary.blockingIngredients, unitSystem);
  const missingCount = groups.missingFromPantry.length + groups.insufficientStock.length;
  return {
    recipe,
    scaled,
    snapshot,
    groups,
    missingCount,
    blockingCount: missingCount + groups.needsReview.length,
    summary: summarizeRecipeAvailability(recipe, snapshot),
    /** The pantry items that stand for the recipe's ingredients, each once. */
    matchedItems: [...new Set(snapshot.ingredients.flatMap(({ matchedPantryItem }) => matchedPantryItem ?? []))],
  };
}
