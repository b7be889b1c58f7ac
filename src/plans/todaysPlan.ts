import { getPlanRange } from "./planDates";
import type { OccasionRecipeItem, RecipeOccasion } from "./planRecords";

/** The plan that one comes for: the one that holds today, else the one viewed last. */
export function findPlanInUse(
  plans: readonly RecipeOccasion[],
  viewedId: string | undefined,
  today: string,
): RecipeOccasion | undefined {
  const current = plans.filter((plan) => {
    const { start = "", end = "" } = getPlanRange(plan);
    return !plan.isArchived && start <= today && today <= end;
  });
  return current.find(({ id }) => id === viewedId) ?? current[0] ?? plans.find(({ id }) => id === viewedId);
}

/** The recipes that meal plans have for today. */
export function listTodaysRecipes(plans: readonly RecipeOccasion[], today: string): OccasionRecipeItem[] {
  return plans.flatMap(({ isArchived, meals = [], items }) => {
    const ids = new Set(meals.filter(({ date }) => date === today).map(({ id }) => id));
    return isArchived ? [] : items.filter(({ mealId = "" }) => ids.has(mealId));
  });
}
