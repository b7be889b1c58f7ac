import { storeRecipeMediaVaultObjects } from "../mediaVault";
import {
  isRecipeSourceMedia,
  isRecipeSourceRecord,
  type RecipeSourceMedia,
  type RecipeSourceRecord,
  SOURCE_PREFIX,
} from "./mediaForms";
import { tidyRecipeMedia } from "./mediaHousekeeping";
import {
  type PreparedRecord,
  readMediaRecord,
  readPictures,
  removeMediaRecord,
  savePreparedRecord,
} from "./recordStore";

/** Saves the original photographs of a recipe in place of those under this id. */
export async function saveRecipeSourceMedia(
  recipeId: string,
  imageDataUrls: readonly string[],
): Promise<RecipeSourceMedia> {
  const media = { recipeId, imageDataUrls, updatedAt: new Date().toISOString() };
  if (!isRecipeSourceMedia(media)) {
    throw new Error("The original recipe source images are incomplete or too large.");
  }
  await savePreparedRecord(await prepareSourceRecord(media), {
    failed: "Original recipe images could not be saved.",
    interrupted: "Original recipe image storage was interrupted.",
  });
  return media;
}

/** Null when there are none. Fails when one of them is missing or damaged. */
export async function readRecipeSourceMedia(recipeId: string): Promise<RecipeSourceMedia | null> {
  const record = await readSourceRecord(recipeId);
  return record && readSourcePictures(record);
}

export async function removeRecipeSourceMedia(recipeId: string): Promise<void> {
  await removeMediaRecord(SOURCE_PREFIX, recipeId, "Original recipe images could not be removed.");
  if (recipeId) await tidyRecipeMedia();
}

export async function prepareSourceRecord({
  recipeId,
  imageDataUrls,
  updatedAt,
}: RecipeSourceMedia): Promise<PreparedRecord<RecipeSourceRecord>> {
  const { objects, storedInVault, leaseFileNames } = await storeRecipeMediaVaultObjects(imageDataUrls);
  const pictures = storedInVault ? { mediaObjects: objects } : { imageDataUrls: [...imageDataUrls] };
  const record = {
    id: SOURCE_PREFIX + recipeId,
    kind: "recipe-source-media",
    recipeId,
    ...pictures,
    updatedAt,
  } as const;
  return { record, isInline: !storedInVault, leaseFileNames };
}

export async function readSourcePictures(record: RecipeSourceRecord): Promise<RecipeSourceMedia> {
  const imageDataUrls = await readPictures(record.mediaObjects, record.imageDataUrls);
  return { recipeId: record.recipeId, imageDataUrls, updatedAt: record.updatedAt };
}

export function readSourceRecord(recipeId: string): Promise<RecipeSourceRecord | null> {
  return readMediaRecord(SOURCE_PREFIX, recipeId, isRecipeSourceRecord, "Original recipe images could not be read.");
}
