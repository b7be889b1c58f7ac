import { createPrefixedId } from "../base/ids";
import { countPlanDays, getPlanRange, listPlanDays } from "./planDates";
import { getMealtimeKey, isValidMealNames, isValidPlanDate } from "./planGuards";
import { DEFAULT_MEAL_NAMES, MAX_PLANNING_RANGE_DAYS, type MealPlanMeal, type RecipeOccasion } from "./planRecords";

export interface DateRequest {
  readonly startDate?: string | undefined;
  readonly endDate?: string | undefined;
  readonly mealNames?: readonly string[] | undefined;
}

export type DateRefusal = "invalid-date" | "invalid-range" | "invalid-meals" | "meals-outside-range" | "range-too-long";

/**
 * The plan at other dates. A meal plan keeps the meals of the days that stay and gets new ones for the days that come.
 * One with fixed meal names is filled anew, unless it `keepsMeals`.
 */
export function changePlanDates(
  plan: RecipeOccasion,
  request: DateRequest,
  { keepsMeals = false } = {},
): RecipeOccasion | DateRefusal {
  const [start, end] = [request.startDate?.trim() || undefined, request.endDate?.trim() || undefined];
  if (![start, end].every((date) => date === undefined || isValidPlanDate(date))) return "invalid-date";
  if (start && end && start > end) return "invalid-range";
  const isMealPlan = plan.kind === "meal-plan";
  if (request.mealNames && !(isMealPlan && !plan.mealtimes && isValidMealNames(request.mealNames))) {
    return "invalid-meals";
  }
  const before = getPlanRange(plan);
  const isMoved = start !== before.start || end !== before.end;
  const { date, startDate: _start, endDate: _end, ...rest } = plan;
  const dated: RecipeOccasion = {
    ...rest,
    ...(date !== undefined && keepsMeals && !isMoved && { date }),
    ...(start && { startDate: start }),
    ...(end && { endDate: end }),
  };
  if (!isMealPlan) return dated;
  if (!start || !end) return "invalid-date";

  const chosenNames = request.mealNames ?? plan.mealNames;
  const fixedNames = chosenNames && DEFAULT_MEAL_NAMES.filter((name) => chosenNames.includes(name));
  const isRefilled = !keepsMeals && !plan.mealtimes;
  const names = isRefilled && fixedNames ? { mealNames: fixedNames } : {};
  if (!isRefilled && !isMoved) return dated;

  const isInside = (day: string) => day >= start && day <= end;
  const isUsed = findUsedMeals(plan);
  const meals = plan.meals ?? [];
  const outside = meals.filter((meal) => !isInside(meal.date));
  if (outside.some(isUsed) || (isRefilled && !fixedNames && outside.length > 0)) return "meals-outside-range";
  const mealtimes = plan.mealtimes ?? fixedNames ?? [];
  const inside = meals.filter((meal) => isInside(meal.date));
  if (mealtimes.length === 0) return { ...dated, ...names, meals: inside };
  if (countPlanDays(start, end) > MAX_PLANNING_RANGE_DAYS) return "range-too-long";
  const isDefault = (name: string) => DEFAULT_MEAL_NAMES.some((known) => known === name);
  const kept = isRefilled
    ? inside.filter((meal) => isUsed(meal) || !isDefault(meal.name) || mealtimes.includes(meal.name))
    : inside;
  const isNewDay = (day: string) =>
    isRefilled || !before.start || !before.end || day < before.start || day > before.end;
  return {
    ...dated,
    ...names,
    meals: [...kept, ...createMeals(listPlanDays(start, end).filter(isNewDay), mealtimes, kept)],
  };
}

/** A meal for every day and mealtime that has none. */
export function createMeals(
  days: readonly string[],
  mealtimes: readonly string[],
  known: readonly MealPlanMeal[] = [],
): MealPlanMeal[] {
  const cells = new Set(known.map(({ date, name }) => getMealCellKey(date, name)));
  return days.flatMap((date) =>
    mealtimes
      .filter((name) => !cells.has(getMealCellKey(date, name)))
      .map((name) => ({ id: createPrefixedId("meal-plan-meal"), date, name })),
  );
}

/** The key of one cell of the timetable. */
export function getMealCellKey(date: string, mealtime: string): string {
  return `${date}\u001F${getMealtimeKey(mealtime)}`;
}

/** Tells the meals that hold a recipe or an ingredient. */
export function findUsedMeals({ items, ingredientItems = [] }: RecipeOccasion): (meal: MealPlanMeal) => boolean {
  const used = new Set([...items, ...ingredientItems].map(({ mealId }) => mealId));
  return ({ id }) => used.has(id);
}
