import { STORAGE_KEYS } from "../../storage/keys";
import { listPhotoSets } from "../../storage/media/backup/recordsBeside";
import { changePhotoNames, recordIdOf } from "../../storage/photoNames";
import type { SavedRecipe } from "../recipeRecords";

/** The recipe without the names of photos that this device has no more: those of a deleted recipe go after a day. */
export async function withoutLostPhotos(recipe: SavedRecipe): Promise<SavedRecipe> {
  const present = new Set((await listPhotoSets()).map(recordIdOf));
  return changePhotoNames(STORAGE_KEYS.recipes, recipe, (photos) =>
    present.has(recordIdOf(photos)) ? photos.id : undefined,
  );
}
