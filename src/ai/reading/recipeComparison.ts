import { groupBy } from "../../base/groups";
import { collapseSpaces } from "../../base/text";
import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";
import { expandIngredientLine } from "../../parsing/compoundLines";
import { alignRows } from "./alignRows";
import { normalizeComparisonText } from "./answerForms";
import type { RecipeAnswerIngredient, RecipeAnswerStep, RecipeReadingAnswer } from "./recipeAnswer";

/** What one reader came back with. Only successes with an answer are compared. */
export interface ReaderResult {
  readonly status: "success" | "failure";
  readonly answer?: RecipeReadingAnswer;
  /** The model that really answered. */
  readonly actualModelId: string;
}

interface OwnValue {
  /** Its place among the recipe's own rows; 0 for a single field. */
  readonly at: number;
  readonly normalizedKey: string;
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
  /** What the recipe under review has there, as it is compared; none where it lacks the row. */
  readonly own?: OwnValue;
  /** Only where the readers agree. */
  readonly winner?: RecipeFieldOption<Value>;
  /** The most votes first. */
  readonly options: readonly RecipeFieldOption<Value>[];
}

type Scalars = Omit<RecipeReadingAnswer, "ingredients" | "instructions" | "notes">;

export type RecipeAnswerComparison = {
  readonly [Name in keyof Scalars]: RecipeFieldComparison<Scalars[Name]>;
} & {
  /** One for each row that a reader or the recipe has, in their order. */
  readonly ingredients: readonly RecipeFieldComparison<RecipeAnswerIngredient>[];
  readonly instructions: readonly RecipeFieldComparison<RecipeAnswerStep>[];
  readonly notes: readonly RecipeFieldComparison<string>[];
  readonly answerCount: number;
  /** The readers agree on a whole recipe. */
  readonly complete: boolean;
};

const FEWEST_ANSWERS = 3;

/**
 * Compares answers field by field, and row by row with the recipe under review. Three readers must all agree; of more,
 * two decide if no other value has as many.
 */
export function compareRecipeReadingAnswers(
  results: readonly ReaderResult[],
  own?: RecipeReadingAnswer,
): RecipeAnswerComparison {
  const counted = results.flatMap(({ status, answer, actualModelId }) =>
    status === "success" && answer ? [{ answer, modelId: actualModelId }] : [],
  );

  function compare<Value>(
    read: (answer: RecipeReadingAnswer) => Value,
    normalize: (raw: Value) => Normalized<Value>,
  ): RecipeFieldComparison<Value> {
    const votes = counted.map(({ answer, modelId }) => ({ ...vote(read(answer), normalize), modelId }));
    return {
      ...decide(votes, counted.length),
      ...(own && { own: { at: 0, normalizedKey: normalize(read(own)).key } }),
    };
  }

  /** A row that a reader lacks gets no vote of it. */
  function compareList<Row>(
    list: (answer: RecipeReadingAnswer) => readonly Row[],
    normalize: (row: Row, answer: RecipeReadingAnswer) => Normalized<Row>,
    isAlike: (a: string, b: string) => boolean,
  ): RecipeFieldComparison<Row>[] {
    const readings = counted.map(({ answer, modelId }) =>
      list(answer).map((row, at) => ({ ...vote(row, (raw) => normalize(raw, answer)), modelId, at })),
    );
    const ownRows = own ? list(own).map((row, at) => ({ ...normalize(row, own), written: "", modelId: "", at })) : [];
    const lines = alignRows([...readings, ownRows].filter(isFilled), {
      isSame: (a, b) => a.key === b.key,
      isAlike: (a, b) => isAlike(a.key, b.key),
    });
    return lines.map((line) => {
      const rows = line.filter((row) => row !== undefined);
      const ownRow = rows.find((row) => ownRows.includes(row));
      return {
        ...decide(
          rows.filter((row) => row !== ownRow),
          counted.length,
        ),
        ...(ownRow && { own: { at: ownRow.at, normalizedKey: ownRow.key } }),
      };
    });
  }

  const scalars = {
    recipeName: compare((answer) => answer.recipeName, normalizeText),
    yieldText: compare((answer) => answer.yieldText, normalizeText),
    prepMinutes: compare((answer) => answer.prepMinutes, normalizeNumber),
    cookMinutes: compare((answer) => answer.cookMinutes, normalizeNumber),
    totalMinutes: compare((answer) => answer.totalMinutes, normalizeNumber),
    servings: compare((answer) => answer.servings, normalizeNumber),
  };
  const ingredients = compareList((answer) => answer.ingredients, normalizeIngredient, createFoodComparison());
  const instructions = compareList((answer) => answer.instructions, normalizeStep, createTextComparison());
  const notes = compareList((answer) => answer.notes, normalizeText, createTextComparison());
  const complete =
    Boolean(scalars.recipeName.winner?.value) &&
    ingredients.length > 0 &&
    instructions.length > 0 &&
    [...Object.values(scalars), ...ingredients, ...instructions, ...notes].every(({ status }) => status === "agreed");
  return { ...scalars, ingredients, instructions, notes, answerCount: counted.length, complete };
}

