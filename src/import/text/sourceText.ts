import type { SavedRecipe } from "../../recipes/recipeRecords";
import { cleanRecipeOcrText } from "./cleanText";

/** The text that a recipe was imported from, unless the user has edited what was made of it. */
export function chooseSourceText({
  originalImportedText,
  recipeText,
}: Pick<SavedRecipe, "originalImportedText" | "recipeText">): string {
  const isEdited = cleanRecipeOcrText(originalImportedText) !== recipeText;
  return (isEdited ? recipeText : originalImportedText).trim();
}
