import { isFilledText } from "../base/guards";
import { readRecipeDisplayMedia, readRecipeDisplayThumbnailMedia } from "../storage/media/records/displayMedia";
import { readProductScanMedia } from "../storage/media/records/productPhotos";
import type { ProductProfile } from "./productRecords";

/** Where the package names its picture, and what that is called in the photos that lie under the package's own id. */
const SIDES = {
  front: ["displayImageMediaId", "frontImageDataUrl"],
  label: ["labelImageMediaId", "labelImageDataUrl"],
} as const;

/** A picture of the package as a data URL, or undefined where it has none. */
export async function readPackagePicture(
  profile: Pick<ProductProfile, "id" | (typeof SIDES)[keyof typeof SIDES][0]>,
  side: keyof typeof SIDES = "front",
): Promise<string | undefined> {
  const [named, earlier] = SIDES[side];
  const mediaId = profile[named];
  if (isFilledText(mediaId)) return (await readRecipeDisplayMedia(mediaId))?.imageDataUrl;
  return (await readProductScanMedia(profile.id))?.[earlier];
}

/** A small one of its front, for lists. */
export async function readSmallPackagePicture(profile: ProductProfile): Promise<string | undefined> {
  const { displayImageMediaId: id } = profile;
  return id ? (await readRecipeDisplayThumbnailMedia(id))?.thumbnailDataUrl : readPackagePicture(profile);
}
