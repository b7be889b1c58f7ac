import { USER_AI_ERROR_KINDS, USER_AI_PROVIDERS } from "../../ai/accounts/accountFailure";
import { isAutomaticAiFailureInfo } from "../../ai/reading/automaticFailure";
import { LONGEST_RECIPE_TEXT } from "../../ai/reading/recipeReading";
import {
  isBoolean,
  isFilledText,
  isFiniteNumber,
  isListOf,
  isMoment,
  isOneOf,
  isOptional,
  isPositiveNumber,
  isRecord,
  isText,
  type PlainRecord,
} from "../../base/guards";
import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";
import { type AutomaticRecipeJob, JOB_STATUSES, MOST_PAGES } from "./recipeJob";

const LONGEST_ID = 240;
const LONGEST_MESSAGE = 8000;
const LONGEST_MEDIA_ID = 1000;
const MOST_INGREDIENTS = 180;

export function isCaptureId(value: unknown): value is string {
  return isText(value) && /^[\w-]{1,240}$/.test(value);
}

const MEMBERS: Readonly<Record<keyof AutomaticRecipeJob, (value: unknown) => boolean>> = {
  id: isCaptureId,
  bookId: (value) => isText(value) && value.length <= LONGEST_ID,
  text: (value) => isText(value) && value.length <= LONGEST_RECIPE_TEXT,
  imageCount: (value) => isCount(value) && value <= MOST_PAGES,
  allowAi: (value) => isOptional(value, isBoolean),
  status: (value) => isOneOf(value, JOB_STATUSES),
  message: (value) => isText(value) && value.length <= LONGEST_MESSAGE,
  attempts: isCount,
  retryAfter: isFiniteNumber,
  createdAt: isMoment,
  updatedAt: isMoment,
  readBy: (value) => value === undefined || isReader(value),
  aiFailure: (value) => isOptional(value, isAutomaticAiFailureInfo),
  userAiFailure: (value) => value === undefined || isAccountFailure(value),
  accountReading: (value) => value === undefined || isAccountReading(value),
  sourceDraft: (value) => value === undefined || isRecord(value),
  importDraftId: (value) => isOptional(value, isCaptureId),
  destinationDraftBookId: (value) => value === undefined || (isFilledText(value) && value.length <= LONGEST_ID),
  destinationConfirmedAt: (value) => isOptional(value, isMoment),
  result: (value) => value === undefined || isReading(value),
  savedRecipeId: (value) => isOptional(value, isText),
  isNews: (value) => isOptional(value, isBoolean),
  discarded: (value) => isOptional(value, isBoolean),
  discardCleanupPending: (value) => isOptional(value, isBoolean),
  discardSourceMediaIds: (value) => value === undefined || (isListOf(value, isMediaId) && value.length <= 2),
};

/** Whether a value from the store or a backup is a job that may be shown, read on and saved. */
export function isAutomaticRecipeJob(value: unknown): value is AutomaticRecipeJob {
  if (!isRecord(value)) return false;
  if (!Object.entries(MEMBERS).every(([name, isMember]) => isMember(value[name]))) return false;
  const { id, status, sourceDraft, result } = value;
  const isDraftSound = !isRecord(sourceDraft) || (sourceDraft.id === id && isDraft(sourceDraft));
  return isDraftSound && (status !== "awaiting-destination" || (isRecord(result) && result.accepted === true));
}

function isDraft({ title, ingredients, instructions }: PlainRecord): boolean {
  return isText(title) && Array.isArray(ingredients) && Array.isArray(instructions);
}

/** A reader without its consent refuses by itself. */
export const isReader = (value: unknown) => isRecord(value) && isOneOf(value.reader, READERS);
const READERS = ["poe", "google-drive", "minimax"];
const PROVIDERS = [...USER_AI_PROVIDERS, "openrouter", "google-drive", "poe"];

export function isAccountReading(value: unknown): boolean {
  if (!isRecord(value) || !isOneOf(value.provider, PROVIDERS)) return false;
  const { text, workingText, accountId, modelId, requestId, recipe, refusal, triedBefore } = value;
  return (
    [accountId, modelId, requestId].every((id) => isFilledText(id) && id.length <= LONGEST_ID) &&
    [text, workingText ?? text].every((part) => isText(part) && part.length <= LONGEST_RECIPE_TEXT) &&
    (recipe === undefined || (isRecord(recipe) && isDraft(recipe))) &&
    isOptional(refusal, isText) &&
    (triedBefore === undefined || isListOf(triedBefore, isText))
  );
}

function isAccountFailure(value: unknown): boolean {
  if (!isRecord(value) || !isOneOf(value.kind, USER_AI_ERROR_KINDS)) return false;
  const { code, message, retryAt, resetAt } = value;
  return [code, message].every(isText) && [retryAt, resetAt].every((time) => isOptional(time, isPositiveNumber));
}

function isReading(value: unknown): boolean {
  if (!isRecord(value) || !isRecord(value.answer) || !isBoolean(value.accepted)) return false;
  const { reasons, attempts, ingredients, accepted } = value;
  const { recipeName, ingredients: lines, instructions, notes } = value.answer;
  if (!isListOf(reasons, isText) || !Array.isArray(attempts) || !Array.isArray(notes)) return false;
  if (recipeName !== null && !isText(recipeName)) return false;
  const isLine = (line: unknown): line is PlainRecord => hasTexts(line, "sourceLine", "component");
  const isStep = (step: unknown): step is PlainRecord => hasTexts(step, "text", "component");
  if (!isListOf(lines, isLine) || !isListOf(instructions, isStep)) return false;
  if (!isListOf(ingredients, isReadIngredient) || ingredients.length > MOST_INGREDIENTS) return false;
  const places = new Set(ingredients.map(({ lineIndex }) => lineIndex));
  const isComplete = lines.length === ingredients.length && lines.every((_, at) => places.has(at));
  return isComplete && (!accepted || (reasons.length === 0 && ingredients.every((row) => row.accepted === true)));
}

function isReadIngredient(value: unknown): value is PlainRecord {
  if (!hasTexts(value, "sourceLine")) return false;
  const { accepted, reasons, ingredientId, quantity, unit, requirementMode } = value;
  const isKnown = isText(ingredientId) && findConnectedMilIngredientById(ingredientId) !== undefined;
  const hasAmount = requirementMode === "presence" || (quantity !== undefined && unit !== undefined);
  return (
    isBoolean(accepted) &&
    isListOf(reasons, isText) &&
    (ingredientId === undefined || isKnown) &&
    isOptional(quantity, isPositiveNumber) &&
    isOptional(unit, isText) &&
    (!accepted || (isKnown && hasAmount))
  );
}

function hasTexts(value: unknown, ...names: readonly string[]): value is PlainRecord {
  return isRecord(value) && names.every((name) => isText(value[name]));
}

function isMediaId(value: unknown): value is string {
  return isFilledText(value) && value.length <= LONGEST_MEDIA_ID;
}

function isCount(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0;
}
