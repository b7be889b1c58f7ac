import { uniqueTrimmedStrings } from "../../base/guards";
import type { SavedRecipe } from "../recipeRecords";

/** What shows a recipe, in the order to try: its own picture, then the photo of the page that it was read from. */
export interface RecipeDisplayImage {
  readonly imageUrl: string;
  readonly imageMediaId: string | undefined;
  readonly imageFallbackUrl: string;
  readonly imageFallbackMediaId: string;
}

export function resolveRecipeDisplayImage(recipe: SavedRecipe): RecipeDisplayImage {
  const fallback = resolveBookPhotoDisplayFallback(recipe);
  return {
    imageUrl: recipe.thumbnailUrl,
    imageMediaId: recipe.displayImageMediaId,
    imageFallbackUrl: fallback.imageUrl,
    imageFallbackMediaId: fallback.imageMediaId,
  };
}

/** The page photo that stands in for a picture, unless the user has taken the picture away. */
function resolveBookPhotoDisplayFallback(recipe: SavedRecipe): { imageUrl: string; imageMediaId: string } {
  if (recipe.sourceType !== "book-photo" || recipe.importDebug.recipeDisplayImageCleared) {
    return { imageUrl: "", imageMediaId: "" };
  }
  const photo = readBookPhotoPrimaryImageUrl(recipe);
  return { imageUrl: isEmbeddedImageUrl(photo) ? photo : "", imageMediaId: recipe.originalRecipeMediaId ?? "" };
}

function readBookPhotoPrimaryImageUrl(recipe: SavedRecipe | null | undefined): string {
  return readBookPhotoOriginalImageUrls(recipe)[0] ?? "";
}

/** The photos of the cookbook pages that lie within the recipe. */
export function readBookPhotoOriginalImageUrls(recipe: SavedRecipe | null | undefined): readonly string[] {
  if (recipe?.sourceType !== "book-photo") return [];
  const { originalRecipeImageUrls = [], originalRecipeImageUrl, originalRecipeMediaId, thumbnailUrl } = recipe;
  const urls = uniqueTrimmedStrings([...originalRecipeImageUrls, originalRecipeImageUrl]);
  return urls.length > 0 || originalRecipeMediaId ? urls : uniqueTrimmedStrings([thumbnailUrl]);
}

/** Takes the picture away. Nothing stands in for it until another one is set. */
export function clearRecipeDisplayImage(recipe: SavedRecipe): SavedRecipe {
  return withPicture(recipe, "", true);
}

export function setRecipeDisplayImage(recipe: SavedRecipe, url: string): SavedRecipe {
  if (!isEmbeddedImageUrl(url))
    throw new Error("The saved original photo could not be loaded. Close this menu and try again.");
  return withPicture(recipe, url, false);
}

/** Whether a picture address holds the picture itself. */
export function isEmbeddedImageUrl(url: string): boolean {
  return url.startsWith("data:image/");
}

function withPicture(recipe: SavedRecipe, thumbnailUrl: string, recipeDisplayImageCleared: boolean): SavedRecipe {
  const { displayImageMediaId: _, ...rest } = recipe;
  return { ...rest, thumbnailUrl, importDebug: { ...recipe.importDebug, recipeDisplayImageCleared } };
}
