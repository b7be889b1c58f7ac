import { readRecipeVault } from "./recipeVault";
import { type RecipeSaveResult, type SavedRecipe, saveReviewedRecipeWithDisplayMediaToVault } from "./saveRecipe";

declare module "../shell/pagePart" {
  interface PageActions {
    /** Saves what the user wrote, and says so. Only `result` tells whether it is stored: with it, go on from there. */
    saveRecipe(recipe: SavedRecipe): Promise<EditedRecipeSave>;
  }
}

export interface EditedRecipeSave {
  readonly message: string;
  /** Absent when there was nothing to save yet. */
  readonly result?: RecipeSaveResult;
}

/** Saves a recipe from the editor. One that was typed in never melts into another one of the same link. */
export async function saveEditedRecipe(recipe: SavedRecipe): Promise<EditedRecipeSave> {
  const title = recipe.title.trim();
  if (title === "") return { message: "Enter a recipe name." };
  const isStored = readRecipeVault().value.some(({ id }) => id === recipe.id);
  const createOnly = recipe.importDebug.manualEntry === true && !isStored;
  const result = await saveReviewedRecipeWithDisplayMediaToVault({ ...recipe, title }, undefined, { createOnly });
  const isDuplicate = result.status === "duplicate";
  return { message: isDuplicate ? "A recipe with that name already exists." : "Recipe saved.", result };
}
