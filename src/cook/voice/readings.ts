import { groupBy } from "../../base/groups";
import { countOf } from "../../base/text";
import type { RecipeIngredientDisplayRow } from "../../recipes/ingredients/ingredientLines";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { CookStep } from "../steps/cookSteps";
import { findStepIngredients } from "../steps/stepIngredients";
import { describeDuration } from "./spokenNumbers";
import type { RecognizedVoiceCommand } from "./voiceCommands";

/** The recipe as it stands on the screen. */
export interface CookedView {
  readonly recipe: SavedRecipe;
  readonly steps: readonly CookStep[];
  readonly stepIndex: number;
  /** The ingredient lines for the servings chosen, in the recipe's order. */
  readonly lines: readonly RecipeIngredientDisplayRow[];
}

interface Answer {
  readonly texts: readonly string[];
  /** The step to turn to. */
  readonly stepIndex?: number;
}

/** What a command about the recipe has read aloud, one text after another. */
export function answerRecipeCommand({ type, stepNumber = 0 }: RecognizedVoiceCommand, view: CookedView): Answer {
  const { recipe, steps, stepIndex } = view;
  const turnTo = (index: number, otherwise: string): Answer =>
    steps[index] ? { texts: readStep(steps[index]), stepIndex: index } : { texts: [otherwise] };
  switch (type) {
    case "go-to-step":
      return turnTo(stepNumber - 1, `This recipe has ${countOf(steps.length, "step")}.`);
    case "next-step":
      return turnTo(stepIndex + 1, "This is the last step.");
    case "previous-step":
      return turnTo(stepIndex - 1, "This is the first step.");
    case "read-step":
      return { texts: readStep(steps[stepIndex]!) };
    case "read-ingredients":
      return { texts: [readStepIngredients(view)] };
    case "read-all-ingredients":
      return { texts: [`All ingredients for ${recipe.title}.`, ...readIngredients(view)] };
    case "read-recipe":
      return {
        texts: [`Recipe. ${recipe.title}.`, "All ingredients.", ...readIngredients(view), ...steps.flatMap(readStep)],
      };
    default:
      return { texts: [] };
  }
}

/** How a command to the timer is confirmed. */
export function confirmTimerCommand({ type, durationSeconds }: RecognizedVoiceCommand): string {
  switch (type) {
    case "timer-pause":
      return "Timer paused.";
    case "timer-silence":
      return "Alarm silenced.";
    case "timer-reset":
      return "Timer reset.";
    default:
      return durationSeconds ? `Timer started for ${describeDuration(durationSeconds)}.` : "Timer started.";
  }
}

function readStep({ number, text, section, startsSection }: CookStep): string[] {
  return [...(startsSection ? [`${section}.`] : []), `Step ${number}. ${text}`];
}

function readStepIngredients({ recipe, steps, stepIndex, lines }: CookedView): string {
  const used = findStepIngredients(steps[stepIndex]!.text, recipe.ingredients).map((index) => speak(lines[index]!));
  return used.length > 0 ? `Ingredients for this step. ${used.join(". ")}` : "No ingredient names appear in this step.";
}

function readIngredients({ lines }: CookedView): string[] {
  if (lines.length === 0) return ["No ingredients are listed for this recipe."];
  return [...groupBy(lines, ({ component }) => component)].flatMap(([component, rows]) => [
    ...(component ? [`${component}.`] : []),
    rows.map(speak).join(". "),
  ]);
}

/** The point before what a line counts is for the eye. */
function speak({ text }: RecipeIngredientDisplayRow): string {
  return text.replace(" · ", ", ");
}
