import { isRecord } from "../../base/guards";
import { STORAGE_KEYS } from "../../storage/keys";
import { detachMedia } from "../../storage/media/detachedMedia";
import { listPhotoNames, type NamedPhotos, PHOTO_KEYS, type PhotoName, recordIdOf } from "../../storage/photoNames";
import { SHARED_STORES } from "../service/sharedStores";
import { readSharedValue } from "./sharedValues";

// Photos that records show and that are kept elsewhere. They never change: another picture has another id.

const STORES = SHARED_STORES.filter(({ key }) => PHOTO_KEYS.includes(key));

/** All photos that the household's records show now. */
export function listSharedPhotos(): NamedPhotos[] {
  return STORES.flatMap((store) => listPhotoNames(store.key, readSharedValue(store)));
}

/** What each new picture has taken the place of. Until it is here, the one before stands in for it. */
const replaced = new Map<string, PhotoName>();
const detached: Parameters<typeof detachMedia>[0][number][] = [];

/** Called with the records of a key before and after the household's versions came. */
export function notePhotoChanges(key: string, before: unknown, after: unknown): void {
  if (!PHOTO_KEYS.includes(key) || !Array.isArray(before) || !Array.isArray(after)) return;
  const now = new Map(after.filter(isRecord).map((record) => [record.id, record]));
  for (const record of before.filter(isRecord)) {
    const next = now.get(record.id);
    if (next === record) continue;
    const shown = listPhotoNames(key, next);
    for (const photos of listPhotoNames(key, record)) {
      if (shown.some((other) => recordIdOf(other) === recordIdOf(photos))) continue;
      const successor = shown.find(({ place }) => place === photos.place);
      if (successor) replaced.set(recordIdOf(successor), photos);
      detached.push(photos);
    }
    if (!next && key === STORAGE_KEYS.productCatalogue) detached.push({ kind: "product", id: String(record.id) });
  }
}

export function findReplacedPhoto(photos: PhotoName): PhotoName | undefined {
  return replaced.get(recordIdOf(photos));
}

/** The photos of before have nothing to stand in for any more. */
export function releaseReplacedPhotos(): void {
  replaced.clear();
  if (detached.length > 0) detachMedia(detached.splice(0));
}
