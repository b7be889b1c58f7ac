import { isFilledText, isListOf, isOptional, isRecord, isText } from "../../../base/guards";
import {
  isMediaVaultObject,
  isMediaVaultObjectList,
  type MediaVaultObject,
  measureDataUrl,
  type Picture,
} from "../vault/vaultObject";

// What the media database holds, and what callers give and get instead: pictures as data URLs. A record that fails the
// guard of its kind reads as absent and is left as it is.

export interface ProductScanMedia {
  readonly profileId: string;
  readonly frontImageDataUrl?: string;
  readonly labelImageDataUrl?: string;
  readonly updatedAt: string;
}

export interface PendingRecipePhoto {
  readonly picture: Blob;
  readonly source: "camera" | "upload";
  readonly capturedAt: string;
  /** What a product's photo shows. */
  readonly role?: string;
}

export interface PendingRecipePhotoSet {
  readonly pages: readonly PendingRecipePhoto[];
  /** What else is known of the scan, as plain data. */
  readonly about?: unknown;
  readonly updatedAt: string;
}

/** What is being scanned. Each has its own unfinished photos. */
export type PendingScan = "recipe" | "product" | "receipt";

/** The original photographs of a recipe, under the id that the recipe keeps as `originalRecipeMediaId`. */
export interface RecipeSourceMedia {
  readonly recipeId: string;
  readonly imageDataUrls: readonly string[];
  readonly updatedAt: string;
}

/** The picture of a recipe or a package, under the id that this keeps as `displayImageMediaId`. */
export interface RecipeDisplayMedia {
  readonly mediaId: string;
  readonly imageDataUrl: string;
  readonly updatedAt: string;
}

export interface RecipeMediaThumbnail {
  readonly mediaId: string;
  readonly thumbnailDataUrl: string;
  readonly updatedAt: string;
}

/** A photo set that travels with a household record: main photos and close-ups of a recipe. */
export interface NativeScanMedia {
  readonly mediaId: string;
  readonly imageDataUrls?: readonly string[];
  readonly recipeCloseUpImageDataUrls?: readonly string[];
  readonly updatedAt: string;
}

export interface ProductScanRecord extends ProductScanMedia {
  readonly id: string;
  readonly kind: "product-scan-media";
}

interface PendingRecipePhotoRecord {
  readonly id: string;
  readonly kind: "pending-recipe-photo-media";
  readonly pages: readonly PendingPage[];
  readonly about?: unknown;
  readonly updatedAt: string;
}

/** Its picture has a record of its own. Earlier releases kept it in the page. */
type PendingPage = Omit<PendingRecipePhoto, "picture"> &
  ({ readonly pictureId: string } | { readonly dataUrl: string });

export interface RecipeSourceRecord {
  readonly id: string;
  readonly kind: "recipe-source-media";
  readonly recipeId: string;
  readonly imageDataUrls?: readonly string[];
  readonly mediaObjects?: readonly MediaVaultObject[];
  readonly updatedAt: string;
}

export interface RecipeDisplayRecord {
  readonly id: string;
  readonly kind: "recipe-display-media";
  readonly mediaId: string;
  readonly imageDataUrl?: string;
  readonly thumbnailImageDataUrl?: string;
  readonly mediaObject?: MediaVaultObject;
  readonly thumbnailMediaObject?: MediaVaultObject;
  readonly updatedAt: string;
  /** When a backup brought it back: the recipe that shows it may follow a little later. */
  readonly restoredAt?: string;
}

export interface NativeScanRecord {
  readonly id: string;
  readonly kind: "native-scan-media";
  readonly mediaId: string;
  readonly imageDataUrls?: readonly string[];
  readonly imageMediaObjects?: readonly MediaVaultObject[];
  readonly recipeCloseUpImageDataUrls?: readonly string[];
  readonly recipeCloseUpMediaObjects?: readonly MediaVaultObject[];
  readonly updatedAt: string;
}

/** The kinds whose pictures lie in the vault wherever there is one. */
export type VaultRecord = RecipeSourceRecord | RecipeDisplayRecord | NativeScanRecord;

export const PRODUCT_PREFIX = "product-scan:";
export const SOURCE_PREFIX = "recipe-source:";
export const DISPLAY_PREFIX = "recipe-display:";
export const SCAN_PREFIX = "native-scan:";
export const PENDING_PREFIXES: Readonly<Record<PendingScan, string>> = {
  recipe: "pending-recipe-photo:",
  product: "pending-product-photo:",
  receipt: "pending-receipt-photo:",
};

export const MOST_SOURCE_IMAGES = 12;
export const MOST_SCAN_IMAGES = 12;
export const MOST_SCAN_CLOSE_UPS = 10;
const LONGEST_SOURCE_IMAGE = 2_200_000;
export const LONGEST_IMAGE = 4_000_000;

export function isImageDataUrl(value: unknown, longest = Number.POSITIVE_INFINITY): value is string {
  return isText(value) && value.startsWith("data:image/") && value.length <= longest;
}

export function isProductScanMedia(value: unknown): value is ProductScanMedia {
  return (
    isRecord(value) &&
    isFilledText(value.profileId) &&
    isFilledText(value.updatedAt) &&
    isOptional(value.frontImageDataUrl, isText) &&
    isOptional(value.labelImageDataUrl, isText)
  );
}

