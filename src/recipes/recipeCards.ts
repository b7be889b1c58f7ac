import type { RecipeMatchSummary } from "./availabilityRecords";
import type { SavedRecipe } from "./recipeRecords";

/** A recipe as lists show it: what its card says, with its readiness. */
export interface FrameworkRecipe extends RecipeMatchSummary {
  readonly id: string;
  /** With the recipe's number in front, such as "#012 Apple Pie". */
  readonly title: string;
  readonly subtitle: string;
  readonly imageUrl: string;
  readonly imageMediaId?: string;
  readonly imageFallbackUrl: string;
  readonly imageFallbackMediaId?: string;
  readonly cookingTimeLabel?: string;
  readonly servingsLabel: string;
  readonly category: string;
  readonly description: string;
  readonly source: SavedRecipe;
  readonly matchSummary: RecipeMatchSummary;
}

/** Whether a list of recipes is still incomplete: they are being read, or their readiness is being worked out. */
export function isRecipeLibraryLoading(recipesReady: boolean, availabilityLoading: boolean): boolean {
  return !recipesReady || availabilityLoading;
}
