import type { PantryItem } from "../pantry/pantryRecords";

// Apart from the search for them, so that the first screen has these without the catalogue's rules.

/** What a recipe's card says when the household excludes one of its ingredients. */
export const EXCLUDED_INGREDIENTS_MESSAGE = "Recipe contains excluded ingredients. Change under recipes> exclusions.";

/** What isn't eaten: for all recipes, and for the plan that one is cooked for. */
export interface Exclusions {
  /** Every ingredient that the household has stocked or added, whatever pantry holds it. */
  readonly stockedIngredients: readonly PantryItem[];
  /** The household's exclusions for all recipes. */
  readonly excludedIngredientIds: readonly string[] | undefined;
  readonly occasion?: { readonly name: string; readonly excludedIngredientIds?: readonly string[] } | null | undefined;
}

/** The same, with the way to change it. */
export interface ChangeableExclusions extends Exclusions {
  /** Opens the household's exclusions, or those of the plan where it alone has any that matter. */
  readonly onOpen?: ((isOfPlan: boolean) => void) | undefined;
}

/** Whether a recipe's card knows of something in it that isn't eaten. */
export function holdsExcluded({
  excludedIngredientNames = [],
}: {
  excludedIngredientNames?: readonly string[];
}): boolean {
  return excludedIngredientNames.length > 0;
}
