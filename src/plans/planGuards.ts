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

/**
 * What a shopping row or a bought item is planned for, each need once. What makes no sense counts as no need, and without
 * any the row or item is for no plan: one that is odd would stop the planning of all others.
 */
export function readPlanningSources(value: unknown): readonly PlanningSource[] | undefined {
  if (!Array.isArray(value)) return undefined;
  const needs = new Map(value.filter(isValidPlanningSource).map((source) => [getNeedKey(source), source]));
  if (needs.size === value.length) return value;
  return needs.size > 0 ? [...needs.values()] : undefined;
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
