import { completeSavedRecipe } from "./recipeGuards";
import type { RecipeIngredient, SavedRecipe } from "./recipeRecords";

/** A recipe for tests, typed in by hand and empty where they don't say otherwise. */
export function savedRecipe(fields: Partial<SavedRecipe> = {}): SavedRecipe {
  const pancakes: Partial<SavedRecipe> = {
    id: "recipe-1",
    title: "Pancakes",
    sourceType: "manual",
    importMode: "manual",
    servings: 4,
    createdAt: "2027-01-01T08:00:00.000Z",
    updatedAt: "2027-01-01T08:00:00.000Z",
  };
  return { ...completeSavedRecipe(pancakes as SavedRecipe), ...fields };
}

export function recipeIngredient(fields: Partial<RecipeIngredient> = {}): RecipeIngredient {
  return { name: "Flour", quantity: "", unit: "", optional: false, notes: "", ...fields };
}