export function isProductScanRecord(value: unknown): value is ProductScanRecord {
  return isProductScanMedia(value) && isStoredAs(value, "product-scan-media", PRODUCT_PREFIX + value.profileId);
}

export function isPendingRecipePhotoRecord(value: unknown): value is PendingRecipePhotoRecord {
  return (
    isRecord(value) &&
    value.kind === "pending-recipe-photo-media" &&
    isFilledText(value.updatedAt) &&
    isListOf(value.pages, isPendingPage) &&
    value.pages.length > 0 &&
    value.pages.length <= MOST_SOURCE_IMAGES
  );
}

function isPendingPage(value: unknown): value is PendingPage {
  return (
    isRecord(value) &&
    (isFilledText(value.pictureId) || isImageDataUrl(value.dataUrl)) &&
    (value.source === "camera" || value.source === "upload") &&
    isFilledText(value.capturedAt) &&
    isOptional(value.role, isText)
  );
}

/** Whether these can be the original photographs of a recipe. */
export function areSourcePictures(pictures: readonly Picture[]): boolean {
  const isFitting = (picture: Picture) =>
    (typeof picture === "string" ? isImageDataUrl(picture) : picture.type.startsWith("image/")) &&
    measureDataUrl(picture) <= LONGEST_SOURCE_IMAGE;
  return pictures.length > 0 && pictures.length <= MOST_SOURCE_IMAGES && pictures.every(isFitting);
}

export function isRecipeSourceMedia(value: unknown): value is RecipeSourceMedia {
  return (
    isRecord(value) &&
    isFilledText(value.recipeId) &&
    isFilledText(value.updatedAt) &&
    isImageList(value.imageDataUrls, MOST_SOURCE_IMAGES, LONGEST_SOURCE_IMAGE) &&
    value.imageDataUrls.length > 0
  );
}

export function isRecipeSourceRecord(value: unknown): value is RecipeSourceRecord {
  return (
    isRecord(value) &&
    isFilledText(value.recipeId) &&
    isStoredAs(value, "recipe-source-media", SOURCE_PREFIX + value.recipeId) &&
    isFilledText(value.updatedAt) &&
    (isRecipeSourceMedia(value) || isMediaVaultObjectList(value.mediaObjects, MOST_SOURCE_IMAGES))
  );
}

export function isRecipeDisplayMedia(value: unknown): value is RecipeDisplayMedia {
  return (
    isRecord(value) &&
    isFilledText(value.mediaId) &&
    isFilledText(value.updatedAt) &&
    isImageDataUrl(value.imageDataUrl, LONGEST_IMAGE)
  );
}

export function isRecipeDisplayRecord(value: unknown): value is RecipeDisplayRecord {
  return (
    isRecord(value) &&
    isFilledText(value.mediaId) &&
    isStoredAs(value, "recipe-display-media", DISPLAY_PREFIX + value.mediaId) &&
    isFilledText(value.updatedAt) &&
    (value.thumbnailImageDataUrl === undefined || isImageDataUrl(value.thumbnailImageDataUrl)) &&
    isOptional(value.thumbnailMediaObject, isMediaVaultObject) &&
    (isRecipeDisplayMedia(value) || isMediaVaultObject(value.mediaObject))
  );
}

export function isNativeScanMedia(value: unknown): value is NativeScanMedia {
  if (!isRecord(value) || !isFilledText(value.mediaId) || !isFilledText(value.updatedAt)) return false;
  const { imageDataUrls = [], recipeCloseUpImageDataUrls = [] } = value;
  return (
    isImageList(imageDataUrls, MOST_SCAN_IMAGES, LONGEST_IMAGE) &&
    isImageList(recipeCloseUpImageDataUrls, MOST_SCAN_CLOSE_UPS, LONGEST_IMAGE) &&
    imageDataUrls.length + recipeCloseUpImageDataUrls.length > 0
  );
}

export function isNativeScanRecord(value: unknown): value is NativeScanRecord {
  if (!isRecord(value) || !isText(value.mediaId) || !isText(value.updatedAt)) return false;
  const main = countScanPictures(value.imageDataUrls, value.imageMediaObjects, MOST_SCAN_IMAGES);
  const closeUps = countScanPictures(
    value.recipeCloseUpImageDataUrls,
    value.recipeCloseUpMediaObjects,
    MOST_SCAN_CLOSE_UPS,
  );
  return isStoredAs(value, "native-scan-media", SCAN_PREFIX + value.mediaId) && main + closeUps > 0;
}

export function isVaultRecord(value: unknown): value is VaultRecord {
  return isRecipeSourceRecord(value) || isRecipeDisplayRecord(value) || isNativeScanRecord(value);
}

/** NaN when neither list is sound, so that the record as a whole counts nothing. */
function countScanPictures(dataUrls: unknown, objects: unknown, most: number): number {
  if (dataUrls === undefined && objects === undefined) return 0;
  if (isMediaVaultObjectList(objects, most)) return objects.length;
  return isImageList(dataUrls, most, LONGEST_IMAGE) ? dataUrls.length : Number.NaN;
}

function isStoredAs(value: unknown, kind: string, id: string): boolean {
  return isRecord(value) && value.kind === kind && value.id === id;
}

function isImageList(value: unknown, most: number, longest: number): value is string[] {
  return Array.isArray(value) && value.length <= most && value.every((image) => isImageDataUrl(image, longest));
}
