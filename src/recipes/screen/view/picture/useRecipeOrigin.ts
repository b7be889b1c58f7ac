import { useEffect, useMemo, useState } from "react";
import { readRecipeSourceMedia } from "../../../../storage/media/records/sourceMedia";
import { readBookPhotoOriginalImageUrls } from "../../../pictures/displayImage";
import type { SavedRecipe } from "../../../recipeRecords";
import { getOriginalRecipeSourceLink } from "../../../recipeSource";
import { buildRecipeVideoEmbedUrl } from "../../../videoEmbed";

export type RecipeOrigin = ReturnType<typeof useRecipeOrigin>;

/** Where a recipe came from: its link, its video, the photos of its page. */
export function useRecipeOrigin(recipe: SavedRecipe) {
  const link = useMemo(() => getOriginalRecipeSourceLink(recipe), [recipe]);
  const embedUrl = link?.label === "Original video" ? buildRecipeVideoEmbedUrl(link.url) : "";
  const ownPhotos = useMemo(() => readBookPhotoOriginalImageUrls(recipe), [recipe]);
  const storedPhotos = useStoredPhotos(recipe.originalRecipeMediaId);
  return { link, embedUrl, photos: ownPhotos.length > 0 ? ownPhotos : storedPhotos };
}

function useStoredPhotos(mediaId = ""): readonly string[] {
  const [stored, setStored] = useState<{ readonly mediaId: string; readonly urls: readonly string[] }>(NONE);
  useEffect(() => {
    if (!mediaId) return;
    let isWanted = true;
    // Photos that can't be read are simply not offered.
    readRecipeSourceMedia(mediaId).then(
      (media) => isWanted && setStored({ mediaId, urls: media?.imageDataUrls ?? [] }),
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [mediaId]);
  return stored.mediaId === mediaId ? stored.urls : NONE.urls;
}

const NONE = { mediaId: "", urls: [] };

/** What the heading of the method leads to, and how that is called. */
export function chooseMethodSource({ title, sourceType }: SavedRecipe, { link, embedUrl, photos }: RecipeOrigin) {
  if (embedUrl) return { opens: "video", label: `Open original video for ${title}` } as const;
  const hasPhotos = photos.length > 0;
  if (hasPhotos && (sourceType === "book-photo" || !link)) {
    return { opens: "photos", label: `Open original scanned recipe photo for ${title}` } as const;
  }
  return link && ({ opens: "link", label: link.title, url: link.url } as const);
}
