import { findConnectedMilIngredientById } from "../identity/lookup";

// Pictures are never looked for: whoever shows one tries these addresses in turn until one loads.

export const FULL_PICTURES = "/ingredient-images-mobile/";
export const THUMBNAILS = "/ingredient-thumbnails-small/";

/** Stored items may name a picture that the app itself once shipped, in a folder or form that is gone. */
const BUILT_IN_PICTURE =
  /^\/(?:ingredient-images|ingredient-images-mobile|ingredient-thumbnails-small)\/([^/.]+)\.(?:png|jpe?g)$/i;

/** An ingredient as far as its pictures depend on it. */
export interface PicturedItem {
  readonly id: string;
  readonly name: string;
  readonly imageUrl?: string | undefined;
  readonly isCustomIngredient: boolean;
}

/** The pictures of an item for cards and lists. */
export function getIngredientImageUrls(item: PicturedItem, frontPhotoUrl?: string): string[] {
  const ingredient = findConnectedMilIngredientById(item.id);
  if (ingredient) return buildIngredientThumbnailCandidates(ingredient.ingredientName);
  if (item.isCustomIngredient) return mergeCustomIngredientImageUrls(frontPhotoUrl, item.imageUrl);
  return buildIngredientThumbnailCandidates(item.name, item.imageUrl);
}

/** Full pictures, each with its thumbnail as a stopgap, for where one ingredient is shown large. */
export function buildIngredientImageCandidates(name: string, imageUrl?: string): string[] {
  return buildCandidates([FULL_PICTURES, THUMBNAILS], name, imageUrl);
}

export function buildIngredientThumbnailCandidates(name: string, imageUrl?: string): string[] {
  return buildCandidates([THUMBNAILS], name, imageUrl);
}

function buildCandidates(folders: readonly string[], name: string, imageUrl = ""): string[] {
  const own = imageUrl !== "" && builtInIngredientImageSlug(imageUrl) === "" ? [imageUrl] : [];
  const slugs = new Set(ingredientImageSlugs(name, imageUrl));
  return [...own, ...[...slugs].flatMap((slug) => folders.map((folder) => `${folder}${slug}.jpg`))];
}

/** The pictures of a household's own ingredient: none of ours would be right for it. */
export function mergeCustomIngredientImageUrls(frontPhotoUrl = "", imageUrl = ""): string[] {
  return [...new Set([frontPhotoUrl.trim(), imageUrl.trim()])].filter((address) => address !== "");
}

/** The names under which a picture may be found: "Beef Tongue (Pickled)" may show a beef tongue, or else beef. */
function ingredientImageSlugs(name: string, imageUrl?: string): string[] {
  const shortName = name.split(/[([{,;/]/, 1)[0]?.trim() || name;
  const firstWord = shortName.split(/\s/, 1)[0] || shortName;
  return [builtInIngredientImageSlug(imageUrl), name, shortName, firstWord]
    .map(ingredientImageSlug)
    .filter((slug) => slug !== "");
}

/** The stem of a picture that ships with the app; empty for every other address. */
function builtInIngredientImageSlug(imageUrl = ""): string {
  return BUILT_IN_PICTURE.exec(imageUrl)?.[1] ?? "";
}

/** A name as the file name of its picture: "Crème Fraîche" is creme-fraiche. */
export function ingredientImageSlug(text: string): string {
  return text
    .normalize("NFD")
    .replace(/[\u0300-\u036f]/g, "")
    .toLowerCase()
    .replaceAll("&", "and")
    .replace(/[^a-z0-9]+/g, "-")
    .replace(/^-|-$/g, "");
}
