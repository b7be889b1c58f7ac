/*
 * Finds a small picture for a recipe as a data URL, trying its sources in a fixed order and giving
 * an empty text when none has one.
 */
import { createRecipeMediaThumbnailDataUrl } from "../../storage/media/images/thumbnails";
import { readRecipeDisplayThumbnailMedia } from "../../storage/media/records/displayMedia";
import { readRecipeSourceThumbnailMedia } from "../../storage/media/records/sourceThumbnails";
import type { RecipeDisplayImage } from "../pictures/displayImage";

/** The recipe's own picture, else the first photo of its page. */
export async function readThumbnail({
  imageMediaId,
  imageFallbackUrl,
  imageFallbackMediaId,
}: Omit<RecipeDisplayImage, "imageUrl">): Promise<string> {
  const own = imageMediaId && (await readRecipeDisplayThumbnailMedia(imageMediaId));
  // An id alone isn't enough: without a record the search goes on.
  if (own) return own.thumbnailDataUrl;
  // A fallback URL settles it: if this fails, the photo isn't tried.
  if (imageFallbackUrl) return createRecipeMediaThumbnailDataUrl(imageFallbackUrl);
  const photo = imageFallbackMediaId && (await readRecipeSourceThumbnailMedia(imageFallbackMediaId));
  return photo ? photo.thumbnailDataUrl : "";
}
