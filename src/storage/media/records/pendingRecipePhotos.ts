import { withMediaStore } from "./mediaDatabase";
import {
  isPendingRecipePhotoRecord,
  MOST_PENDING_PAGES,
  PENDING_RECIPE_PHOTO_ID,
  type PendingRecipePhoto,
  type PendingRecipePhotoSet,
} from "./mediaForms";

/** Keeps the recipe pages that were just photographed, until they are read. There is one such set. */
export async function savePendingRecipePhotoMedia(
  pages: readonly PendingRecipePhoto[],
): Promise<PendingRecipePhotoSet> {
  const set = { pages: pages.slice(0, MOST_PENDING_PAGES), updatedAt: new Date().toISOString() };
  const record = { id: PENDING_RECIPE_PHOTO_ID, kind: "pending-recipe-photo-media", ...set };
  if (!isPendingRecipePhotoRecord(record)) throw new Error("The saved recipe-page photographs are incomplete.");
  const messages = {
    failed: "Recipe-page photographs could not be saved.",
    interrupted: "Recipe-page photograph storage was interrupted.",
  };
  await withMediaStore("readwrite", messages, (store) => store.put(record));
  return set;
}

export async function readPendingRecipePhotoMedia(): Promise<PendingRecipePhotoSet | null> {
  const messages = { failed: "Saved recipe-page photographs could not be read." };
  const record = await withMediaStore("readonly", messages, (store) => store.get(PENDING_RECIPE_PHOTO_ID));
  return isPendingRecipePhotoRecord(record) ? { pages: record.pages, updatedAt: record.updatedAt } : null;
}

export function removePendingRecipePhotoMedia(): Promise<void> {
  const messages = { failed: "Saved recipe-page photographs could not be removed." };
  return withMediaStore("readwrite", messages, (store) => store.delete(PENDING_RECIPE_PHOTO_ID));
}