const isFilled = (list: readonly unknown[]) => list.length > 0;

function vote<Value>(raw: Value, normalize: (raw: Value) => Normalized<Value>) {
  return { ...normalize(raw), written: JSON.stringify(raw) };
}

/** Texts are compared with many others, and read once. */
function rememberReading<Read>(read: (text: string) => Read): (text: string) => Read {
  const known = new Map<string, Read>();
  return (text) => {
    const value = known.get(text) ?? read(text);
    known.set(text, value);
    return value;
  };
}

/** Whether two lines name the same food, whatever else they say. */
function createFoodComparison(): (a: string, b: string) => boolean {
  const readFoods = rememberReading((key) =>
    expandIngredientLine(key.slice(key.indexOf("|") + 1)).map(
      ({ name }) => resolveConnectedMilIngredientIdentity(name)?.ingredientId ?? normalizeComparisonText(name),
    ),
  );
  return (a, b) => readFoods(a).some((food) => readFoods(b).includes(food));
}

/** Whether two texts say the same in other words. */
function createTextComparison(): (a: string, b: string) => boolean {
  const readWords = rememberReading((text) => new Set(text.match(/[\p{L}\p{N}]+/gu)));
  return (a, b) => {
    const [words, others] = [readWords(a), readWords(b)];
    let common = 0;
    for (const word of words) common += others.has(word) ? 1 : 0;
    return common > 0.5 * Math.max(words.size, others.size);
  };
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

function normalizeIngredient(
  row: RecipeAnswerIngredient,
  { recipeName }: RecipeReadingAnswer,
): Normalized<RecipeAnswerIngredient> {
  const component = withoutListName(row.component, LIST_NAMES.ingredients, recipeName);
  const sourceLine = collapseSpaces(row.sourceLine).replace(INGREDIENT_LABEL, "").trim();
  return { value: { component, sourceLine }, key: `${toComparedText(component)}|${toComparedText(sourceLine)}` };
}

function normalizeStep(row: RecipeAnswerStep, { recipeName }: RecipeReadingAnswer): Normalized<RecipeAnswerStep> {
  const component = withoutListName(row.component, LIST_NAMES.steps, recipeName);
  const text = collapseSpaces(row.text).replace(STEP_LABEL, "").trim();
  return { value: { component, text }, key: `${toComparedText(component)}|${toComparedText(text)}` };
}

function withoutListName(component: string, names: ReadonlySet<string>, recipeName: string | null): string {
  const compared = toComparedText(component);
  return names.has(compared) || compared === toComparedText(recipeName ?? "") ? "" : collapseSpaces(component);
}

/** Neither «250g» and «250 g» nor «1½» and «1 1/2» differ. */
function toComparedText(text: string): string {
  const plain = text
    .replace(/(?<=\d)(?=[\u00bc-\u00be\u2150-\u215e])/g, " ")
    .normalize("NFKC")
    .toLowerCase()
    .replace(/ ?\u2044 ?/g, "/")
    .replace(/(?<=\d)(?=\p{L})/gu, " ")
    .replace(/[\u2010-\u2014]/g, "-")
    .replace(/[“”]/g, '"')
    .replace(/[‘’]/g, "'")
    .replace(/[^\p{L}\p{N}\s/&+.'"-]/gu, " ");
  return collapseSpaces(plain);
}
