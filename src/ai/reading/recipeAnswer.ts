import { isRecord, isText, type PlainRecord, parseJson } from "../../base/guards";
import { collapseSpaces } from "../../base/text";
import { withoutCodeMarks } from "./codeBlock";

/** What a model read of one recipe. Empty texts don't occur, except as the `component` of a row without a heading. */
export interface RecipeReadingAnswer {
  readonly recipeName: string | null;
  readonly yieldText: string | null;
  readonly prepMinutes: number | null;
  readonly cookMinutes: number | null;
  readonly totalMinutes: number | null;
  readonly servings: number | null;
  readonly ingredients: readonly RecipeAnswerIngredient[];
  readonly instructions: readonly RecipeAnswerStep[];
  readonly notes: readonly string[];
}

export interface RecipeAnswerIngredient {
  /** The heading it stood under. */
  readonly component: string;
  readonly sourceLine: string;
}

export interface RecipeAnswerStep {
  readonly component: string;
  readonly text: string;
}

export interface RecipeReadingParseResult {
  readonly answer: RecipeReadingAnswer;
  /** What was dropped, emptied or cut, in whole sentences. */
  readonly fieldWarnings: readonly string[];
}

export const LONGEST_ANSWER = 98_304;
const LONGEST_TEXT = 8000;
const MOST_ROWS = 180;
const LARGEST_NUMBER = 100_000;

/** Goes out with the evidence and asks for exactly what `parseRecipeReadingAnswer` takes. */
export const RECIPE_READING_PROMPT = `Read only the supplied evidence for one recipe.
Do not search the web, identify a known recipe from memory, improve the recipe, calculate missing values, or invent text.
Preserve the printed order and wording. Use null when a scalar is not printed or cannot be read and [] when a list is not printed or readable.
SOURCE TEXT can be a faithful field-by-field transcription of the publisher's recipe page. Treat values explicitly labelled Recipe Name, Yield, Servings, Prep Time, Cook Time and Total Time as direct source evidence. Copy a usable labelled value into its matching JSON field; do not return null merely because the evidence has been transcribed into this structured layout.
Convert clearly printed time units to whole minutes, but never add preparation and cooking time to invent total time.
Return one valid JSON object and nothing else. It must contain exactly these nine keys:
{
  "recipe_name": string|null,
  "yield_text": string|null,
  "prep_minutes": integer|null,
  "cook_minutes": integer|null,
  "total_minutes": integer|null,
  "servings": integer|null,
  "ingredient_sections": [{"heading": string|null, "lines": [string]}],
  "instruction_groups": [{"heading": string|null, "steps": [string]}],
  "notes": [string]
}
Ingredient lines must contain the complete printed ingredient line, including quantity, unit, preparation and optional wording. Notes are printed recipe tips, storage advice and variations only.`;

const KEYS = [
  "recipe_name",
  "yield_text",
  "prep_minutes",
  "cook_minutes",
  "total_minutes",
  "servings",
  "ingredient_sections",
  "instruction_groups",
  "notes",
];

/** Takes a model's raw answer. Throws a sentence for the user when nothing of it can be used. */
export function parseRecipeReadingAnswer(rawAnswer: string): RecipeReadingParseResult {
  const source = readObject(rawAnswer);
  const fieldWarnings: string[] = [];
  const warn = (warning: string) => void fieldWarnings.push(warning);
  // Members are read in this order, which is the order of the warnings.
  const ingredients = readRows(source.ingredient_sections, INGREDIENT_ROWS, warn);
  const steps = readRows(source.instruction_groups, STEP_ROWS, warn);
  const notes = readNotes(source.notes, warn);
  const readName = (key: string) => readText(source[key], key, warn);
  const readCount = (key: string) => readNumber(source[key], key, warn);
  const answer = {
    recipeName: readName("recipe_name"),
    yieldText: readName("yield_text"),
    prepMinutes: readCount("prep_minutes"),
    cookMinutes: readCount("cook_minutes"),
    totalMinutes: readCount("total_minutes"),
    servings: readCount("servings"),
    ingredients: ingredients.map(({ component, text }) => ({ component, sourceLine: text })),
    instructions: steps,
    notes,
  };
  return { answer, fieldWarnings };
}

