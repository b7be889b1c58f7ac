import { readOpenRouterConnection } from "../../ai/connections/connection";
import { LONGEST_RECIPE_TEXT } from "../../ai/reading/recipeReading";
import { readBookPhotoOriginalImageUrls } from "../../recipes/pictures/displayImage";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { isDirectWrittenRecipeDraft } from "../drafts/importDraft";
import { chooseSourceText } from "../text/sourceText";
import { hasConnectedAccount, readChosenRecipeReader } from "./captureReader";
import { enqueueAutomaticRecipeCapture } from "./enqueueCapture";

/** The photos that came with an import. */
export function readImportedPhotos(recipe: SavedRecipe): readonly string[] {
  return readBookPhotoOriginalImageUrls(recipe).filter((url) => url.startsWith("data:image/"));
}

/**
 * Hands an imported recipe to AI where it has yet to be read, and says whether the queue has it now. Otherwise the user
 * reviews it in the form: a written recipe, one that is too long, or any on a device without an AI account.
 */
export async function readImportWithAi(recipe: SavedRecipe): Promise<boolean> {
  if (recipe.importMode === "videoOnly" || isDirectWrittenRecipeDraft(recipe)) return false;
  const images = readImportedPhotos(recipe);
  const text = images.length > 0 ? "" : chooseSourceText(recipe);
  const isReadable = images.length > 0 || (text !== "" && text.length <= LONGEST_RECIPE_TEXT);
  // The user's own accounts read photos only.
  const readBy = images.length > 0 ? readChosenRecipeReader() : undefined;
  const canRead = async () =>
    readBy ||
    (await readOpenRouterConnection().catch(() => null)) ||
    (images.length > 0 && (await hasConnectedAccount()));
  if (!isReadable || !(await canRead())) return false;
  await enqueueAutomaticRecipeCapture({ images, text, readBy, sourceDraft: recipe });
  return true;
}
