/*
 * Looks the chosen destination up afresh among the plans, then has the recipe added there, and
 * turns each outcome into a sentence that is either returned or thrown.
 */
import { addRecipeToOccasion, findPlannedRecipe } from "./itemEditing";
import { readRecipeOccasions } from "./recipeOccasions";

export interface PlanPlace {
  readonly occasionId: string;
  readonly mealId?: string | undefined;
}

interface Placement extends PlanPlace {
  readonly recipe: { readonly id: string; readonly title: string; readonly servings?: number | undefined };
  readonly servings: number;
}

/** Puts a recipe into a plan and says so, or that it is there already. Throws why it can't go there. */
export function addRecipeToPlan({ occasionId, recipe, servings, mealId }: Placement): string {
  const plan = readRecipeOccasions().find(({ id, isArchived }) => id === occasionId && !isArchived);
  if (!plan) throw new Error("That meal plan or occasion is no longer available. Choose a destination again.");
  // An occasion leaves this undefined, so a mealId given with one is ignored from here on.
  const meal = plan.kind === "meal-plan" ? plan.meals?.find(({ id }) => id === mealId) : undefined;
  if (plan.kind === "meal-plan" && !meal) throw new Error("That meal is no longer available. Choose a meal again.");
  if (findPlannedRecipe(plan, recipe.id, meal?.id)) return `${recipe.title} is already in ${plan.name}.`;
  const { status } = addRecipeToOccasion({ occasionId, recipe, servings, mealId: meal?.id });
  // The plans were read before this separate call, so its own status decides whether success may
  // be reported.
  if (status !== "added") throw new Error("That destination is no longer available. Choose a meal again.");
  return `${recipe.title} added to ${plan.name}.`;
}
