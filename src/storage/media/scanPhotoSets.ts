import { sumOf } from "../../base/numbers";
import { releaseRecipeMediaVaultLeases, storeRecipeMediaVaultObjects } from "./mediaVault";
import { withMediaStore } from "./records/mediaDatabase";
import {
  isImageDataUrl,
  isNativeScanMedia,
  isNativeScanRecord,
  LONGEST_IMAGE,
  MOST_SCAN_IMAGES,
  type NativeScanMedia,
  type NativeScanRecord,
  SCAN_PREFIX,
} from "./records/mediaForms";
import { scheduleRecipeMediaHousekeeping, tidyRecipeMedia } from "./records/mediaHousekeeping";
import {
  type PreparedRecord,
  readMediaRecord,
  readPhotoFiles,
  readPictures,
  removeMediaRecord,
  savePreparedRecord,
} from "./records/recordStore";
import { assertRoomFor, hasRoomFor, warnOfFullDevice } from "./vault/deviceSpace";
import {
  decodeImageDataUrl,
  type MediaVaultObject,
  measureDataUrl,
  type Picture,
  readAsDataUrl,
  toDataUrl,
} from "./vault/vaultObject";

type NewScanPhotos = Omit<NativeScanMedia, "mediaId">;

/** One photo for review: what it shows, or why it can't be shown. */
export type ScanPhotoEvidence =
  { readonly index: number; readonly imageDataUrl: string } | { readonly index: number; readonly error: string };

const LEAST_FREE_BYTES = 2_000_000;
const REJECTED = "The received Android scan photos are incomplete or too large.";
const READING_FAILED = "Android scan photos could not be read.";

/** Saves a photo set in place of the one under this id, and makes sure that it can be read back. */
export async function saveNativeScanMedia(mediaId: string, photos: NewScanPhotos): Promise<NativeScanMedia> {
  const media = toScanMedia(mediaId, photos.imageDataUrls, photos.recipeCloseUpImageDataUrls, photos.updatedAt);
  if (!isNativeScanMedia(media)) throw new Error(REJECTED);
  const prepared = await prepareScanRecord(media);
  if (prepared.isInline) {
    // A damaged set gives no room back, and is replaced all the same.
    const current = await readNativeScanMedia(mediaId).catch(() => null);
    await assertRoomForScans(nativeScanMediaAdditionalCharacters(media, current));
  }
  await savePreparedRecord(prepared, {
    failed: "Android scan photos could not be saved.",
    interrupted: "Android scan photo storage was interrupted.",
  });
  if (isSameMedia(media, await readNativeScanMedia(mediaId))) return media;
  throw new Error(
    "Android scan photos could not be verified after saving. The scan remains queued for synchronization.",
  );
}

/** Saves the photos of a new scan, as files. The vault checks each as it is written. */
export async function saveScanPhotos(mediaId: string, photos: readonly Blob[]): Promise<void> {
  const isFitting = (photo: Blob) => photo.type.startsWith("image/") && measureDataUrl(photo) <= LONGEST_IMAGE;
  if (photos.length === 0 || photos.length > MOST_SCAN_IMAGES || !photos.every(isFitting)) {
    throw new Error("The photos of this scan are incomplete or too large.");
  }
  const { objects, storedInVault, leaseFileNames } = await storeRecipeMediaVaultObjects(photos);
  if (!storedInVault) await assertRoomFor(sumOf(photos.map(measureDataUrl)), LEAST_FREE_BYTES, describeFullDevice);
  const pictures = storedInVault
    ? { imageMediaObjects: objects }
    : { imageDataUrls: await Promise.all(photos.map(readAsDataUrl)) };
  const record: NativeScanRecord = {
    id: SCAN_PREFIX + mediaId,
    kind: "native-scan-media",
    mediaId,
    ...pictures,
    updatedAt: new Date().toISOString(),
  };
  const messages = { failed: "The photos of this scan could not be saved.", interrupted: "Saving was interrupted." };
  await savePreparedRecord({ record, isInline: !storedInVault, leaseFileNames }, messages);
}

/** A scan's main photos as files, to be shown. None where the device has lost them, or has yet to get them. */
export async function readScanPhotos(mediaId: string): Promise<readonly Blob[]> {
  const { imageMediaObjects, imageDataUrls } = (await readScanRecord(mediaId)) ?? {};
  return readPhotoFiles(imageMediaObjects, imageDataUrls);
}

/** One of them. A damaged one beside it doesn't matter. */
export async function readScanPhoto(mediaId: string, photoIndex: number): Promise<Blob | undefined> {
  const { imageMediaObjects, imageDataUrls } = (await readScanRecord(mediaId)) ?? {};
  const [photo] = await readPhotoFiles(
    imageMediaObjects?.slice(photoIndex, photoIndex + 1),
    imageDataUrls?.slice(photoIndex, photoIndex + 1),
  );
  return photo;
}

