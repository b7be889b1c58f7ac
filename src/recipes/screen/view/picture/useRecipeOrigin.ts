/*
 * Works out where a recipe came from and which of those sources its method heading opens. The link
 * and the recipe's own photos are read from the record at once, while stored photos arrive later
 * and cause another render.
 */
import { useEffect, useMemo, useState } from "react";
import { readRecipeSourcePhotos } from "../../../../storage/media/records/sourceMedia";
import type { Picture } from "../../../../storage/media/vault/vaultObject";
import { readBookPhotoOriginalImageUrls } from "../../../pictures/displayImage";
import type { SavedRecipe } from "../../../recipeRecords";
import { getOriginalRecipeSourceLink } from "../../../recipeSource";
import { buildRecipeVideoEmbedUrl } from "../../../videoEmbed";

export type RecipeOrigin = ReturnType<typeof useRecipeOrigin>;

/** Where a recipe came from: its link, its video, the photos of its page. */
export function useRecipeOrigin(recipe: SavedRecipe) {
  const link = useMemo(() => getOriginalRecipeSourceLink(recipe), [recipe]);
  // Empty unless the link is an original video; an empty address makes the source action a plain
  // link.
  const embedUrl = link?.label === "Original video" ? buildRecipeVideoEmbedUrl(link.url) : "";
  const ownPhotos = useMemo(() => readBookPhotoOriginalImageUrls(recipe), [recipe]);
  const storedPhotos = useStoredPhotos(recipe.originalRecipeMediaId);
  // Photos in the recipe itself win; stored ones are still loaded but serve only when it has none.
  return { link, embedUrl, photos: ownPhotos.length > 0 ? ownPhotos : storedPhotos };
}

function useStoredPhotos(mediaId = ""): readonly Picture[] {
  // The id is kept with its photos: after a switch from A to B, A's photos no longer match and
  // none are shown until B's arrive.
  const [stored, setStored] = useState<{ readonly mediaId: string; readonly photos: readonly Picture[] }>(NONE);
  useEffect(() => {
    if (!mediaId) return;
    let isWanted = true;
    // Photos that can't be read are simply not offered.
    readRecipeSourcePhotos(mediaId).then(
      (photos) => isWanted && setStored({ mediaId, photos }),
      () => {},
    );
    return () => {
      // An answer for an earlier id that comes late is ignored.
      isWanted = false;
    };
  }, [mediaId]);
  return stored.mediaId === mediaId ? stored.photos : NONE.photos;
}

const NONE = { mediaId: "", photos: [] };

/** What the heading of the method leads to, and how that is called. */
export function chooseMethodSource({ title, sourceType }: SavedRecipe, { link, embedUrl, photos }: RecipeOrigin) {
  if (embedUrl) return { opens: "video", label: `Open original video for ${title}` } as const;
  const hasPhotos = photos.length > 0;
  // A book-photo recipe with a link and two photos opens the photos; another type with the same
  // sources opens the link.
  if (hasPhotos && (sourceType === "book-photo" || !link)) {
    return { opens: "photos", label: `Open original scanned recipe photo for ${title}` } as const;
  }
  return link && ({ opens: "link", label: link.title, url: link.url } as const);
}
