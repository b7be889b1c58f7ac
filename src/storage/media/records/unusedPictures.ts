import { isFilledText, isRecord } from "../../../base/guards";
import { getDeviceStore } from "../../deviceStore";
import { STORAGE_KEYS } from "../../keys";
import { withAutomaticKitchenQueueLocks } from "../../locks";
import { isObjectArray, readStoredValue } from "../../storedValues";
import { withStoredData } from "../../withStoredData";
import { removeOrphanedRecipeDisplayMedia } from "./displayMedia";

/** Removes the pictures that no recipe shows, while nothing can be saving a recipe. */
export function removeUnusedRecipePictures(): Promise<number> {
  return withAutomaticKitchenQueueLocks(async () => {
    const { value: recipes, status } = await withStoredData(() =>
      readStoredValue<object[]>(STORAGE_KEYS.recipes, [], { validate: isObjectArray }),
    );
    if (status !== "available" || (await canRecordsComeBack())) return 0;
    const ids = recipes.map((recipe) => isRecord(recipe) && recipe.displayImageMediaId).filter(isFilledText);
    return removeOrphanedRecipeDisplayMedia(new Set(ids));
  });
}

/**
 * Whether there may soon be records again that show other pictures than the present ones: a sudden end of the browser
 * takes back what isn't copied yet, and a device that joins a household keeps its own records aside.
 */
export async function canRecordsComeBack(): Promise<boolean> {
  const store = getDeviceStore();
  return !store || !(await store.copy.written()) || store.getItem(STORAGE_KEYS.householdJoinBackup) !== null;
}
