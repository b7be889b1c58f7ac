import { useEffect, useState } from "react";
import { followPictures } from "../../storage/media/arrivals";
import { readRecipeDisplayMedia } from "../../storage/media/records/displayMedia";
import { readRecipeSourceMedia } from "../../storage/media/records/sourceMedia";
import { resolveRecipeDisplayImage } from "../pictures/displayImage";
import type { SavedRecipe } from "../recipeRecords";

/**
 * The address of a recipe's picture in full; empty without one, and while its first one is read. Until the next one is
 * read, the one before stands there.
 */
export function useRecipePicture(recipe: SavedRecipe): string {
  const { imageUrl, imageMediaId = "", imageFallbackUrl, imageFallbackMediaId } = resolveRecipeDisplayImage(recipe);
  const [stored, setStored] = useState({ recipeId: "", url: "" });
  const isStored = Boolean(imageMediaId || imageFallbackUrl || imageFallbackMediaId);

  useEffect(() => {
    if (imageUrl || !isStored) return;
    let isWanted = true;
    const show = (url = "") => isWanted && setStored({ recipeId: recipe.id, url });
    // A picture that can't be read leaves the placeholder.
    const read = () => readPicture(imageMediaId, imageFallbackUrl, imageFallbackMediaId).then(show, () => show());
    read();
    const unfollow = followPictures((id) => (id === imageMediaId || id === imageFallbackMediaId) && read());
    return () => {
      isWanted = false;
      unfollow();
    };
  }, [recipe.id, isStored, imageUrl, imageMediaId, imageFallbackUrl, imageFallbackMediaId]);

  return imageUrl || (isStored && stored.recipeId === recipe.id ? stored.url : "");
}

async function readPicture(mediaId: string, fallbackUrl: string, fallbackMediaId: string): Promise<string | undefined> {
  const own = mediaId ? await readRecipeDisplayMedia(mediaId) : null;
  if (own || fallbackUrl) return own?.imageDataUrl ?? fallbackUrl;
  const page = fallbackMediaId ? await readRecipeSourceMedia(fallbackMediaId) : null;
  return page?.imageDataUrls[0];
}
