import { withoutLostPhotos } from "../pictures/lostPhotos";
import type { SavedRecipe } from "../recipeRecords";
import { saveReviewedRecipeWithDisplayMediaToVault } from "../saveRecipe";
import type { RecipeSaveResult } from "./vaultSaves";
import { readRecipeVault } from "./vaultStore";

/** Saves what the user wrote, or only what differs from the recipe that it was made from, and says so. */
type SaveEditedRecipe = (recipe: SavedRecipe, madeFrom?: SavedRecipe) => Promise<EditedRecipeSave>;

declare module "../../shell/pagePart" {
  interface PageActions {
    readonly saveRecipe: SaveEditedRecipe;
  }
}

/** Only `result` tells whether the recipe is stored: with it, go on from there. */
interface EditedRecipeSave {
  readonly message: string;
  /** Absent when there was nothing to save yet. */
  readonly result?: RecipeSaveResult;
}

/** One that was typed in never melts into another one of the same link. */
export const saveEditedRecipe: SaveEditedRecipe = async (recipe, madeFrom) => {
  const title = recipe.title.trim();
  if (title === "") return { message: "Enter a recipe name." };
  const isStored = readRecipeVault().value.some(({ id }) => id === recipe.id);
  const createOnly = recipe.importDebug.manualEntry === true && !isStored;
  const kept = madeFrom && !isStored ? await withoutLostPhotos(recipe) : recipe;
  const result = await saveReviewedRecipeWithDisplayMediaToVault({ ...kept, title }, undefined, {
    createOnly,
    madeFrom,
  });
  return { message: describeSave(result), result };
};

function describeSave(result: RecipeSaveResult): string {
  if (result.status !== "duplicate") return "Recipe saved.";
  const isNamesake = result.duplicateReason === "title";
  return isNamesake
    ? "A recipe with that name already exists."
    : `A recipe with that link already exists: ${result.recipe.title}.`;
}
