import { expect, test } from "vitest";
import { formatRecipeIngredientRows } from "../../recipes/ingredients/ingredientLines";
import { recipeIngredient, savedRecipe } from "../../recipes/testing";
import { listCookSteps } from "../steps/cookSteps";
import { answerRecipeCommand, confirmTimerCommand } from "./readings";
import type { RecognizedVoiceCommand } from "./voiceCommands";

const recipe = savedRecipe({
  title: "Trifle",
  ingredients: [
    recipeIngredient({ name: "cream", quantity: 200, unit: "ml", component: "Sauce" }),
    recipeIngredient({ name: "cake", quantity: 1 }),
  ],
  instructions: ["Cut the cake.", "3) Fold in the cream"],
  instructionGroups: [{ name: "Sauce", startIndex: 1 }],
});
const lines = formatRecipeIngredientRows(recipe.ingredients, "metric");

test.each<[RecognizedVoiceCommand, number, string[], number?]>([
  [{ type: "next-step" }, 0, ["Sauce.", "Step 3. Fold in the cream"], 1],
  [{ type: "next-step" }, 1, ["This is the last step."]],
  [{ type: "previous-step" }, 0, ["This is the first step."]],
  [{ type: "go-to-step", stepNumber: 1 }, 1, ["Step 1. Cut the cake."], 0],
  [{ type: "go-to-step", stepNumber: 9 }, 0, ["This recipe has 2 steps."]],
  [{ type: "read-ingredients" }, 0, ["Ingredients for this step. 1 cake"]],
  [{ type: "read-all-ingredients" }, 0, ["All ingredients for Trifle.", "Sauce.", "200 ml cream", "1 cake"]],
])("%j at step %i", (command, stepIndex, texts, shown) => {
  const view = { recipe, steps: listCookSteps(recipe), stepIndex, lines };
  expect(answerRecipeCommand(command, view)).toEqual({ texts, ...(shown !== undefined && { stepIndex: shown }) });
});

test.each([
  [300, "Timer started for 5 minutes."],
  [3690, "Timer started for 1 hour 1 minute 30 seconds."],
])("a timer of %i seconds is confirmed as people say it", (durationSeconds, answer) => {
  expect(confirmTimerCommand({ type: "timer-start", durationSeconds })).toBe(answer);
});
