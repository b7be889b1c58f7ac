import { createPrefixedId } from "../base/ids";
import { isSameValue } from "../base/sameValue";
import { collapseSpaces } from "../base/text";
import { createMeals, findUsedMeals } from "./dateChange";
import { getOrderedMealtimes } from "./mealtimes";
import { countPlanDays, getPlanRange, listPlanDays } from "./planDates";
import { getMealtimeKey, isValidPlanDate } from "./planGuards";
import { MAX_PLANNING_RANGE_DAYS, type MealPlanMeal, type RecipeOccasion } from "./planRecords";
import { changePlan } from "./planStore";

export type MealtimeChange =
  /** Absent stands for the usual place, null for the first column. */
  | { readonly kind: "add"; readonly name: string; readonly afterMealtime?: string | null }
  | { readonly kind: "rename"; readonly name: string; readonly previousName: string }
  | { readonly kind: "remove"; readonly name: string };

export type MealtimeRefusal =
  "missing" | "empty" | "missing-mealtime" | "duplicate" | "range-too-long" | "invalid-date" | "not-empty";

interface MealtimeEdit {
  readonly occasionId: string;
  readonly change: MealtimeChange;
}

/** Adds, renames or removes a column of the timetable. */
export function updateMealPlanMealtime({ occasionId, change }: MealtimeEdit) {
  return changePlan(occasionId, (plan) => {
    if (plan.kind !== "meal-plan") return "missing";
    const changed = changeMealtimes(plan, { ...change, name: collapseSpaces(change.name) });
    return typeof changed === "string" ? changed : { status: "updated", plan: changed };
  });
}

function changeMealtimes(plan: RecipeOccasion, change: MealtimeChange): RecipeOccasion | MealtimeRefusal {
  const { name } = change;
  const columns = getOrderedMealtimes(plan);
  const indexOf = (mealtime: string) =>
    columns.findIndex((column) => getMealtimeKey(column) === getMealtimeKey(mealtime));
  if (name === "") return "empty";
  const at = indexOf(change.kind === "rename" ? change.previousName : name);
  if (change.kind !== "add" && at < 0) return "missing-mealtime";
  if (change.kind !== "remove" && indexOf(name) >= 0 && indexOf(name) !== (change.kind === "add" ? -1 : at)) {
    return "duplicate";
  }
  const declared = new Set((plan.mealtimes ?? plan.mealNames ?? []).map(getMealtimeKey));
  const isColumn = ({ name: mealtime }: MealPlanMeal) =>
    at >= 0 && getMealtimeKey(mealtime) === getMealtimeKey(columns[at]!);

  switch (change.kind) {
    case "add": {
      const place = findPlace(plan, change.afterMealtime, columns.length, declared.size, indexOf);
      if (place < 0) return "missing-mealtime";
      const days = listDaysToFill(plan);
      if (typeof days === "string") return days;
      const meals = [...(plan.meals ?? []), ...createMeals(days, [name])];
      return withColumns({ ...plan, meals }, columns.toSpliced(place, 0, name), declared.add(getMealtimeKey(name)));
    }
    case "rename": {
      const renamed = new Set(plan.meals?.filter(isColumn).map(({ id }) => id));
      if (declared.delete(getMealtimeKey(columns[at]!))) declared.add(getMealtimeKey(name));
      return withColumns(renameMeals(plan, renamed, name), columns.with(at, name), declared);
    }
    case "remove": {
      const isUsed = findUsedMeals(plan);
      if (plan.meals?.some((meal) => isColumn(meal) && isUsed(meal))) return "not-empty";
      const meals = plan.meals?.filter((meal) => !isColumn(meal)) ?? [];
      return withColumns({ ...plan, meals }, columns.toSpliced(at, 1), declared);
    }
  }
}

/** Where a new column goes, or -1 where the one before it is gone. */
function findPlace(
  plan: RecipeOccasion,
  after: string | null | undefined,
  columnCount: number,
  declaredCount: number,
  indexOf: (mealtime: string) => number,
): number {
  if (after === undefined) return plan.mealtimeOrder ? columnCount : declaredCount;
  if (after === null) return 0;
  return indexOf(after) < 0 ? -1 : indexOf(after) + 1;
}

