import { isFilledText, isRecord } from "../../../base/guards";
import { getDeviceStore } from "../../deviceStore";
import { STORAGE_KEYS } from "../../keys";
import { withIdleKitchenQueues, withRecipeCommitLock } from "../../locks";
import { listPhotoNames, PHOTO_KEYS, recordIdOf } from "../../photoNames";
import { readStoredValue } from "../../storedValues";
import { withStoredData } from "../../withStoredData";
import { keyOfDetached, readDetachedMedia } from "../detachedQueue";
import { removeOrphanedRecipeDisplayMedia } from "./displayMedia";
import { DISPLAY_PREFIX } from "./mediaForms";

/** Removes the pictures that no record shows, unless something may be saving a recipe. */
export async function removeUnusedRecipePictures(): Promise<number> {
  let count = 0;
  await withIdleKitchenQueues(() =>
    withRecipeCommitLock(async () => {
      count = await removeUnused();
    }),
  );
  return count;
}

async function removeUnused(): Promise<number> {
  const shown = await withStoredData(readShownPhotos);
  const store = getDeviceStore();
  const detached = store && readDetachedMedia(store);
  // Where nothing shows any, the store may have lost it all.
  if (!shown?.size || !detached || (await canRecordsComeBack())) return 0;
  // What is noted for removal has its own time.
  const pictures = [...shown, ...detached.map(keyOfDetached)].filter((name) => name.startsWith(DISPLAY_PREFIX));
  return removeOrphanedRecipeDisplayMedia(new Set(pictures.map((name) => name.slice(DISPLAY_PREFIX.length))));
}

/** The names of all photos that the device's records show, or null while some of these can't be read. */
export function readShownPhotos(): ReadonlySet<string> | null {
  const shown = new Set<string>();
  for (const key of PHOTO_KEYS) {
    const { value, status } = readStoredValue<unknown>(key, undefined, { validate: holdsRecords });
    if (status === "malformed") return null;
    for (const photos of listPhotoNames(key, value)) shown.add(recordIdOf(photos));
    if (key === STORAGE_KEYS.productCatalogue && Array.isArray(value)) {
      // Earlier releases kept a product's photos under its own id.
      for (const { id } of value.filter(isRecord)) if (isFilledText(id)) shown.add(`product:${id.trim()}`);
    }
  }
  return shown;
}

/** Records lie in a list, which may be a member of the value. */
function holdsRecords(value: unknown): boolean {
  return Array.isArray(value) || (isRecord(value) && Object.values(value).some(Array.isArray));
}

/**
 * Whether there may soon be records again that show other pictures than the present ones: a sudden end of the browser
 * takes back what isn't copied yet, and a device that joins a household keeps its own records aside.
 */
export async function canRecordsComeBack(): Promise<boolean> {
  const store = getDeviceStore();
  return !store || !(await store.copy.written()) || store.getItem(STORAGE_KEYS.householdJoinBackup) !== null;
}
