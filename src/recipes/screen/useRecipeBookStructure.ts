/*
 * Presents the stored books and chapters to React as an external store. A change to either key
 * makes React read the structure again, and it redraws only if the read returns another object.
 */
import { useSyncExternalStore } from "react";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";
import { readRecipeBookStructure } from "../books/recipeBookStructure";
import { BUILT_IN_RECIPE_BOOK_STRUCTURE } from "../recipeBooks";
import type { RecipeBookStructure } from "../recipeRecords";

const KEYS = [STORAGE_KEYS.recipeBooks, STORAGE_KEYS.recipeBookChapters];

/** The household's books and chapters as they are now, whichever window changes them. */
export function useRecipeBookStructure(): RecipeBookStructure {
  return useSyncExternalStore(follow, readRecipeBookStructure, () => BUILT_IN_RECIPE_BOOK_STRUCTURE);
}

/**
 * Stands outside the hook to keep one identity, as React subscribes again whenever it is given
 * another function.
 */
function follow(notify: () => void): () => void {
  return followStoredKeys(KEYS, notify);
}
