import { isText } from "../../base/guards";
import { compareAge } from "../../base/order";
import type { SavedRecipe } from "../recipeRecords";

/** "#007": at least three digits, never below 1. */
function formatRecipeReferenceNumber(number: number): string {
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
  return createFreeReferences(recipes)();
}

/** The numbers for several new recipes, one at each call, from the lowest free one on. */
export function createFreeReferences(recipes: readonly SavedRecipe[]): () => string {
  return createReferences(new Set(recipes.map(readReference)));
}

/** The number that a new recipe brings along, where it is free, else the lowest free one. */
export function chooseRecipeReference(recipe: SavedRecipe, recipes: readonly SavedRecipe[]): string {
  const own = readReference(recipe);
  const isFree = own !== "" && recipes.every((other) => readReference(other) !== own);
  return isFree ? own : getNextRecipeReference(recipes);
}

/**
 * Gives free numbers to the recipes that have none, or one that an older recipe has. The order of the list doesn't
 * count, so that all devices of a household arrive at the same numbers.
 */
export function ensureUniqueRecipeReferences(recipes: readonly SavedRecipe[]): {
  readonly recipes: readonly SavedRecipe[];
  readonly changed: boolean;
} {
  const taken = new Set(recipes.map(readReference));
  if (taken.size === recipes.length && !taken.has("")) return { recipes, changed: false };
  const next = createReferences(taken);
  const kept = new Set([""]);
  const numbered = new Map<SavedRecipe, SavedRecipe>();
  for (const recipe of recipes.toSorted(compareAge)) {
    const reference = readReference(recipe);
    if (kept.has(reference)) numbered.set(recipe, { ...recipe, recipeRef: next() });
    kept.add(reference);
  }
  return { recipes: recipes.map((recipe) => numbered.get(recipe) ?? recipe), changed: true };
}

function readReference({ recipeRef }: SavedRecipe): string {
  return isText(recipeRef) ? recipeRef.trim() : "";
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
