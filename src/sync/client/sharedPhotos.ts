import { isFilledText, isRecord } from "../../base/guards";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { STORAGE_KEYS } from "../../storage/keys";
import { detachMedia } from "../../storage/media/detachedMedia";
import { readRecipeDisplayMedia, saveRecipeDisplayMedia } from "../../storage/media/records/displayMedia";
import { readRecipeSourceMedia, saveRecipeSourceMedia } from "../../storage/media/records/sourceMedia";
import { listNamedPhotos, PHOTO_FAMILIES, PHOTO_MEMBERS, type PhotoFamily } from "../service/photoNames";
import { findSharedStore } from "../service/sharedStores";
import { readSharedValue } from "./sharedValues";

/** Photos that a record shows and keeps elsewhere. They never change: another picture has another id. */
export interface SharedPhotos {
  /** The name under which all devices know them. */
  readonly name: string;
  readonly family: PhotoFamily;
  readonly mediaId: string;
  /** What people call the record that shows them. */
  readonly title: string;
}

interface PhotoStore {
  /** Null where there are none; fails where they can't be read. */
  readonly read: (mediaId: string) => Promise<readonly string[] | null>;
  readonly save: (mediaId: string, dataUrls: readonly string[]) => Promise<unknown>;
}

export const PHOTO_STORES: Readonly<Record<PhotoFamily, PhotoStore>> = {
  "recipe-display": {
    read: async (mediaId) => {
      const media = await readRecipeDisplayMedia(mediaId);
      return media && [media.imageDataUrl];
    },
    save: (mediaId, [picture]) => saveRecipeDisplayMedia(mediaId, picture!),
  },
  "recipe-source": {
    read: async (mediaId) => (await readRecipeSourceMedia(mediaId))?.imageDataUrls ?? null,
    save: saveRecipeSourceMedia,
  },
};

/** All photos that the kitchen's records show now. */
export function listSharedPhotos(): SharedPhotos[] {
  const recipes = readSharedValue(findSharedStore(STORAGE_KEYS.recipes)!);
  return (Array.isArray(recipes) ? recipes : []).flatMap((recipe: SavedRecipe) =>
    listNamedPhotos(recipe).map((photos) => ({ ...photos, title: recipe.title })),
  );
}

/** What each new picture has taken the place of. Until it is here, the one before stands in for it. */
const replaced = new Map<string, string>();
const detached: { family: PhotoFamily; mediaId: string }[] = [];

/** Called with the recipes before and after the household's versions came. */
export function notePhotoChanges(before: unknown, after: unknown): void {
  if (!Array.isArray(before) || !Array.isArray(after) || before === after) return;
  const now = new Map(after.map((recipe: SavedRecipe) => [recipe.id, recipe]));
  for (const recipe of before as SavedRecipe[]) {
    const next = now.get(recipe.id);
    if (next === recipe || !isRecord(recipe)) continue;
    for (const family of PHOTO_FAMILIES) {
      const member = PHOTO_MEMBERS[family];
      const [from, to] = [recipe[member], next?.[member]];
      if (!isFilledText(from) || from === to) continue;
      if (isFilledText(to)) replaced.set(`${family}:${to}`, from);
      detached.push({ family, mediaId: from });
    }
  }
}

export function findReplacedPhoto(name: string): string | undefined {
  return replaced.get(name);
}

/** The photos of before have nothing to stand in for any more. */
export function releaseReplacedPhotos(): void {
  replaced.clear();
  if (detached.length > 0) detachMedia(detached.splice(0));
}
