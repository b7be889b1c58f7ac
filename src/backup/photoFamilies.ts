import { recordIdOf } from "../storage/media/backup/recordsBeside";
import { prepareDisplayRecord, readRecipeDisplayMedia } from "../storage/media/records/displayMedia";
import {
  isNativeScanMedia,
  isRecipeDisplayMedia,
  isRecipeSourceMedia,
  type NativeScanMedia,
  type RecipeDisplayMedia,
  type RecipeSourceMedia,
} from "../storage/media/records/mediaForms";
import type { PreparedRecord } from "../storage/media/records/recordStore";
import { prepareSourceRecord, readRecipeSourceMedia } from "../storage/media/records/sourceMedia";
import { prepareScanRecord, readNativeScanMedia } from "../storage/media/scanPhotoSets";
import type { PhotoKind } from "../storage/subjectBackup";

/** Photo sets with their pictures in them, as JSON files have them. */
interface PhotoFamily<Media> {
  readonly kind: PhotoKind;
  readonly isMedia: (value: unknown) => value is Media;
  readonly idOf: (media: Media) => string;
  /** Null where the device has lost it. */
  readonly read: (id: string) => Promise<Media | null>;
  readonly prepare: (media: Media) => Promise<PreparedRecord>;
}

const sources: PhotoFamily<RecipeSourceMedia> = {
  kind: "recipe-source-media",
  isMedia: isRecipeSourceMedia,
  idOf: ({ recipeId }) => recipeId,
  read: readRecipeSourceMedia,
  prepare: prepareSourceRecord,
};
const displays: PhotoFamily<RecipeDisplayMedia> = {
  kind: "recipe-display-media",
  isMedia: isRecipeDisplayMedia,
  idOf: ({ mediaId }) => mediaId,
  read: readRecipeDisplayMedia,
  prepare: prepareDisplayRecord,
};
const scans: PhotoFamily<NativeScanMedia> = {
  kind: "native-scan-media",
  isMedia: isNativeScanMedia,
  idOf: ({ mediaId }) => mediaId,
  read: readNativeScanMedia,
  prepare: prepareScanRecord,
};

/** By their place in the file. */
export const PHOTO_FAMILIES = new Map(
  Object.entries({ recipeSourceMedia: sources, recipeDisplayMedia: displays, nativeScanMedia: scans }) as unknown as [
    string,
    PhotoFamily<unknown>,
  ][],
);

/** The record that a photo set of the file becomes, or undefined for what is none. */
export function findPhotoRecordId(place: string, id: string, media: unknown): string | undefined {
  const family = PHOTO_FAMILIES.get(place);
  return family?.isMedia(media) && family.idOf(media) === id ? recordIdOf({ kind: family.kind, id }) : undefined;
}
