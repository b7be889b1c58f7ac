import { groupBy } from "../../base/groups";
import { collapseSpaces } from "../../base/text";
import type { RecipeAnswerIngredient, RecipeAnswerStep, RecipeReadingAnswer } from "./recipeAnswer";

/** What one reader came back with. Only successes with an answer are compared. */
export interface ReaderResult {
  readonly status: "success" | "failure";
  readonly answer?: RecipeReadingAnswer;
  /** The model that really answered. */
  readonly actualModelId: string;
}

/** One distinct value that readers gave for a field. */
interface RecipeFieldOption<Value> {
  /** As the first of them wrote it. */
  readonly value: Value;
  readonly normalizedKey: string;
  readonly voteCount: number;
  readonly modelIds: readonly string[];
  /** In how many ways it was written. */
  readonly presentationVariantCount: number;
}

export interface RecipeFieldComparison<Value> {
  readonly status: "agreed" | "disputed" | "insufficient-evidence";
  /** Only where the readers agree. */
  readonly winner?: RecipeFieldOption<Value>;
  /** The most votes first. */
  readonly options: readonly RecipeFieldOption<Value>[];
}

type Scalars = Omit<RecipeReadingAnswer, "ingredients" | "instructions" | "notes">;

export type RecipeAnswerComparison = {
  readonly [Name in keyof Scalars]: RecipeFieldComparison<Scalars[Name]>;
} & {
  /** One for each position. */
  readonly ingredients: readonly RecipeFieldComparison<RecipeAnswerIngredient>[];
  readonly instructions: readonly RecipeFieldComparison<RecipeAnswerStep>[];
  readonly notes: readonly RecipeFieldComparison<string>[];
  readonly answerCount: number;
  /** The readers agree on a whole recipe. */
  readonly complete: boolean;
};

const FEWEST_ANSWERS = 3;

/** Compares answers field by field. Three readers must all agree; of more, two decide if no other value has as many. */
export function compareRecipeReadingAnswers(results: readonly ReaderResult[]): RecipeAnswerComparison {
  const counted = results.flatMap(({ status, answer, actualModelId }) =>
    status === "success" && answer ? [{ answer, modelId: actualModelId }] : [],
  );

  /** One field over all answers. Readers whose list is shorter give nothing at that position. */
  function compare<Raw, Value>(
    read: (answer: RecipeReadingAnswer) => Raw | undefined,
    normalize: (raw: Raw) => Normalized<Value>,
  ): RecipeFieldComparison<Value> {
    const votes = counted.flatMap(({ answer, modelId }) => {
      const raw = read(answer);
      return raw === undefined ? [] : [{ ...normalize(raw), written: JSON.stringify(raw), modelId }];
    });
    return decide(votes, counted.length);
  }

  function compareList<Row>(
    list: (answer: RecipeReadingAnswer) => readonly Row[],
    normalize: (row: Row) => Normalized<Row>,
  ): RecipeFieldComparison<Row>[] {
    const length = Math.max(0, ...counted.map(({ answer }) => list(answer).length));
    return Array.from({ length }, (_, index) => compare((answer) => list(answer)[index], normalize));
  }

  const scalars = {
    recipeName: compare((answer) => answer.recipeName, normalizeText),
    yieldText: compare((answer) => answer.yieldText, normalizeText),
    prepMinutes: compare((answer) => answer.prepMinutes, normalizeNumber),
    cookMinutes: compare((answer) => answer.cookMinutes, normalizeNumber),
    totalMinutes: compare((answer) => answer.totalMinutes, normalizeNumber),
    servings: compare((answer) => answer.servings, normalizeNumber),
  };
  const ingredients = compareList((answer) => answer.ingredients, normalizeIngredient);
  const instructions = compareList((answer) => answer.instructions, normalizeStep);
  const notes = compareList((answer) => answer.notes, normalizeText);
  const complete =
    Boolean(scalars.recipeName.winner?.value) &&
    ingredients.length > 0 &&
    instructions.length > 0 &&
    [...Object.values(scalars), ...ingredients, ...instructions, ...notes].every(({ status }) => status === "agreed");
  return { ...scalars, ingredients, instructions, notes, answerCount: counted.length, complete };
}

