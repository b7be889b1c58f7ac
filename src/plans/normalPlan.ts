import {
  isBoolean,
  isFilledText,
  isOneOf,
  isRecord,
  isText,
  type PlainRecord,
  uniqueTrimmedStrings,
} from "../base/guards";
import { completeFields, type FieldReader, optional } from "../base/recordFields";
import { mapChanged } from "../base/reuse";
import { collapseSpaces } from "../base/text";
import { isValidMealNames, isValidMealtimeList, isValidPlanDate } from "./planGuards";
import type { MealPlanMeal, OccasionIngredientItem, OccasionRecipeItem, RecipeOccasion } from "./planRecords";
import { isValidOccasionIngredientItem, readServings } from "./validPlan";

/** A stored plan as all who read it know it, or nothing where it has no id or name. What was valid stays valid. */
export function normalizeRecipeOccasion(value: unknown): RecipeOccasion | undefined {
  if (!isRecord(value) || !isFilledText(value.id) || !isFilledText(value.name)) return undefined;
  const isMealPlan = value.kind === "meal-plan";
  const createdAt = isText(value.createdAt) ? value.createdAt : "";
  const meals = isMealPlan ? listOf(value.meals).flatMap(readMeal) : undefined;
  const mealtimes =
    isMealPlan && isValidMealtimeList(value.mealtimes) ? value.mealtimes.map(collapseSpaces) : undefined;
  const plan = completeFields(value, {
    createdAt: () => createdAt,
    updatedAt: (time) => (isText(time) ? time : createdAt),
    name: () => collapseSpaces(value.name as string),
    kind: optional((kind) => isOneOf(kind, ["occasion", "meal-plan"])),
    date: optional(isValidPlanDate),
    startDate: optional(isValidPlanDate),
    endDate: optional(isValidPlanDate),
    meals: () => meals,
    items: (items) => listOf(items).flatMap((item) => readRecipeItem(item, createdAt)),
    notes: optional(isText),
    isArchived: optional(isBoolean),
    mealtimes: () => mealtimes,
    mealNames: optional((names) => isMealPlan && !mealtimes && isValidMealNames(names)),
    mealtimeOrder: (names) => (isMealPlan && isValidMealtimeList(names) ? names.map(collapseSpaces) : undefined),
    excludedIngredientIds: ifPresent(uniqueTrimmedStrings),
    ingredientItems: ifPresent((items) => listOf(items).filter(isValidOccasionIngredientItem)),
  } satisfies Partial<Record<keyof RecipeOccasion, FieldReader>>) as unknown as RecipeOccasion;
  const hasOnlyDate = plan.date !== undefined && !("startDate" in value) && !("endDate" in value);
  const dated = hasOnlyDate ? { ...plan, startDate: plan.date, endDate: plan.date } : plan;
  return settleMeals(restoreMealsFromIngredientItems(dated));
}

/** Brings back the meals of a meal plan that only its ingredients still remember. */
function restoreMealsFromIngredientItems(plan: RecipeOccasion): RecipeOccasion {
  if (plan.kind !== "meal-plan") return plan;
  const meals = new Map((plan.meals ?? []).map((meal) => [meal.id, meal]));
  const known = meals.size;
  for (const { mealId, mealDate, mealName } of plan.ingredientItems ?? []) {
    if (!mealId || meals.has(mealId) || !isValidPlanDate(mealDate) || !isFilledText(mealName)) continue;
    meals.set(mealId, { id: mealId, date: mealDate, name: mealName });
  }
  if (meals.size === known) return plan;
  return withRangeOf({ ...plan, meals: [...(plan.meals ?? []), ...[...meals.values()].slice(known)] });
}

/** The plan with its dates widened to the meals there are. */
function withRangeOf(plan: RecipeOccasion): RecipeOccasion {
  const dates = [plan.startDate, plan.endDate, ...(plan.meals ?? []).map(({ date }) => date)].filter(isText).sort();
  return { ...plan, startDate: dates[0]!, endDate: dates.at(-1)! };
}

/** Nothing stands in a meal that is gone, and no ingredient's meal lies outside the plan's dates. */
function settleMeals(plan: RecipeOccasion): RecipeOccasion {
  const dates = new Map((plan.meals ?? []).map(({ id, date }) => [id, date]));
  const settle = <Item extends OccasionRecipeItem | OccasionIngredientItem>(items: readonly Item[]) =>
    mapChanged(items, (item) => {
      if (item.mealId === undefined || dates.has(item.mealId)) return item;
      const { mealId: _gone, ...rest } = item;
      return rest as Item;
    });
  const { startDate = "", endDate = "~", ingredientItems } = plan;
  const isOutside = ({ mealId = "" }: OccasionIngredientItem) => {
    const date = dates.get(mealId);
    return date !== undefined && (date < startDate || date > endDate);
  };
  const settled = {
    ...plan,
    items: settle(plan.items),
    ...(ingredientItems && { ingredientItems: settle(ingredientItems) }),
  };
  return ingredientItems?.some(isOutside) ? withRangeOf(settled) : settled;
}

function readMeal(meal: unknown): MealPlanMeal[] {
  if (!isRecord(meal) || !isFilledText(meal.id) || !isValidPlanDate(meal.date) || !isFilledText(meal.name)) return [];
  return [{ id: meal.id, date: meal.date, name: collapseSpaces(meal.name) }];
}

function readRecipeItem(item: unknown, createdAt: string): OccasionRecipeItem[] {
  if (!isRecord(item) || !isFilledText(item.id) || !isFilledText(item.recipeId) || !isText(item.recipeTitle)) return [];
  const read = completeFields(item, {
    servings: (servings) => readServings(servings) ?? 1,
    addedAt: (time) => (isText(time) ? time : createdAt),
    notes: optional(isText),
    mealId: optional(isFilledText),
  });
  return [read as PlainRecord & OccasionRecipeItem];
}

const ifPresent =
  (read: FieldReader): FieldReader =>
  (value) =>
    value === undefined ? undefined : read(value);

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);
