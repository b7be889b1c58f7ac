import { normalizeComparisonText } from "./answerForms";
import { ingredientStateSignature } from "./ingredientAnswers";
import type { AutomaticRecipeIngredient, ParsedRecipeAnswer } from "./recognizedRecipe";

// What two readers have to agree on, as texts that are equal only then.

/** The recipe without its ingredients. */
export function recipeVoteSignature({ answer }: ParsedRecipeAnswer): string {
  return JSON.stringify([
    normalizeComparisonText(answer.recipeName ?? ""),
    answer.servings,
    answer.instructions.map(({ text }) => normalizeStep(text)),
    answer.prepMinutes,
    answer.cookMinutes,
  ]);
}

export function recipeIngredientVoteKey(row: AutomaticRecipeIngredient): string {
  return JSON.stringify([
    row.ingredientId ?? normalizeComparisonText(row.sourceLine),
    ingredientStateSignature(row.sourceLine),
    row.quantity ?? "?",
    row.unit ?? "?",
    row.requirementMode ?? "quantity",
  ]);
}

export function recipeAnswersFullyAgree(a: ParsedRecipeAnswer, b: ParsedRecipeAnswer): boolean {
  return (
    recipeVoteSignature(a) === recipeVoteSignature(b) &&
    a.ingredients.length === b.ingredients.length &&
    a.ingredients.every((row, at) => {
      const other = b.ingredients[at];
      return other !== undefined && recipeIngredientVoteKey(row) === recipeIngredientVoteKey(other);
    })
  );
}

const NUMBER_WORDS = new Map(
  Object.entries({
    one: 1,
    two: 2,
    three: 3,
    four: 4,
    five: 5,
    six: 6,
    seven: 7,
    eight: 8,
    nine: 9,
    ten: 10,
    eleven: 11,
    twelve: 12,
    fifteen: 15,
    twenty: 20,
    thirty: 30,
    forty: 40,
    sixty: 60,
  }),
);

type Replacement = readonly [pattern: RegExp, text: string];

/** Signs that change a figure become words before all signs go. The order counts. */
const SIGNS: readonly Replacement[] = [
  [/[\u2010-\u2014\u2212]/g, "-"],
  [/±\s*(?=\d)/g, " plusminus "],
  [/-(?=\d)/g, " minus "],
  [/\+(?=\d)/g, " plus "],
  [/(?<=\d)\.(?=\d)/g, " decimalpoint "],
  [/(?<=\d),(?=\d)/g, " numericcomma "],
  [/(?<=\d)\s*[/\u2044]\s*(?=\d)/g, " fraction "],
];

/** After them, the many ways of writing the same time. */
const WORDS: readonly Replacement[] = [
  [/(?<=\d)(?=(?:min|mins|minutes?|sec|secs|seconds?|hr|hrs|hours?)\b)/g, " "],
  [/\b(?:min|mins|minutes)\b/g, "minute"],
  [/\b(?:sec|secs|seconds)\b/g, "second"],
  [/\b(?:hr|hrs|hours)\b/g, "hour"],
  [/\b(?:the|for)\b/g, ""],
  [/\s+/g, " "],
];

/** Wording may differ, figures may not: 10 mins are ten minutes, but -18 °C isn't 18 °C. */
function normalizeStep(text: string): string {
  // One and a half would else read as eleven halves.
  const spaced = text.replace(/(?<=\d)(?=[\u00bc-\u00be\u2150-\u215e])/g, " ").normalize("NFKC");
  const words = normalizeComparisonText(replaceAll(spaced, SIGNS)).replace(/\b[a-z]+\b/g, (word) =>
    String(NUMBER_WORDS.get(word) ?? word),
  );
  return replaceAll(words, WORDS).trim();
}

function replaceAll(text: string, replacements: readonly Replacement[]): string {
  return replacements.reduce((changed, [pattern, replacement]) => changed.replace(pattern, replacement), text);
}
