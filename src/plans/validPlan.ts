import {
  areDistinct,
  isBoolean,
  isFilledText,
  isListOf,
  isMoment,
  isOneOf,
  isOptional,
  isPositiveNumber,
  isRecord,
  isText,
  type PlainRecord,
} from "../base/guards";
import { getMeasurementUnit } from "../catalogue/units/unitRegistry";
import {
  getPlanningSourceKey,
  isValidMealNames,
  isValidMealtimeList,
  isValidPlanDate,
  isValidPlanningSource,
} from "./planGuards";
import type { DismissedPlanningSource, MealPlanMeal, OccasionIngredientItem } from "./planRecords";

/** Whether a value is a plan as it may be stored and sent. */
export function isValidRecipeOccasion(value: unknown): boolean {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    isFilledText(value.name) &&
    isOptional(value.kind, (kind): kind is string => isOneOf(kind, ["occasion", "meal-plan"])) &&
    [value.createdAt, value.updatedAt, value.notes].every((text) => isOptional(text, isText)) &&
    isOptional(value.isArchived, isBoolean) &&
    hasValidDates(value) &&
    isOptional(value.excludedIngredientIds, (ids): ids is string[] => isListOf(ids, isFilledText)) &&
    hasValidMealtimes(value) &&
    hasValidContents(value) &&
    isOptional(value.shoppingLink, (link): link is PlainRecord => isShoppingLink(link, value.id as string))
  );
}

export function isValidRecipeOccasionList(value: unknown): boolean {
  return Array.isArray(value) && value.every(isValidRecipeOccasion) && areDistinct(value.map(({ id }) => id));
}

export function assertValidRecipeOccasions(value: unknown): void {
  if (isValidRecipeOccasionList(value)) return;
  throw new Error(
    "Saved planning records need attention. No plans or shopping items were changed. Keep a full backup before correcting these records.",
  );
}

/** Plans measure by weight, volume or count. */
export function isPlanningUnit(unit: unknown): unit is string {
  return isFilledText(unit) && isOneOf(getMeasurementUnit(unit)?.family, ["mass", "volume", "count"]);
}

export function isValidOccasionIngredientItem(value: unknown): value is OccasionIngredientItem {
  return (
    isRecord(value) &&
    [value.id, value.ingredientId, value.ingredientName, value.addedAt].every(isFilledText) &&
    isPositiveNumber(value.quantity) &&
    isPlanningUnit(value.unit) &&
    [value.mealId, value.mealName, value.consumptionOperationId].every((text) => isOptional(text, isFilledText)) &&
    isOptional(value.mealDate, isValidPlanDate) &&
    isOptional(value.notes, isText) &&
    isOptional(value.consumedAt, isMoment) &&
    (value.consumedAt === undefined) === (value.consumptionOperationId === undefined)
  );
}

function hasValidDates({ date, startDate, endDate }: PlainRecord): boolean {
  return (
    [date, startDate, endDate].every((day) => isOptional(day, isValidPlanDate)) &&
    !(isText(startDate) && isText(endDate) && startDate > endDate)
  );
}

function hasValidMealtimes({ kind, mealNames, mealtimes, mealtimeOrder }: PlainRecord): boolean {
  if (kind !== "meal-plan") return [mealNames, mealtimes, mealtimeOrder].every((names) => names === undefined);
  return (
    isOptional(mealNames, isValidMealNames) &&
    [mealtimes, mealtimeOrder].every((names) => isOptional(names, isValidMealtimeList))
  );
}

function hasValidContents(plan: PlainRecord): boolean {
  const { kind, items, meals = kind === "meal-plan" ? undefined : [], ingredientItems = [] } = plan;
  if (!isListOf(meals, isMeal) || !Array.isArray(items) || !isListOf(ingredientItems, isValidOccasionIngredientItem)) {
    return false;
  }
  const dates = new Map(meals.map(({ id, date }) => [id, date]));
  const isPlaced = (item: OccasionIngredientItem) => {
    const { mealId, mealDate, mealName } = item;
    if (mealId === undefined) return kind !== "meal-plan";
    const date = dates.get(mealId);
    if (kind !== "meal-plan") return date !== undefined;
    if (date === undefined) return mealDate !== undefined && mealName !== undefined;
    return !(isText(plan.startDate) && date < plan.startDate) && !(isText(plan.endDate) && date > plan.endDate);
  };
  return (
    dates.size === meals.length &&
    items.every((item) => isRecipeItem(item) && (item.mealId === undefined || dates.has(item.mealId as string))) &&
    areDistinct([...items, ...ingredientItems].map(({ id }) => id)) &&
    ingredientItems.every(isPlaced)
  );
}

function isMeal(meal: unknown): meal is MealPlanMeal {
  return isRecord(meal) && isFilledText(meal.id) && isValidPlanDate(meal.date) && isFilledText(meal.name);
}

function isRecipeItem(item: unknown): item is PlainRecord {
  return (
    isRecord(item) &&
    isFilledText(item.id) &&
    isFilledText(item.recipeId) &&
    isText(item.recipeTitle) &&
    isOptional(item.servings, (servings): servings is number => readServings(servings) !== undefined) &&
    [item.addedAt, item.notes].every((text) => isOptional(text, isText))
  );
}

/** Older records hold numbers as texts. */
export function readServings(value: unknown): number | undefined {
  const servings = isText(value) && value.trim() === "" ? Number.NaN : Number(value);
  return (isText(value) || typeof value === "number") && isPositiveNumber(servings) ? servings : undefined;
}

function isShoppingLink(link: unknown, planId: string): link is PlainRecord {
  if (!isRecord(link)) return false;
  const { active, updatedAt, linkedAt, fulfilledItemIds = [], dismissedSources = [] } = link;
  return (
    isBoolean(active) &&
    isFilledText(updatedAt) &&
    isOptional(linkedAt, isMoment) &&
    isListOf(fulfilledItemIds, isFilledText) &&
    areDistinct(fulfilledItemIds) &&
    isListOf(dismissedSources, isDismissedSource) &&
    dismissedSources.every(({ source }) => source.occasionId === planId) &&
    areDistinct(dismissedSources.map(({ tripId, source }) => JSON.stringify([tripId, getPlanningSourceKey(source)])))
  );
}

function isDismissedSource(value: unknown): value is DismissedPlanningSource {
  return (
    isRecord(value) &&
    Object.keys(value).length === 2 &&
    isFilledText(value.tripId) &&
    isValidPlanningSource(value.source)
  );
}
