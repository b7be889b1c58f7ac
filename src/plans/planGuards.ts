import {
  areDistinct,
  isFilledText,
  isListOf,
  isOneOf,
  isOptional,
  isPositiveNumber,
  isRecord,
  isText,
} from "../base/guards";
import { collapseSpaces } from "../base/text";
import { DEFAULT_MEAL_NAMES, type PlanningSource } from "./planRecords";

/** Whether a text is a real day "YYYY-MM-DD". */
export function isValidPlanDate(value: unknown): value is string {
  if (!isText(value) || !/^\d{4}-\d\d-\d\d$/.test(value)) return false;
  const day = new Date(`${value}T00:00:00.000Z`);
  return !Number.isNaN(day.getTime()) && day.toISOString().slice(0, 10) === value;
}

/** The form in which names of mealtimes are compared. */
export function getMealtimeKey(name: string): string {
  return collapseSpaces(name).toLocaleLowerCase("en");
}

export function isValidMealtimeList(value: unknown): value is string[] {
  return isListOf(value, isFilledText) && areDistinct(value.map(getMealtimeKey));
}

export function isValidMealNames(value: unknown): value is string[] {
  return (
    isListOf(value, (name): name is string => isOneOf(name, DEFAULT_MEAL_NAMES)) &&
    value.length > 0 &&
    areDistinct(value)
  );
}

export function isValidPlanningSource(value: unknown): value is PlanningSource {
  return (
    isRecord(value) &&
    isOneOf(value.kind, ["recipe", "ingredient"]) &&
    [value.occasionId, value.occasionName, value.occasionItemId, value.ingredientName, value.neededUnit].every(
      isFilledText,
    ) &&
    isPositiveNumber(value.neededQuantity) &&
    [value.ingredientId, value.mealId, value.mealName, value.recipeId, value.recipeRef, value.recipeTitle].every(
      (text) => isOptional(text, isFilledText),
    ) &&
    isOptional(value.occasionDate, isValidPlanDate) &&
    (value.kind === "ingredient"
      ? value.ingredientId !== undefined
      : [value.recipeId, value.recipeRef, value.recipeTitle].every(isText))
  );
}

/** Whether what meal planning noted on a shopping row or a bought item can be relied on. */
export function hasValidPlanningSources(item: unknown): boolean {
  if (!isRecord(item) || !isOptional(item.sourceShoppingItemId, isFilledText)) return false;
  const { planningSources: sources } = item;
  return sources === undefined || (isListOf(sources, isValidPlanningSource) && areDistinct(sources.map(getNeedKey)));
}

/** One planned item needs an ingredient in one unit once. */
export function getNeedKey(source: PlanningSource): string {
  return JSON.stringify([source.occasionId, source.occasionItemId, ...getFoodKeyParts(source)]);
}

/** Tells one food in one unit from another. */
export function getFoodKey(source: PlanningSource): string {
  return JSON.stringify(getFoodKeyParts(source));
}

function getFoodKeyParts({ ingredientId, ingredientName, neededUnit }: PlanningSource): [string, string] {
  return [ingredientId ?? normalizeKeyText(ingredientName), normalizeKeyText(neededUnit)];
}

/** The identity of a need, by which it is known again after it was let go. */
export function getPlanningSourceKey(source: PlanningSource): string {
  return JSON.stringify([
    source.kind,
    source.occasionId,
    source.occasionItemId,
    source.ingredientId ?? "",
    normalizeKeyText(source.ingredientName),
    normalizeKeyText(source.neededUnit),
    source.recipeId ?? "",
    source.mealId ?? "",
    source.occasionDate ?? "",
  ]);
}

const normalizeKeyText = (text: string) => text.trim().toLowerCase();
