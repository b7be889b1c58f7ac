import { isFilledText, isRecord } from "../../../base/guards";
import { getDeviceStore } from "../../deviceStore";
import { STORAGE_KEYS } from "../../keys";
import { withAutomaticKitchenQueueLocks } from "../../locks";
import { isObjectArray, readStoredValue } from "../../storedValues";
import { removeOrphanedRecipeDisplayMedia } from "./displayMedia";

/** Removes the pictures that no recipe shows, while nothing can be saving a recipe. */
export function removeUnusedRecipePictures(): Promise<number> {
  return withAutomaticKitchenQueueLocks(async () => {
    const { value: recipes, status } = readStoredValue<object[]>(STORAGE_KEYS.recipes, [], { validate: isObjectArray });
    // A device that joins a household keeps its own recipes aside, and may get them back.
    if (status !== "available" || getDeviceStore()?.getItem(STORAGE_KEYS.householdJoinBackup) !== null) return 0;
    const ids = recipes.map((recipe) => isRecord(recipe) && recipe.displayImageMediaId).filter(isFilledText);
    return removeOrphanedRecipeDisplayMedia(new Set(ids));
  });
}
