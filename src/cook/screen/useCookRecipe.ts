import { useMemo } from "react";
import type { UnitSystem } from "../../catalogue/units/unitSystems";
import { formatRecipeIngredientRows, type RecipeIngredientDisplayRow } from "../../recipes/ingredients/ingredientLines";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { RecipeReading } from "../../recipes/screen/view/useReading";
import { scaleQuantityForServings } from "../../recipes/servings";
import { type CookStep, listCookSteps } from "../steps/cookSteps";

export function useCookSteps(recipe: SavedRecipe): readonly CookStep[] {
  return useMemo(() => listCookSteps(recipe), [recipe]);
}

/** The ingredient lines for the servings chosen, in the recipe's order. */
export function useCookLines(
  { recipe, scaled }: RecipeReading,
  unitSystem: UnitSystem,
): readonly RecipeIngredientDisplayRow[] {
  const { originalServings, desiredServings } = scaled;
  return useMemo(
    () =>
      formatRecipeIngredientRows(recipe.ingredients, unitSystem, ({ quantity }) =>
        scaleQuantityForServings(quantity, originalServings, desiredServings),
      ),
    [recipe, unitSystem, originalServings, desiredServings],
  );
}
