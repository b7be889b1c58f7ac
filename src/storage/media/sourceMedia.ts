import {
  isRecipeSourceMedia,
  isRecipeSourceRecord,
  type RecipeSourceMedia,
  type RecipeSourceRecord,
  SOURCE_PREFIX,
} from "./mediaForms";
import { tidyRecipeMedia } from "./mediaHousekeeping";
import { storeRecipeMediaVaultObjects } from "./mediaVault";
import { readMediaRecord, readPictures, removeMediaRecord, saveVaultRecord } from "./recordStore";

/** Saves the original photographs of a recipe in place of those under this id. */
export async function saveRecipeSourceMedia(
  recipeId: string,
  imageDataUrls: readonly string[],
): Promise<RecipeSourceMedia> {
  const media = { recipeId, imageDataUrls, updatedAt: new Date().toISOString() };
  if (!isRecipeSourceMedia(media)) {
    throw new Error("The original recipe source images are incomplete or too large.");
  }
  const { record, leaseFileNames } = await storeSourcePictures(media);
  await saveVaultRecord(record, leaseFileNames, {
    failed: "Original recipe images could not be saved.",
    interrupted: "Original recipe image storage was interrupted.",
  });
  return media;
}

/** Null when there are none. Fails when one of them is missing or damaged. */
export async function readRecipeSourceMedia(recipeId: string): Promise<RecipeSourceMedia | null> {
  const record = await readSourceRecord(recipeId);
  return record && { recipeId, imageDataUrls: await readSourcePictures(record), updatedAt: record.updatedAt };
}

export async function removeRecipeSourceMedia(recipeId: string): Promise<void> {
  await removeMediaRecord(SOURCE_PREFIX, recipeId, "Original recipe images could not be removed.");
  if (recipeId) await tidyRecipeMedia();
}

export async function storeSourcePictures({
  recipeId,
  imageDataUrls,
  updatedAt,
}: RecipeSourceMedia): Promise<{ record: RecipeSourceRecord; leaseFileNames: readonly string[] }> {
  const { objects, storedInVault, leaseFileNames } = await storeRecipeMediaVaultObjects(imageDataUrls);
  const pictures = storedInVault ? { mediaObjects: objects } : { imageDataUrls: [...imageDataUrls] };
  const record = {
    id: SOURCE_PREFIX + recipeId,
    kind: "recipe-source-media",
    recipeId,
    ...pictures,
    updatedAt,
  } as const;
  return { record, leaseFileNames };
}

export function readSourcePictures({ mediaObjects, imageDataUrls }: RecipeSourceRecord): Promise<readonly string[]> {
  return readPictures(mediaObjects, imageDataUrls);
}

export function readSourceRecord(recipeId: string): Promise<RecipeSourceRecord | null> {
  return readMediaRecord(SOURCE_PREFIX, recipeId, isRecipeSourceRecord, "Original recipe images could not be read.");
}
