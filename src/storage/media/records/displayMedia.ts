import { createRecipeMediaThumbnailDataUrl } from "../images/thumbnails";
import { readRecipeMediaVaultObjects, storeRecipeMediaVaultObjects } from "../mediaVault";
import { assertRoomFor, hasRoomFor, requestPersistentStorage, warnOfFullDevice } from "../vault/deviceSpace";
import type { MediaVaultObject } from "../vault/vaultObject";
import { explained, keysOf, withMediaStore } from "./mediaDatabase";
import {
  DISPLAY_PREFIX,
  isRecipeDisplayMedia,
  isRecipeDisplayRecord,
  type RecipeDisplayMedia,
  type RecipeDisplayRecord,
  type RecipeMediaThumbnail,
} from "./mediaForms";
import { tidyRecipeMedia } from "./mediaHousekeeping";
import { type PreparedRecord, readMediaRecord, removeMediaRecord, savePreparedRecord } from "./recordStore";

/** What stays free on the device when a picture is kept within its record. */
const LEAST_FREE_BYTES = 5_000_000;
/** A recipe may be saved some time after its picture. */
const ORPHAN_AGE = 10 * 60 * 1000;

/** Saves the picture of a recipe, with a small one for cards, in place of the one under this id. */
export async function saveRecipeDisplayMedia(mediaId: string, imageDataUrl: string): Promise<RecipeDisplayMedia> {
  const media = { mediaId: mediaId.trim(), imageDataUrl, updatedAt: new Date().toISOString() };
  if (!isRecipeDisplayMedia(media)) throw new Error("The selected recipe image could not be stored safely.");
  const prepared = await prepareDisplayRecord(media);
  requestPersistentStorage();
  if (prepared.isInline) await assertRoomForRecord(prepared.record);
  await savePreparedRecord(prepared, {
    failed: "The selected recipe image could not be saved.",
    interrupted: "Recipe image storage was interrupted.",
  });
  return media;
}

/** Null when there is none. Fails when the picture is missing or damaged. */
export async function readRecipeDisplayMedia(mediaId: string): Promise<RecipeDisplayMedia | null> {
  const record = await readDisplayRecord(mediaId);
  return record && readDisplayPicture(record);
}

export async function readRecipeDisplayThumbnailMedia(mediaId: string): Promise<RecipeMediaThumbnail | null> {
  const record = await readDisplayRecord(mediaId);
  if (!record) return null;
  const thumbnail = await readPicture(record.thumbnailMediaObject, record.thumbnailImageDataUrl);
  const thumbnailDataUrl = thumbnail || (await readPicture(record.mediaObject, record.imageDataUrl));
  return { mediaId, thumbnailDataUrl, updatedAt: record.updatedAt };
}

export async function removeRecipeDisplayMedia(mediaId: string): Promise<void> {
  await removeMediaRecord(DISPLAY_PREFIX, mediaId, "The recipe display image could not be removed.");
  if (mediaId) await tidyRecipeMedia();
}

/** Removes the pictures that no recipe shows, given the ids that recipes do refer to. Returns how many there were. */
export async function removeOrphanedRecipeDisplayMedia(referencedMediaIds: ReadonlySet<string>): Promise<number> {
  const now = Date.now();
  const isOrphan = (record: unknown) =>
    isRecipeDisplayRecord(record) &&
    !referencedMediaIds.has(record.mediaId) &&
    recipeDisplayMediaOrphanIsSafeToRemove(record.updatedAt, now) &&
    (record.restoredAt === undefined || recipeDisplayMediaOrphanIsSafeToRemove(record.restoredAt, now));
  const removed = await withMediaStore(
    "readwrite",
    { failed: "Unused recipe images could not be removed." },
    async (store) => {
      let count = 0;
      const failed = "Unused recipe images could not be checked.";
      for (const key of await explained(() => store.getAllKeys(keysOf(DISPLAY_PREFIX)), failed)) {
        if (!isOrphan(await store.get(key))) continue;
        await store.delete(key);
        count += 1;
      }
      return count;
    },
  );
  if (removed > 0) await tidyRecipeMedia();
  return removed;
}

export function recipeDisplayMediaOrphanIsSafeToRemove(time: string, now = Date.now()): boolean {
  return now - Date.parse(time) >= ORPHAN_AGE;
}

export function recipeDisplayMediaHasCapacity(characters: number, usage: number, quota: number): boolean {
  return hasRoomFor(characters, usage, quota, LEAST_FREE_BYTES);
}

/** What to tell the user before more pictures come: null while there is room. */
export function recipeDisplayStorageWarning(pendingCharacters = 0): Promise<string | null> {
  return warnOfFullDevice(
    pendingCharacters,
    (percentage) =>
      `Device storage is almost full (${percentage}% used). Free some device space before adding more recipe images.`,
  );
}

/** Puts the picture and its small one into the vault, or into the record where there is none. */
export async function prepareDisplayRecord({
  mediaId,
  imageDataUrl,
  updatedAt,
}: RecipeDisplayMedia): Promise<PreparedRecord<RecipeDisplayRecord>> {
  const thumbnail = await createRecipeMediaThumbnailDataUrl(imageDataUrl);
  const { objects, storedInVault, leaseFileNames } = await storeRecipeMediaVaultObjects([imageDataUrl, thumbnail]);
  const [mediaObject, thumbnailMediaObject] = objects;
  const pictures = storedInVault
    ? { mediaObject, thumbnailMediaObject }
    : { imageDataUrl, ...(thumbnail !== imageDataUrl && { thumbnailImageDataUrl: thumbnail }) };
  const record = {
    id: DISPLAY_PREFIX + mediaId,
    kind: "recipe-display-media",
    mediaId,
    ...pictures,
    updatedAt,
  } as const;
  return { record, isInline: !storedInVault, leaseFileNames };
}

export async function readDisplayPicture(record: RecipeDisplayRecord): Promise<RecipeDisplayMedia> {
  const imageDataUrl = await readPicture(record.mediaObject, record.imageDataUrl);
  return { mediaId: record.mediaId, imageDataUrl, updatedAt: record.updatedAt };
}

/** The picture that is replaced gives its room back. A damaged one gives none, and is replaced all the same. */
async function assertRoomForRecord({ mediaId, imageDataUrl = "", thumbnailImageDataUrl = "" }: RecipeDisplayRecord) {
  const current = await readRecipeDisplayMedia(mediaId).catch(() => null);
  const added = imageDataUrl.length + thumbnailImageDataUrl.length - (current?.imageDataUrl.length ?? 0);
  await assertRoomFor(
    added,
    LEAST_FREE_BYTES,
    (percentage) =>
      `Device storage is almost full (${percentage}% used). The current recipe image was kept. Free some device space and try again.`,
  );
}

function readDisplayRecord(mediaId: string): Promise<RecipeDisplayRecord | null> {
  return readMediaRecord(DISPLAY_PREFIX, mediaId, isRecipeDisplayRecord, "The recipe image could not be read.");
}

async function readPicture(object: MediaVaultObject | undefined, dataUrl = ""): Promise<string> {
  return object ? (await readRecipeMediaVaultObjects([object]))[0]! : dataUrl;
}
