import type { SavedRecipe } from "../recipeRecords";

/** "#007": at least three digits, never below 1. */
export function formatRecipeReferenceNumber(number: number): string {
  return `#${String(Math.max(1, number)).padStart(3, "0")}`;
}

/** The number that people know a recipe by. One without a number is shown by its place in the list. */
export function getRecipeReference(recipe: SavedRecipe, recipes: readonly SavedRecipe[] = []): string {
  return readReference(recipe) || formatRecipeReferenceNumber(1 + recipes.findIndex(({ id }) => id === recipe.id));
}

export function formatRecipeTitleWithReference(recipe: SavedRecipe, recipes?: readonly SavedRecipe[]): string {
  return `${getRecipeReference(recipe, recipes)} ${recipe.title}`;
}

/** The lowest free number. */
export function getNextRecipeReference(recipes: readonly SavedRecipe[]): string {
  return createReferences(new Set(recipes.map(readReference)))();
}

/** Numbers the recipes that have no number, or one that an earlier recipe of the list has. */
export function ensureUniqueRecipeReferences(recipes: readonly SavedRecipe[]): {
  readonly recipes: readonly SavedRecipe[];
  readonly changed: boolean;
} {
  const taken = new Set<string>();
  const next = createReferences(taken);
  let changed = false;
  const numbered = recipes.map((recipe) => {
    const reference = readReference(recipe);
    if (reference !== "" && !taken.has(reference)) {
      taken.add(reference);
      return recipe;
    }
    changed = true;
    return { ...recipe, recipeRef: next() };
  });
  return changed ? { recipes: numbered, changed } : { recipes, changed };
}

function readReference({ recipeRef }: SavedRecipe): string {
  return recipeRef?.trim() ?? "";
}

/** Gives the free numbers from the lowest on. Each is taken from then on. */
function createReferences(taken: Set<string>): () => string {
  let number = 0;
  return () => {
    let reference: string;
    do reference = formatRecipeReferenceNumber(++number);
    while (taken.has(reference));
    taken.add(reference);
    return reference;
  };
}
