import { isFilledText, isRecord } from "../../base/guards";

/** The members of a recipe that name photos, by what kind these are. */
export const PHOTO_MEMBERS = {
  "recipe-display": "displayImageMediaId",
  "recipe-source": "originalRecipeMediaId",
} as const;

export type PhotoFamily = keyof typeof PHOTO_MEMBERS;

export const PHOTO_FAMILIES = Object.keys(PHOTO_MEMBERS) as PhotoFamily[];

interface NamedPhotos {
  /** The name under which the household and all its devices know them. */
  readonly name: string;
  readonly family: PhotoFamily;
  readonly mediaId: string;
}

/** The photos that a recipe shows and that are kept elsewhere. */
export function listNamedPhotos(recipe: unknown): NamedPhotos[] {
  if (!isRecord(recipe)) return [];
  return PHOTO_FAMILIES.flatMap((family) => {
    const mediaId = recipe[PHOTO_MEMBERS[family]];
    return isFilledText(mediaId) ? [{ name: `${family}:${mediaId}`, family, mediaId }] : [];
  });
}
