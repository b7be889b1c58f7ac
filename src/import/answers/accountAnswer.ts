import type { RecipeReadingAnswer } from "../../ai/reading/recipeAnswer";
import { LONGEST_RECIPE_TEXT, parseWholeRecipe } from "../../ai/reading/recipeReading";
import { isRecord, parseJson } from "../../base/guards";
import { stripAccountAnswerWrapper } from "./answerWrapper";
import { parseAccountRecipeText } from "./textAnswer";

const MOST_ROWS = 180;
const LONGEST_ROW = 2000;

/**
 * Reads the recipe that an AI account has returned, be it as plain text, Markdown or JSON. Throws what the user can do
 * about a text that isn't a whole recipe: nothing of it is left out or made up.
 */
export function parseAccountRecipeAnswer(returned: string): RecipeReadingAnswer {
  if (returned.length > LONGEST_RECIPE_TEXT) {
    throw new Error("The returned recipe is longer than 80,000 characters. No text was omitted.");
  }
  const { text, isJson } = stripAccountAnswerWrapper(returned);
  const answer = isJson ? parseAccountRecipeJson(text) : parseAccountRecipeText(text);
  assertWhole(answer);
  return answer;
}

function parseAccountRecipeJson(text: string): RecipeReadingAnswer {
  const recipe = parseJson(text);
  if (isRecord(recipe)) return parseWholeRecipe(recipe);
  throw new Error("The pasted JSON is incomplete or invalid. Paste the complete answer, or use ordinary recipe text.");
}

function assertWhole({ recipeName, yieldText, ingredients, instructions, notes }: RecipeReadingAnswer): void {
  if (ingredients.length + instructions.length + notes.length > MOST_ROWS) {
    throw new Error(
      "This returned recipe has more than 180 rows. Split it into separate recipes; no rows were omitted.",
    );
  }
  const rows = [...ingredients, ...instructions].flatMap((row) => Object.values(row));
  if ([recipeName ?? "", yieldText ?? "", ...notes, ...rows].some(({ length }) => length > LONGEST_ROW)) {
    throw new Error("A returned recipe row is too long. Add line breaks; no text was omitted.");
  }
  if (!recipeName || ingredients.length === 0 || instructions.length === 0) {
    throw new Error(
      "Include the recipe title, an Ingredients section and a Method or Instructions section in the returned text.",
    );
  }
}
