import { groupBy } from "../base/groups";
import { isFilledText } from "../base/guards";
import { getMealCellKey } from "./dateChange";
import { getOrderedMealtimes } from "./mealtimes";
import { countPlanDays, getPlanRange, listPlanDays } from "./planDates";
import { isValidPlanDate } from "./planGuards";
import {
  MAX_PLANNING_RANGE_DAYS,
  type MealPlanMeal,
  type OccasionIngredientItem,
  type OccasionRecipeItem,
  type RecipeOccasion,
} from "./planRecords";

/** One row of the timetable. */
export interface PlannedDay {
  readonly date: string;
  /** The meals of each column. One cell may hold several. */
  readonly cells: readonly (readonly MealPlanMeal[])[];
}

export interface Timetable {
  readonly columns: readonly string[];
  readonly days: readonly PlannedDay[];
  /** The plan is too long for all its days: only those with meals are shown. */
  readonly isExtended: boolean;
}

export function buildTimetable(plan: RecipeOccasion): Timetable {
  const meals = (plan.meals ?? []).filter(({ date, name }) => isValidPlanDate(date) && isFilledText(name));
  const columns = getOrderedMealtimes({ ...plan, meals });
  const cells = groupBy(meals, ({ date, name }) => getMealCellKey(date, name));
  const { start, end } = getPlanRange(plan);
  const length = start && end ? countPlanDays(start, end) : 0;
  const isExtended = length > MAX_PLANNING_RANGE_DAYS;
  const range = start && end && !isExtended ? listPlanDays(start, end) : [];
  const dates = [...new Set([...range, ...meals.map(({ date }) => date)])].sort();
  return {
    columns,
    isExtended,
    days: dates.map((date) => ({
      date,
      cells: columns.map((column) => cells.get(getMealCellKey(date, column)) ?? NO_MEALS),
    })),
  };
}

const NO_MEALS: readonly MealPlanMeal[] = [];

export interface PlannedItems {
  readonly recipes: readonly OccasionRecipeItem[];
  readonly ingredients: readonly OccasionIngredientItem[];
}

const NOTHING: PlannedItems = { recipes: [], ingredients: [] };

/** What stands in each meal; what stands in none is under the empty text. */
export function groupPlanItemsByMeal({ meals = [], items, ingredientItems = [] }: RecipeOccasion) {
  const known = new Set(meals.map(({ id }) => id));
  const mealOf = ({ mealId = "" }: { readonly mealId?: string }) => (known.has(mealId) ? mealId : "");
  const recipes = groupBy(items, mealOf);
  const ingredients = groupBy(ingredientItems, mealOf);
  return (mealId: string): PlannedItems =>
    recipes.has(mealId) || ingredients.has(mealId)
      ? { recipes: recipes.get(mealId) ?? [], ingredients: ingredients.get(mealId) ?? [] }
      : NOTHING;
}