interface Normalized<Value> {
  readonly value: Value;
  /** The same for values that mean the same. */
  readonly key: string;
}

type Vote<Value> = Normalized<Value> & { readonly written: string; readonly modelId: string };

function decide<Value>(votes: readonly Vote<Value>[], answerCount: number): RecipeFieldComparison<Value> {
  const options = [...groupBy(votes, ({ key }) => key).values()]
    .map((same) => ({
      value: same[0]!.value,
      normalizedKey: same[0]!.key,
      voteCount: same.length,
      modelIds: same.map(({ modelId }) => modelId),
      presentationVariantCount: new Set(same.map(({ written }) => written)).size,
    }))
    .sort((a, b) => b.voteCount - a.voteCount);
  const [first, second] = options;
  const isAgreed =
    answerCount === FEWEST_ANSWERS
      ? first?.voteCount === answerCount
      : answerCount > FEWEST_ANSWERS && first && first.voteCount >= 2 && first.voteCount > (second?.voteCount ?? 0);
  if (isAgreed) return { status: "agreed", winner: first, options };
  return { status: second ? "disputed" : "insufficient-evidence", options };
}

const NOT_PRINTED = "__not_printed__";

function normalizeText<Text extends string | null>(value: Text): Normalized<Text> {
  return { value, key: value === null ? NOT_PRINTED : toComparedText(value) };
}

function normalizeNumber(value: number | null): Normalized<number | null> {
  return { value, key: value === null ? NOT_PRINTED : String(value) };
}

/** Readers number rows and name the whole list as they like: none of that is printed in the recipe. */
const LIST_NAMES = {
  ingredients: new Set(["ingredient", "ingredients"]),
  steps: new Set([
    "instruction",
    "instructions",
    "method",
    "directions",
    "steps",
    "cooking method",
    "cooking instructions",
    "cooking method / instructions",
  ]),
};
/** A point before a digit belongs to an amount: "1.5 cups". */
const INGREDIENT_LABEL = /^ingredient\s+\d+(?:\s*[:)-]\s*|\s*\.(?!\d)\s*|\s+)/i;
const STEP_LABEL = /^(?:(?:step|instruction|direction)\s+\d+(?:\s*[:)-]\s*|\s*\.(?!\d)\s*|\s+)|\d+(?:\)|\.(?!\d))\s*)/i;

function normalizeIngredient(row: RecipeAnswerIngredient): Normalized<RecipeAnswerIngredient> {
  const component = withoutListName(row.component, LIST_NAMES.ingredients);
  const sourceLine = collapseSpaces(row.sourceLine).replace(INGREDIENT_LABEL, "").trim();
  return { value: { component, sourceLine }, key: `${toComparedText(component)}|${toComparedText(sourceLine)}` };
}

function normalizeStep(row: RecipeAnswerStep): Normalized<RecipeAnswerStep> {
  const component = withoutListName(row.component, LIST_NAMES.steps);
  const text = collapseSpaces(row.text).replace(STEP_LABEL, "").trim();
  return { value: { component, text }, key: `${toComparedText(component)}|${toComparedText(text)}` };
}

function withoutListName(component: string, names: ReadonlySet<string>): string {
  return names.has(toComparedText(component)) ? "" : collapseSpaces(component);
}

function toComparedText(text: string): string {
  const plain = text
    .normalize("NFKC")
    .toLowerCase()
    .replace(/[\u2010-\u2014]/g, "-")
    .replace(/[“”]/g, '"')
    .replace(/[‘’]/g, "'")
    .replace(/[^\p{L}\p{N}\s/&+.'"-]/gu, " ");
  return collapseSpaces(plain);
}
