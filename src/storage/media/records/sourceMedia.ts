import { isFilledText } from "../../../base/guards";
import { storeRecipeMediaVaultObjects } from "../mediaVault";
import { type Picture, readAsDataUrl } from "../vault/vaultObject";
import {
  areSourcePictures,
  isRecipeSourceRecord,
  type RecipeSourceMedia,
  type RecipeSourceRecord,
  SOURCE_PREFIX,
} from "./mediaForms";
import { tidyRecipeMedia } from "./mediaHousekeeping";
import {
  type PreparedRecord,
  readMediaRecord,
  readPhotoFiles,
  readPictures,
  removeMediaRecord,
  savePreparedRecord,
} from "./recordStore";

/** Saves the original photographs of a recipe in place of those under this id. */
export async function saveRecipeSourceMedia(recipeId: string, imageDataUrls: readonly Picture[]) {
  if (!isFilledText(recipeId) || !areSourcePictures(imageDataUrls)) {
    throw new Error("The original recipe source images are incomplete or too large.");
  }
  const updatedAt = new Date().toISOString();
  await savePreparedRecord(await prepareRecord(recipeId, imageDataUrls, updatedAt), {
    failed: "Original recipe images could not be saved.",
    interrupted: "Original recipe image storage was interrupted.",
  });
  return { recipeId, imageDataUrls, updatedAt };
}

/** Null when there are none. Fails when one of them is missing or damaged. */
export async function readRecipeSourceMedia(recipeId: string): Promise<RecipeSourceMedia | null> {
  const record = await readSourceRecord(recipeId);
  return record && readSourcePictures(record);
}

/** The same photographs as files, to be shown. */
export async function readRecipeSourcePhotos(recipeId: string): Promise<readonly Blob[]> {
  const { mediaObjects, imageDataUrls } = (await readSourceRecord(recipeId)) ?? {};
  return readPhotoFiles(mediaObjects, imageDataUrls);
}

export async function removeRecipeSourceMedia(recipeId: string): Promise<void> {
  await removeMediaRecord(SOURCE_PREFIX, recipeId, "Original recipe images could not be removed.");
  if (recipeId) await tidyRecipeMedia();
}

export function prepareSourceRecord({
  recipeId,
  imageDataUrls,
  updatedAt,
}: RecipeSourceMedia): Promise<PreparedRecord<RecipeSourceRecord>> {
  return prepareRecord(recipeId, imageDataUrls, updatedAt);
}

async function prepareRecord(
  recipeId: string,
  pictures: readonly Picture[],
  updatedAt: string,
): Promise<PreparedRecord<RecipeSourceRecord>> {
  const { objects, storedInVault, leaseFileNames } = await storeRecipeMediaVaultObjects(pictures);
  const record = {
    id: SOURCE_PREFIX + recipeId,
    kind: "recipe-source-media",
    recipeId,
    ...(storedInVault ? { mediaObjects: objects } : { imageDataUrls: await Promise.all(pictures.map(readAsDataUrl)) }),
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
