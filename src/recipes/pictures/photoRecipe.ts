import { isFilledText } from "../../base/guards";
import type { SavedRecipe } from "../recipeRecords";
import { type RecipeSaveResult, saveNewRecipeToVault } from "../vault/vaultSaves";
import { RECIPE_DISPLAY_MEDIA_OPERATIONS, RECIPE_SOURCE_MEDIA_OPERATIONS, withNewMedia } from "./recipeMedia";

/** Saves a recipe that is only its photos. They are filed under the draft's id, and the first one is its picture. */
export async function savePhotoOnlyRecipeToVault(
  draft: SavedRecipe,
  photos: readonly string[],
  display = RECIPE_DISPLAY_MEDIA_OPERATIONS,
  source = RECIPE_SOURCE_MEDIA_OPERATIONS,
): Promise<RecipeSaveResult> {
  const [picture] = photos;
  if (!isFilledText(draft.id) || !picture) throw new Error("Enter a recipe name and choose at least one recipe photo.");
  const before = await source.read(draft.id);
  let isCreated = false;
  try {
    const result = await withNewMedia(async (file, store) => {
      await source.save(draft.id, photos);
      const displayImageMediaId = await file("recipe-display", display, picture);
      const pictures = { thumbnailUrl: "", displayImageMediaId, originalRecipeMediaId: draft.id };
      const none = { originalRecipeImageUrl: undefined, originalRecipeImageUrls: undefined };
      return store(() => saveNewRecipeToVault({ ...draft, ...pictures, ...none }));
    });
    isCreated = result.status === "created";
    return result;
  } finally {
    if (!isCreated) {
      const putBack = before ? source.save(draft.id, before.imageDataUrls) : source.remove(draft.id);
      await putBack.catch(() => undefined);
    }
  }
}
