import { createRecipeMediaThumbnailDataUrl } from "../images/thumbnails";
import type { RecipeMediaThumbnail } from "./mediaForms";
import { readPictures } from "./recordStore";
import { readSourceRecord } from "./sourceMedia";

/** A small picture of the first photograph, for recipes without a picture of their own. */
export async function readRecipeSourceThumbnailMedia(recipeId: string): Promise<RecipeMediaThumbnail | null> {
  const record = await readSourceRecord(recipeId);
  if (!record) return null;
  const { mediaObjects, imageDataUrls = [], updatedAt } = record;
  const first = { mediaObjects: mediaObjects?.slice(0, 1), imageDataUrls: imageDataUrls.slice(0, 1) };
  const read = async () => {
    const [picture = ""] = await readPictures(first.mediaObjects, first.imageDataUrls);
    return { mediaId: recipeId, thumbnailDataUrl: await createRecipeMediaThumbnailDataUrl(picture), updatedAt };
  };
  const identity = mediaObjects?.[0]?.hash ?? imageDataUrls[0] ?? "";
  return identity.length > LONGEST_IDENTITY ? read() : remember(JSON.stringify([recipeId, updatedAt, identity]), read);
}

interface Remembered {
  readonly thumbnail: Promise<RecipeMediaThumbnail>;
  cost: number;
}

const LONGEST_IDENTITY = 32_768;
const LONGEST_THUMBNAIL = 256_000;
const MOST_THUMBNAILS = 32;
const MOST_CHARACTERS = 2_000_000;

/** The least recently used comes first. */
const remembered = new Map<string, Remembered>();

/** Cards that ask for the same picture share one reading. */
function remember(key: string, read: () => Promise<RecipeMediaThumbnail>): Promise<RecipeMediaThumbnail> {
  const known = remembered.get(key);
  remembered.delete(key);
  const entry = known ?? { thumbnail: read(), cost: key.length };
  remembered.set(key, entry);
  if (!known) {
    entry.thumbnail.then(
      ({ thumbnailDataUrl: { length } }) => {
        entry.cost += length;
        if (length > LONGEST_THUMBNAIL) forget(key, entry);
        else trim();
      },
      () => forget(key, entry),
    );
    trim();
  }
  return entry.thumbnail;
}

function forget(key: string, entry: Remembered): void {
  if (remembered.get(key) === entry) remembered.delete(key);
}

function trim(): void {
  let cost = 0;
  for (const entry of remembered.values()) cost += entry.cost;
  for (const [key, entry] of remembered) {
    if (remembered.size <= MOST_THUMBNAILS && cost <= MOST_CHARACTERS) return;
    remembered.delete(key);
    cost -= entry.cost;
  }
}
