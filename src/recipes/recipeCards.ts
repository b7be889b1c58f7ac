import type { PantryItem } from "../pantry/pantryRecords";
import type { RecipeMatchSummary } from "./availability/availabilityRecords";
import type { RecipeAvailabilityPantryIndex } from "./availability/pantryIndex";
import { type RecipeDisplayImage, resolveRecipeDisplayImage } from "./pictures/displayImage";
import { calculateRecipeMatchSummary } from "./readiness";
import type { SavedRecipe } from "./recipeRecords";
import { formatRecipeCookingTimeLabel } from "./recipeTimings";
import { formatRecipeServingsLabel, resolveDesiredServings } from "./servings";
import { formatRecipeTitleWithReference } from "./vault/recipeReferences";

/** A recipe as lists show it: what its card says, with its readiness. */
export interface FrameworkRecipe extends RecipeMatchSummary, RecipeDisplayImage {
  readonly id: string;
  /** With the recipe's number in front, such as "#012 Apple Pie". */
  readonly title: string;
  readonly subtitle: string;
  readonly cookingTimeLabel?: string | undefined;
  readonly servingsLabel: string;
  readonly category: string;
  readonly description: string;
  readonly source: SavedRecipe;
  readonly matchSummary: RecipeMatchSummary;
  /** What the household doesn't eat of it, where that was asked. */
  readonly excludedIngredientNames?: readonly string[];
}

/** The card of a recipe at the servings desired, against these pantry items. */
export function buildFrameworkRecipe(
  recipe: SavedRecipe,
  recipes: readonly SavedRecipe[],
  pantryItems: readonly PantryItem[] = [],
  desiredServings?: number,
  pantryIndex?: RecipeAvailabilityPantryIndex,
): FrameworkRecipe {
  const servings = resolveDesiredServings(recipe, desiredServings);
  const summary = calculateRecipeMatchSummary(recipe, pantryItems, servings, pantryIndex);
  return buildCachedFrameworkRecipe(recipe, recipes, summary, servings);
}

/** The card of a recipe whose readiness is known. */
export function buildCachedFrameworkRecipe(
  recipe: SavedRecipe,
  recipes: readonly SavedRecipe[],
  matchSummary: RecipeMatchSummary,
  servings: number,
): FrameworkRecipe {
  return {
    id: recipe.id,
    title: formatRecipeTitleWithReference(recipe, recipes),
    subtitle: recipe.category || recipe.sourceType,
    ...resolveRecipeDisplayImage(recipe),
    cookingTimeLabel: formatRecipeCookingTimeLabel(recipe),
    servingsLabel: formatRecipeServingsLabel(recipe, servings),
    category: recipe.category || "Saved Recipes",
    description: recipe.notes || recipe.importSourceNotes || "Saved recipe ready for review.",
    source: recipe,
    matchSummary,
    ...matchSummary,
  };
}

/** Whether a list of recipes is still incomplete: they are being read, or their readiness is being worked out. */
export function isRecipeLibraryLoading(recipesReady: boolean, availabilityLoading: boolean): boolean {
  return !recipesReady || availabilityLoading;
}
