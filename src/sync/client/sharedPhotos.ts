import { STORAGE_KEYS } from "../../storage/keys";
import { detachMedia } from "../../storage/media/detachedMedia";
import { listPhotoNames, type NamedPhotos, PHOTO_KEYS, type PhotoName, recordIdOf } from "../../storage/photoNames";
import type { SharedStore } from "../service/sharedStore";
import { SHARED_STORES } from "../service/sharedStores";
import { readSharedValue } from "./sharedValues";

// Photos that records show and that are kept elsewhere. They never change: another picture has another id.

/** All photos that the household's records show now. */
export function listSharedPhotos(): NamedPhotos[] {
  return SHARED_STORES.filter(({ key }) => PHOTO_KEYS.includes(key)).flatMap((store) => {
    const value = readSharedValue(store);
    const rows = value === undefined ? [] : store.records.flatMap(({ list }) => list(value));
    return listPhotoNames(store.key, rows);
  });
}

/** What each new picture has taken the place of. Until it is here, the one before stands in for it. */
const replaced = new Map<string, PhotoName>();
const detached: Parameters<typeof detachMedia>[0][number][] = [];

/** Called with the value of a store before and after the household's versions came. */
export function notePhotoChanges({ key, records }: SharedStore, before: unknown, after: unknown): void {
  if (!PHOTO_KEYS.includes(key) || before === undefined) return;
  for (const { list, idOf } of records) {
    const now = new Map(list(after).map((row) => [idOf(row), row]));
    for (const row of list(before)) {
      const id = idOf(row);
      const next = now.get(id);
      if (next !== row) noteRowChange(listPhotoNames(key, row), listPhotoNames(key, next));
      if (!next && id && key === STORAGE_KEYS.productCatalogue) detached.push({ kind: "product", id });
    }
  }
}

function noteRowChange(before: readonly NamedPhotos[], after: readonly NamedPhotos[]): void {
  const kept = new Set(after.map(recordIdOf));
  for (const photos of before) {
    if (kept.has(recordIdOf(photos))) continue;
    const successor = after.find(({ place }) => place === photos.place);
    if (successor) replaced.set(recordIdOf(successor), photos);
    detached.push(photos);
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
