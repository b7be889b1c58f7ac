import { useSyncExternalStore } from "react";
import { subscribeStorageBroadcasts, subscribeStorageChanges } from "../../storage/changeBus";
import { STORAGE_KEYS } from "../../storage/keys";
import { readRecipeBookStructure } from "../books/recipeBookStructure";
import { BUILT_IN_RECIPE_BOOK_STRUCTURE } from "../recipeBooks";
import type { RecipeBookStructure } from "../recipeRecords";

const KEYS: readonly (string | undefined)[] = [STORAGE_KEYS.recipeBooks, STORAGE_KEYS.recipeBookChapters, undefined];

/** The household's books and chapters as they are now, whichever window changes them. */
export function useRecipeBookStructure(): RecipeBookStructure {
  return useSyncExternalStore(follow, readRecipeBookStructure, () => BUILT_IN_RECIPE_BOOK_STRUCTURE);
}

function follow(notify: () => void): () => void {
  const listener = (key: string | undefined) => {
    if (KEYS.includes(key)) notify();
  };
  const stops = [subscribeStorageChanges(listener), subscribeStorageBroadcasts(listener)];
  return () => {
    for (const stop of stops) stop();
  };
}
