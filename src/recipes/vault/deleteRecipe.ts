import { readRecipeOccasions } from "../../plans/recipeOccasions";
import { readDataEpoch } from "../../storage/dataEpoch";
import { removeRecipeDisplayMedia } from "../../storage/media/records/displayMedia";
import { removeRecipeSourceMedia } from "../../storage/media/records/sourceMedia";
import { listUsedMedia, removeUnusedMedia } from "../pictures/recipeMedia";
import type { SavedRecipe } from "../recipeRecords";
import { getNextRecipeReference } from "./recipeReferences";
import { changeRecipeVault, readRecipeVault } from "./vaultStore";

export type RecipeDeleteResult =
  | { readonly status: "used-by-occasion"; readonly occasionNames: readonly string[] }
  | { readonly status: "missing" | "deleted" };

/** Deletes a recipe that no meal plan needs, with its pictures. Where the photos of its page can't go, it stays. */
export async function deleteSavedRecipe(
  recipeId: string,
  removeSourceMedia: (id: string) => Promise<unknown> = removeRecipeSourceMedia,
  removeDisplayMedia: (id: string) => Promise<unknown> = removeRecipeDisplayMedia,
): Promise<RecipeDeleteResult> {
  const occasions = readRecipeOccasions().filter(({ items }) => items.some((item) => item.recipeId === recipeId));
  if (occasions.length > 0) return { status: "used-by-occasion", occasionNames: occasions.map(({ name }) => name) };
  const before = readRecipeVault().value;
  const index = before.findIndex(({ id }) => id === recipeId);
  const recipe = before[index];
  if (!recipe) return { status: "missing" };
  const epoch = readDataEpoch();
  const { recipes } = changeRecipeVault((stored) => ({ recipes: stored.filter(({ id }) => id !== recipeId) }));
  const photosId = recipe.originalRecipeMediaId;
  if (photosId && !listUsedMedia(recipes).has(photosId)) {
    try {
      await removeSourceMedia(photosId);
    } catch (error) {
      if (readDataEpoch() === epoch) putBack(recipe, index);
      throw error;
    }
  }
  await removeUnusedMedia(recipe.displayImageMediaId, removeDisplayMedia);
  return { status: "deleted" };
}

/** Puts one recipe back into the list as it is by now. Its number may have been given away meanwhile. */
function putBack(recipe: SavedRecipe, index: number): void {
  changeRecipeVault((stored) => {
    if (stored.some(({ id }) => id === recipe.id)) return { recipes: stored };
    const isNumberFree = stored.every(({ recipeRef }) => recipeRef !== recipe.recipeRef);
    const returned = isNumberFree ? recipe : { ...recipe, recipeRef: getNextRecipeReference(stored) };
    return { recipes: stored.toSpliced(index, 0, returned) };
  });
}