/** Null when there is no such set. Fails when one of its photos is missing or damaged. */
export async function readNativeScanMedia(mediaId: string): Promise<NativeScanMedia | null> {
  const record = await readScanRecord(mediaId);
  return record && readScanPictures(record);
}

/** The main photos for review, or the one at this place: a damaged photo doesn't hide the others. */
export async function readNativeScanPhotoEvidence(
  mediaId: string,
  photoIndex?: number,
): Promise<ScanPhotoEvidence[] | null> {
  const record = await readScanRecord(mediaId);
  if (!record) return null;
  const { imageMediaObjects, imageDataUrls = [] } = record;
  const readOne = async (index: number): Promise<ScanPhotoEvidence> => {
    try {
      const [imageDataUrl] = await readPictures(imageMediaObjects?.slice(index, index + 1), [
        imageDataUrls[index] ?? "",
      ]);
      if (!hasContent(imageDataUrl)) throw new Error("This saved photo is incomplete.");
      return { index, imageDataUrl };
    } catch (error) {
      return { index, error: (error as Error).message || "This saved photo could not be read." };
    }
  };
  const indexes = [...(imageMediaObjects ?? imageDataUrls).keys()];
  return Promise.all(indexes.filter((index) => photoIndex === undefined || index === photoIndex).map(readOne));
}

/** Copies a photo set under a new id with one main photo replaced, or one more in its place. The first set stays as it was. */
export async function copyNativeScanMediaWithPhotoReplacement(
  sourceMediaId: string,
  newMediaId: string,
  photoIndex: number,
  replacement: Picture,
  isAdded = false,
): Promise<void> {
  const isNewSet = newMediaId !== "" && newMediaId !== sourceMediaId;
  if (!isNewSet || !isPhoto(replacement) || !Number.isSafeInteger(photoIndex) || photoIndex < 0) {
    throw new Error("Choose a valid replacement photo.");
  }
  const source = await readScanRecord(sourceMediaId);
  const { imageMediaObjects, imageDataUrls = [] } = source ?? {};
  const { length } = imageMediaObjects ?? imageDataUrls;
  if (!source || photoIndex >= (isAdded ? length + 1 : length)) {
    throw new Error("This saved photo group is unavailable. Its original evidence was kept.");
  }
  if (await readScanRecord(newMediaId)) throw new Error("The replacement photo identity is already in use.");
  const replace = <Photo>(photos: readonly Photo[], photo: Photo) =>
    photos.toSpliced(photoIndex, isAdded ? 0 : 1, photo);
  if (imageMediaObjects) {
    return copyInVault(source, newMediaId, replacement, (object) => replace(imageMediaObjects, object));
  }
  const { recipeCloseUpImageDataUrls } = await readScanPictures(source);
  await saveNativeScanMedia(newMediaId, {
    imageDataUrls: replace(imageDataUrls, await readAsDataUrl(replacement)),
    recipeCloseUpImageDataUrls,
    updatedAt: new Date().toISOString(),
  });
}

function isPhoto(picture: Picture): boolean {
  if (typeof picture === "string") return isImageDataUrl(picture, LONGEST_IMAGE) && hasContent(picture);
  return picture.type.startsWith("image/") && picture.size > 0 && measureDataUrl(picture) <= LONGEST_IMAGE;
}

/** Copies references, so that a damaged photo of the set neither stops the copy nor has to be read. */
async function copyInVault(
  source: NativeScanRecord,
  mediaId: string,
  replacement: Picture,
  replace: (object: MediaVaultObject) => readonly MediaVaultObject[],
): Promise<void> {
  // The vault checks each photo as it is written.
  const { objects: stored, leaseFileNames } = await storeRecipeMediaVaultObjects([replacement]);
  try {
    const [object] = stored;
    if (!object) throw new Error("The photo vault is unavailable. The original photos were kept.");
    const record: NativeScanRecord = {
      ...source,
      id: SCAN_PREFIX + mediaId,
      mediaId,
      imageMediaObjects: replace(object),
      updatedAt: new Date().toISOString(),
    };
    const messages = {
      failed: "The replacement photo could not be saved.",
      interrupted: "The replacement photo save was interrupted.",
    };
    // Unlike `put`, this fails when another window has taken the id meanwhile.
    await withMediaStore("readwrite", messages, (store) => store.add(record));
  } finally {
    await releaseRecipeMediaVaultLeases(leaseFileNames);
    scheduleRecipeMediaHousekeeping();
  }
}

export async function removeNativeScanMedia(mediaId: string): Promise<void> {
  await removeMediaRecord(SCAN_PREFIX, mediaId, "Android scan photos could not be removed.");
  if (mediaId) await tidyRecipeMedia();
}

/** How much longer the new set is than the one it replaces. */
export function nativeScanMediaAdditionalCharacters(media: NativeScanMedia, stored: NativeScanMedia | null): number {
  return Math.max(0, countCharacters(media) - countCharacters(stored));
}