function listDaysToFill(plan: RecipeOccasion): string[] | MealtimeRefusal {
  const { start, end } = getPlanRange(plan);
  if (start && end) {
    return countPlanDays(start, end) > MAX_PLANNING_RANGE_DAYS ? "range-too-long" : listPlanDays(start, end);
  }
  const days = [...new Set((plan.meals ?? []).map(({ date }) => date))].sort();
  return days.length > 0 ? days : "invalid-date";
}

/** The plan with its columns in this order. It keeps an order of its own only where they wouldn't stand so by themselves. */
function withColumns(
  { mealNames: _names, mealtimeOrder: _order, ...plan }: RecipeOccasion,
  columns: readonly string[],
  declared: ReadonlySet<string>,
): RecipeOccasion {
  const changed = { ...plan, mealtimes: columns.filter((column) => declared.has(getMealtimeKey(column))) };
  return isSameValue(getOrderedMealtimes(changed), columns) ? changed : { ...changed, mealtimeOrder: columns };
}

function renameMeals(plan: RecipeOccasion, mealIds: ReadonlySet<string>, name: string): RecipeOccasion {
  const { meals = [], ingredientItems } = plan;
  return {
    ...plan,
    meals: meals.map((meal) => (mealIds.has(meal.id) ? { ...meal, name } : meal)),
    ...(ingredientItems && {
      ingredientItems: ingredientItems.map((item) =>
        item.mealId && mealIds.has(item.mealId) ? { ...item, mealName: name } : item,
      ),
    }),
  };
}

interface MealEdit {
  readonly occasionId: string;
  readonly mealId: string;
}

/** Adds a meal to one day. A name that is no column yet becomes the last one. */
export function addMealPlanMeal(request: {
  readonly occasionId: string;
  readonly date: string;
  readonly name: string;
}) {
  return changePlan(request.occasionId, (plan) => {
    if (plan.kind !== "meal-plan") return "missing";
    const [name, date] = [collapseSpaces(request.name), request.date.trim()];
    if (name === "") return "empty";
    const { startDate = date, endDate = date, meals = [] } = plan;
    if (!isValidPlanDate(date) || date < startDate || date > endDate) return "invalid-date";
    if (isMealNameTaken(meals, date, name)) return "duplicate";
    const meal: MealPlanMeal = { id: createPrefixedId("meal-plan-meal"), date, name };
    return { status: "added", plan: { ...plan, meals: [...meals, meal] }, meal };
  });
}

export function updateMealPlanMeal({ occasionId, mealId, ...request }: MealEdit & { readonly name: string }) {
  return changePlan(occasionId, (plan) => {
    const name = collapseSpaces(request.name);
    const meal = plan.meals?.find(({ id }) => id === mealId);
    if (plan.kind !== "meal-plan") return "missing";
    if (!meal) return "missing-meal";
    if (name === "") return "empty";
    const others = plan.meals!.filter((other) => other !== meal);
    if (isMealNameTaken(others, meal.date, name)) return "duplicate";
    return { status: "updated", plan: renameMeals(plan, new Set([mealId]), name) };
  });
}

export function deleteMealPlanMeal({ occasionId, mealId }: MealEdit) {
  return changePlan(occasionId, (plan) => {
    const meal = plan.meals?.find(({ id }) => id === mealId);
    if (plan.kind !== "meal-plan") return "missing";
    if (!meal) return "missing-meal";
    if (findUsedMeals(plan)(meal)) return "not-empty";
    return { status: "deleted", plan: { ...plan, meals: plan.meals!.filter((other) => other !== meal) } };
  });
}

function isMealNameTaken(meals: readonly MealPlanMeal[], date: string, name: string): boolean {
  return meals.some((meal) => meal.date === date && meal.name.toLowerCase() === name.toLowerCase());
}
