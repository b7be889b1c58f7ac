import { type RefObject, useEffect, useState } from "react";
import type { RecipeDisplayImage } from "../../recipes/displayImage";
import { readRecipeDisplayThumbnailMedia, readRecipeSourceThumbnailMedia } from "../../storage/media/mediaRecords";
import { createRecipeMediaThumbnailDataUrl } from "../../storage/media/thumbnails";

/** The address of a recipe's picture. A stored one is read when its card comes near the view; empty without any. */
export function useCardPicture(
  card: RefObject<HTMLElement | null>,
  { imageUrl, imageMediaId, imageFallbackUrl, imageFallbackMediaId }: RecipeDisplayImage,
): string {
  const [stored, setStored] = useState("");

  useEffect(() => {
    if (imageUrl || !card.current || !(imageMediaId || imageFallbackUrl || imageFallbackMediaId)) return;
    let isWanted = true;
    const observer = new IntersectionObserver(
      async ([entry]) => {
        if (!entry?.isIntersecting) return;
        observer.disconnect();
        // A picture that can't be read leaves the placeholder.
        const picture = await readThumbnail({ imageMediaId, imageFallbackUrl, imageFallbackMediaId }).catch(() => "");
        if (isWanted) setStored(picture);
      },
      { rootMargin: "240px" },
    );
    observer.observe(card.current);
    return () => {
      isWanted = false;
      observer.disconnect();
      setStored("");
    };
  }, [card, imageUrl, imageMediaId, imageFallbackUrl, imageFallbackMediaId]);

  return imageUrl || stored;
}

/** The recipe's own picture, else the first photo of its page. */
async function readThumbnail({
  imageMediaId,
  imageFallbackUrl,
  imageFallbackMediaId,
}: Omit<RecipeDisplayImage, "imageUrl">): Promise<string> {
  const own = imageMediaId && (await readRecipeDisplayThumbnailMedia(imageMediaId));
  if (own) return own.thumbnailDataUrl;
  if (imageFallbackUrl) return createRecipeMediaThumbnailDataUrl(imageFallbackUrl);
  const photo = imageFallbackMediaId && (await readRecipeSourceThumbnailMedia(imageFallbackMediaId));
  return photo ? photo.thumbnailDataUrl : "";
}