export function nativeScanMediaHasCapacity(characters: number, usage: number, quota: number): boolean {
  return hasRoomFor(characters, usage, quota, LEAST_FREE_BYTES);
}

/** What to tell the user while the device is almost full, or null. */
export function nativeScanStorageWarning(pendingCharacters = 0): Promise<string | null> {
  return warnOfFullDevice(pendingCharacters, describeFullDevice);
}

/** Throws when the device has no room for so many more characters in its records. */
export function assertRoomForScans(characters: number): Promise<void> {
  return assertRoomFor(
    characters,
    LEAST_FREE_BYTES,
    (percentage) => `${describeFullDevice(percentage)} The unimported scan remains safely queued for synchronization.`,
  );
}

/** The first main photo of a received scan, which becomes the front photo of its product. */
export function acceptedProductFrontImageDataUrl(
  scan: { readonly imageDataUrls?: readonly string[] } | null | undefined,
): string | null {
  return scan?.imageDataUrls?.[0]?.trim() || null;
}

/** Puts the photos into the vault, or into the record where there is none. */
export async function prepareScanRecord(media: NativeScanMedia): Promise<PreparedRecord<NativeScanRecord>> {
  const { mediaId, imageDataUrls: main = [], recipeCloseUpImageDataUrls: closeUps = [], updatedAt } = media;
  const { objects, storedInVault, leaseFileNames } = await storeRecipeMediaVaultObjects([...main, ...closeUps]);
  const pictures = storedInVault
    ? keepFilled({
        imageMediaObjects: objects.slice(0, main.length),
        recipeCloseUpMediaObjects: objects.slice(main.length),
      })
    : keepFilled({ imageDataUrls: main, recipeCloseUpImageDataUrls: closeUps });
  const record = { id: SCAN_PREFIX + mediaId, kind: "native-scan-media", mediaId, ...pictures, updatedAt } as const;
  return { record, isInline: !storedInVault, leaseFileNames };
}

export async function readScanPictures(record: NativeScanRecord): Promise<NativeScanMedia> {
  const main = await readPictures(record.imageMediaObjects, record.imageDataUrls);
  const closeUps = await readPictures(record.recipeCloseUpMediaObjects, record.recipeCloseUpImageDataUrls);
  return toScanMedia(record.mediaId, main, closeUps, record.updatedAt);
}

function readScanRecord(mediaId: string): Promise<NativeScanRecord | null> {
  return readMediaRecord(SCAN_PREFIX, mediaId, isNativeScanRecord, READING_FAILED);
}

function toScanMedia(
  mediaId: string,
  imageDataUrls: readonly string[] = [],
  recipeCloseUpImageDataUrls: readonly string[] = [],
  updatedAt: string,
): NativeScanMedia {
  return { mediaId, ...keepFilled({ imageDataUrls, recipeCloseUpImageDataUrls }), updatedAt };
}

/** Leaves out the lists that hold nothing. */
function keepFilled<Lists extends Record<string, readonly unknown[]>>(lists: Lists): Partial<Lists> {
  return Object.fromEntries(Object.entries(lists).filter(([, list]) => list.length > 0)) as Partial<Lists>;
}

function describeFullDevice(percentage: number): string {
  return `Device storage is almost full (${percentage}% used). Finish the scans that wait in the Scanned Product Inbox before adding more. Provendi will clear this warning after space is available.`;
}

function countCharacters(media: NativeScanMedia | null): number {
  const pictures = [...(media?.imageDataUrls ?? []), ...(media?.recipeCloseUpImageDataUrls ?? [])];
  return pictures.reduce((sum, { length }) => sum + length, 0);
}

function isSameMedia(media: NativeScanMedia, stored: NativeScanMedia | null): boolean {
  const isSameList = (given: readonly string[] = [], kept: readonly string[] = []) =>
    given.length === kept.length && given.every((picture, index) => isSamePicture(picture, kept[index]!));
  return (
    stored?.updatedAt === media.updatedAt &&
    isSameList(media.imageDataUrls, stored.imageDataUrls) &&
    isSameList(media.recipeCloseUpImageDataUrls, stored.recipeCloseUpImageDataUrls)
  );
}

/** Whether both are the same type and bytes: one picture can be written as a data URL in several ways. */
function isSamePicture(given: string, stored: string): boolean {
  if (given === stored) return true;
  const { mimeType, bytes } = decodeImageDataUrl(given);
  return toDataUrl(mimeType, bytes) === stored;
}

function hasContent(dataUrl: string | undefined): dataUrl is string {
  if (!isImageDataUrl(dataUrl)) return false;
  const bodyStart = dataUrl.indexOf(",") + 1;
  return bodyStart > 0 && /\S/.test(dataUrl.slice(bodyStart));
}
