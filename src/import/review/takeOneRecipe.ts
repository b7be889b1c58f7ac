import type { SavedRecipe } from "../../recipes/recipeRecords";
import { cleanCopiedText } from "../answers/answerWrapper";
import { makeRecipeImportDraft } from "../drafts/buildDraft";
import { takeRecipe } from "../text/severalRecipes";
import { normalizeImportDraftForReview } from "./reviewedRecipe";

/** Whether an import came as a text that its user has chosen or copied. A page says itself which recipe is its own. */
export function isWritten({ sourceType }: SavedRecipe): boolean {
  return sourceType === "document" || sourceType === "pasted-text";
}

export const readWrittenText = ({ originalImportedText }: SavedRecipe) => cleanCopiedText(originalImportedText);

/** The import with one of the recipes in its text. The whole text stays with it. */
export function takeOneRecipe(whole: SavedRecipe, title: string): SavedRecipe {
  const text = takeRecipe(readWrittenText(whole), title);
  const draft = makeRecipeImportDraft({ sourceType: "document", recipeText: text }, { text, title, sourceUrl: "" });
  const read = normalizeImportDraftForReview(draft);
  const { ingredients, instructions, instructionGroups, servings, yieldNote, timing, notes } = read;
  const lists = { ingredients, instructions, instructionGroups, servings, yieldNote, timing, notes };
  return { ...whole, ...lists, title, recipeText: text };
}