type Warn = (warning: string) => void;

function readObject(rawAnswer: string): PlainRecord {
  const trimmed = rawAnswer.trim();
  if (trimmed === "" || trimmed.length > LONGEST_ANSWER) {
    throw new Error("The model returned an empty or oversized answer.");
  }
  const value = parseJson(withoutCodeMarks(trimmed));
  if (value === undefined) throw new Error("The model did not return valid JSON.");
  if (!isRecord(value)) throw new Error("The model answer was not a JSON object.");
  const isComplete = KEYS.every((key) => Object.hasOwn(value, key));
  if (!isComplete || Object.keys(value).length !== KEYS.length) {
    throw new Error("The model answer contained missing or unsupported fields.");
  }
  return value;
}

/** How the two lists of rows under headings are named, in the answer and in warnings. */
interface RowNames {
  readonly list: string;
  readonly rows: string;
  readonly group: string;
  readonly row: string;
  readonly within: string;
}

const INGREDIENT_ROWS: RowNames = {
  list: "ingredient_sections",
  rows: "lines",
  group: "Ingredient section",
  row: "Ingredient",
  within: "section",
};
const STEP_ROWS: RowNames = {
  list: "instruction_groups",
  rows: "steps",
  group: "Instruction group",
  row: "Instruction",
  within: "group",
};

function readRows(value: unknown, names: RowNames, warn: Warn): RecipeAnswerStep[] {
  if (!Array.isArray(value)) {
    warn(`${names.list} was not a list.`);
    return [];
  }
  const taken: RecipeAnswerStep[] = [];
  let leftOut = value.length > MOST_ROWS;
  for (const [index, group] of value.slice(0, MOST_ROWS).entries()) {
    const label = `${names.group} ${index + 1}`;
    const rows = isRecord(group) ? group[names.rows] : undefined;
    if (!Array.isArray(rows)) {
      warn(`${label} was malformed.`);
      continue;
    }
    if (Object.keys(group).some((key) => key !== "heading" && key !== names.rows)) {
      warn(`${label} contained unsupported fields.`);
      continue;
    }
    const component = readText(group.heading, `${label} heading`, warn) ?? "";
    const room = MOST_ROWS - taken.length;
    leftOut ||= rows.length > room;
    for (const [position, row] of rows.slice(0, room).entries()) {
      const rowLabel = `${names.row} ${position + 1} in ${names.within} ${index + 1}`;
      const text = cleanText(row, rowLabel, warn);
      if (text) taken.push({ component, text });
      else warn(`${rowLabel} was blank or invalid.`);
    }
  }
  if (leftOut) warn(`${names.row}s after number ${MOST_ROWS} were left out.`);
  return taken;
}

function readNotes(value: unknown, warn: Warn): string[] {
  if (!Array.isArray(value)) {
    warn("notes was not a list.");
    return [];
  }
  if (value.length > MOST_ROWS) warn(`Notes after number ${MOST_ROWS} were left out.`);
  return value
    .slice(0, MOST_ROWS)
    .map((note, index) => cleanText(note, `Note ${index + 1}`, warn))
    .filter(Boolean);
}

function readText(value: unknown, label: string, warn: Warn): string | null {
  if (value === null) return null;
  const text = cleanText(value, label, warn);
  if (text === "" && value !== "") warn(`${label} was not a string or null.`);
  return text || null;
}

function readNumber(value: unknown, label: string, warn: Warn): number | null {
  if (value === null) return null;
  if (Number.isInteger(value) && Number(value) > 0 && Number(value) <= LARGEST_NUMBER) return Number(value);
  warn(`${label} was not a positive whole number or null.`);
  return null;
}

function cleanText(value: unknown, label: string, warn: Warn): string {
  const text = isText(value) ? collapseSpaces(value) : "";
  if (text.length > LONGEST_TEXT) warn(`${label} was cut after 8,000 characters.`);
  return text.slice(0, LONGEST_TEXT);
}
