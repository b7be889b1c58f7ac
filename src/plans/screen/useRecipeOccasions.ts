import { useSyncExternalStore } from "react";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";
import type { RecipeOccasion } from "../planRecords";
import { planList, readRecipeOccasions } from "../recipeOccasions";

/** The household's plans as they are now, whichever window changes them. */
export function useRecipeOccasions(): readonly RecipeOccasion[] {
  return useSyncExternalStore(follow, readRecipeOccasions, readNone);
}

/** Whether the plans can't be read. Then nobody knows what there is. */
export function usePlansUnreadable(): boolean {
  return useSyncExternalStore(
    follow,
    () => planList.read().status === "malformed",
    () => false,
  );
}

const NONE: readonly RecipeOccasion[] = [];
const readNone = () => NONE;

function follow(notify: () => void): () => void {
  return followStoredKeys([STORAGE_KEYS.recipeOccasions], notify);
}
