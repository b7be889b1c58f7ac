import type { RecipeOccasion } from "./planRecords";

/** Whether the plan keeps rows on the shopping list. */
export function isLinkedPlan({ shoppingLink, isArchived }: RecipeOccasion): boolean {
  return shoppingLink?.active === true && !isArchived;
}

/** Where to change what a linked plan asks for. */
export function describeManagedShopping({ kind }: RecipeOccasion): string {
  return kind === "meal-plan"
    ? "Shopping is managed by this meal plan. Use Update Shop in Meal Planner."
    : "Shopping is managed by this occasion. Use Update Shop in Occasion.";
}

/** The same for a planned recipe whose missing ingredients somebody wants to buy; nothing while they may. */
export function getPlanningManagedShoppingMessage(
  plan: RecipeOccasion | undefined,
  recipeId: string,
  occasionItemId: string,
): string | undefined {
  const isPlanned = plan?.items.some((item) => item.id === occasionItemId && item.recipeId === recipeId);
  return plan && isPlanned && isLinkedPlan(plan) ? describeManagedShopping(plan) : undefined;
}
