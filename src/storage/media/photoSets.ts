import type { PhotoKind } from "../keys";
import {
  prepareDisplayRecord,
  readRecipeDisplayMedia,
  removeRecipeDisplayMedia,
  saveRecipeDisplayMedia,
} from "./records/displayMedia";
import {
  isNativeScanMedia,
  isRecipeDisplayMedia,
  isRecipeSourceMedia,
  type NativeScanMedia,
  type RecipeDisplayMedia,
  type RecipeSourceMedia,
} from "./records/mediaForms";
import type { PreparedRecord } from "./records/recordStore";
import {
  prepareSourceRecord,
  readRecipeSourceMedia,
  removeRecipeSourceMedia,
  saveRecipeSourceMedia,
} from "./records/sourceMedia";
import { prepareScanRecord, readNativeScanMedia, removeNativeScanMedia, saveNativeScanMedia } from "./scanPhotoSets";

/** How the photo sets of one kind are kept, for whoever handles them all alike. */
interface PhotoSets<Media> {
  /** Where JSON backups have them, with their pictures in them. */
  readonly place: string;
  readonly isMedia: (value: unknown) => value is Media;
  readonly idOf: (media: Media) => string;
  /** Null where the device has lost it; fails where it can't be read. */
  readonly read: (id: string) => Promise<Media | null>;
  readonly prepare: (media: Media) => Promise<PreparedRecord>;
  readonly remove: (id: string) => Promise<unknown>;
  /** One picture after the other, as they travel to other devices. */
  readonly list: (media: Media) => readonly TravellingPicture[];
  readonly save: (id: string, pictures: readonly TravellingPicture[]) => Promise<unknown>;
}

export interface TravellingPicture {
  readonly dataUrl: string;
  /** It belongs to a scan beside the main photos. */
  readonly isCloseUp?: true | undefined;
}

const displays: PhotoSets<RecipeDisplayMedia> = {
  place: "recipeDisplayMedia",
  isMedia: isRecipeDisplayMedia,
  idOf: ({ mediaId }) => mediaId,
  read: readRecipeDisplayMedia,
  prepare: prepareDisplayRecord,
  remove: removeRecipeDisplayMedia,
  list: ({ imageDataUrl }) => [{ dataUrl: imageDataUrl }],
  save: (id, [picture]) => saveRecipeDisplayMedia(id, picture!.dataUrl),
};
const sources: PhotoSets<RecipeSourceMedia> = {
  place: "recipeSourceMedia",
  isMedia: isRecipeSourceMedia,
  idOf: ({ recipeId }) => recipeId,
  read: readRecipeSourceMedia,
  prepare: prepareSourceRecord,
  remove: removeRecipeSourceMedia,
  list: ({ imageDataUrls }) => imageDataUrls.map((dataUrl) => ({ dataUrl })),
  save: (id, pictures) => saveRecipeSourceMedia(id, toDataUrls(pictures)),
};
const scans: PhotoSets<NativeScanMedia> = {
  place: "nativeScanMedia",
  isMedia: isNativeScanMedia,
  idOf: ({ mediaId }) => mediaId,
  read: readNativeScanMedia,
  prepare: prepareScanRecord,
  remove: removeNativeScanMedia,
  list: ({ imageDataUrls = [], recipeCloseUpImageDataUrls = [] }) => [
    ...imageDataUrls.map((dataUrl) => ({ dataUrl })),
    ...recipeCloseUpImageDataUrls.map((dataUrl) => ({ dataUrl, isCloseUp: true as const })),
  ],
  save: (id, pictures) =>
    saveNativeScanMedia(id, {
      imageDataUrls: toDataUrls(pictures.filter(({ isCloseUp }) => !isCloseUp)),
      recipeCloseUpImageDataUrls: toDataUrls(pictures.filter(({ isCloseUp }) => isCloseUp)),
      updatedAt: new Date().toISOString(),
    }),
};

const toDataUrls = (pictures: readonly TravellingPicture[]) => pictures.map(({ dataUrl }) => dataUrl);

/** Backups, the household's exchange and the clean-ups know the kinds from here. */
export const PHOTO_SETS = {
  "recipe-source-media": sources,
  "recipe-display-media": displays,
  "native-scan-media": scans,
  // Each is checked against its own media above; whoever walks them all knows none.
} as unknown as Readonly<Record<PhotoKind, PhotoSets<unknown>>>;
