import type { RecipeOccasion } from "./planRecords";
import { isLinkedPlan, isPast } from "./shopping/shoppingLink";

/**
 * Where to change what a linked plan asks for, to whoever wants to buy a planned recipe's missing ingredients. Nothing while
 * they may: the plan isn't linked, or its shopping is done with that day.
 */
export function getPlanningManagedShoppingMessage(
  plan: RecipeOccasion | undefined,
  recipeId: string,
  occasionItemId: string,
): string | undefined {
  const item = plan?.items.find(({ id }) => id === occasionItemId);
  if (!plan || item?.recipeId !== recipeId || !isLinkedPlan(plan) || isPast(plan, item)) return undefined;
  return plan.kind === "meal-plan"
    ? "Shopping is managed by this meal plan. Use Update Shop in Meal Planner."
    : "Shopping is managed by this occasion. Use Update Shop in Occasion.";
}
