import { mapChanged } from "../../base/reuse";
import { isStorablePicture } from "../../storage/media/vault/vaultObject";
import type { SavedRecipe } from "../recipeRecords";
import { changeRecipeVault, readRecipeVault } from "../vault/vaultStore";
import { isEmbeddedImageUrl } from "./displayImage";
import {
  filePagePhoto,
  hasOriginalRecipePhotos,
  RECIPE_DISPLAY_MEDIA_OPERATIONS,
  RECIPE_SOURCE_MEDIA_OPERATIONS,
  withNewMedia,
} from "./recipeMedia";

export interface EmbeddedImageMigrationResult {
  /** How many recipes changed. */
  readonly migrated: number;
  readonly recipes: readonly SavedRecipe[];
}

/** Moves the pictures that older versions kept inside the recipes into records of their own. */
export async function migrateEmbeddedRecipeDisplayImages(
  display = RECIPE_DISPLAY_MEDIA_OPERATIONS,
  source = RECIPE_SOURCE_MEDIA_OPERATIONS,
): Promise<EmbeddedImageMigrationResult> {
  const { value } = readRecipeVault();
  // What can't be filed stays where it is, and holds up no other picture.
  const candidates = value.filter((recipe) => hasEmbeddedPicture(recipe) && isStorablePicture(recipe.thumbnailUrl));
  if (candidates.length === 0) return { migrated: 0, recipes: value };
  return withNewMedia(async (file, store) => {
    const filed = new Map<string, Filed>();
    for (const recipe of candidates) {
      const displayImageMediaId = await file("recipe-display", display, recipe.thumbnailUrl);
      filed.set(recipe.id, { recipe, displayImageMediaId, pagePhotoId: await filePagePhoto(recipe, source, file) });
    }
    return store(() =>
      changeRecipeVault((stored) => {
        const recipes = mapChanged(stored, (recipe) => pointToPictures(recipe, filed.get(recipe.id)));
        return { recipes, migrated: recipes.filter((recipe, at) => recipe !== stored[at]).length };
      }),
    );
  });
}

interface Filed {
  readonly recipe: SavedRecipe;
  readonly displayImageMediaId: string;
  readonly pagePhotoId: string | undefined;
}

function hasEmbeddedPicture({ thumbnailUrl, importDebug }: SavedRecipe): boolean {
  return isEmbeddedImageUrl(thumbnailUrl) && !importDebug.recipeDisplayImageCleared;
}

/** The recipe with its picture as filed, unless its picture has changed meanwhile. */
function pointToPictures(recipe: SavedRecipe, filed: Filed | undefined): SavedRecipe {
  const isUnchanged =
    filed !== undefined &&
    hasEmbeddedPicture(recipe) &&
    (["createdAt", "thumbnailUrl", "displayImageMediaId"] as const).every(
      (name) => recipe[name] === filed.recipe[name],
    );
  if (!isUnchanged) return recipe;
  const originalRecipeMediaId = hasOriginalRecipePhotos(recipe) ? recipe.originalRecipeMediaId : filed.pagePhotoId;
  return { ...recipe, thumbnailUrl: "", displayImageMediaId: filed.displayImageMediaId, originalRecipeMediaId };
}
