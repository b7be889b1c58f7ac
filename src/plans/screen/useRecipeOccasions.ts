import { useSyncExternalStore } from "react";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";
import type { RecipeOccasion } from "../planRecords";
import { readRecipeOccasions } from "../recipeOccasions";

/** The household's plans as they are now, whichever window changes them. */
export function useRecipeOccasions(): readonly RecipeOccasion[] {
  return useSyncExternalStore(follow, readRecipeOccasions, readNone);
}

const NONE: readonly RecipeOccasion[] = [];
const readNone = () => NONE;

function follow(notify: () => void): () => void {
  return followStoredKeys([STORAGE_KEYS.recipeOccasions], notify);
}
