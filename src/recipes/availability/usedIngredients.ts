import { resolveConnectedMilIngredientId } from "../../catalogue/catalogueData";
import type { SavedRecipe } from "../recipeRecords";
import type { RecipeAvailabilitySnapshot } from "./availabilityRecords";
import { getRecipeRequirements } from "./requirements";

interface UsedIngredients {
  /** The pantry's ingredients that serve the row; where none does, those that the row itself names. */
  readonly ids: readonly string[];
  readonly optional: boolean;
}

/** What each row of the recipe takes out of the pantry: for lemon juice that may be lemons. */
export function listUsedIngredients(
  recipe: SavedRecipe,
  { sourceIngredientMatches }: RecipeAvailabilitySnapshot,
  servings: number,
): UsedIngredients[] {
  const { rows } = getRecipeRequirements(recipe, servings);
  return sourceIngredientMatches.map(({ sourceIndex, matchedPantryItems }) => {
    const { needs, parts } = rows[sourceIndex]!;
    const named = needs === "any" ? parts.slice(0, 1) : parts;
    const ids =
      matchedPantryItems.length > 0
        ? matchedPantryItems.map(({ id }) => resolveConnectedMilIngredientId(id))
        : named.flatMap(({ ingredientId }) => ingredientId ?? []);
    return { ids, optional: parts.every(({ optional }) => optional) };
  });
}
