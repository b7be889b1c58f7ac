import { messageOf } from "../../base/errors";
import type { RecipeOccasion } from "../../plans/planRecords";
import type { SavedRecipe } from "../recipeRecords";
import type { RecipeDeleteResult } from "../vault/deleteRecipe";

export const NEEDED_BY_UNREADABLE_PLAN =
  "A meal plan or occasion that could not be read needs this recipe, so it was kept.";

/** Why a recipe can't be deleted, where one of the plans holds it. Those that ended long ago do so, too. */
export function findDeletionObstacle(recipeId: string, plans: readonly RecipeOccasion[]): string | undefined {
  const holding = plans.filter(({ items }) => items.some((item) => item.recipeId === recipeId));
  return holding.length > 0 ? describeNeedingPlans(holding.map(({ name }) => name)) : undefined;
}

function describeNeedingPlans(names: readonly string[]): string {
  const plans = names.map((name) => `“${name}”`).join(", ");
  return `Remove this recipe from the ${names.length > 1 ? "plans" : "plan"} ${plans} before deleting it.`;
}

/** Deletes a recipe, and says what became of it. */
export async function deleteRecipe(
  { id }: SavedRecipe,
  remove: (id: string) => Promise<RecipeDeleteResult>,
): Promise<{ readonly isGone: boolean; readonly message: string }> {
  try {
    const result = await remove(id);
    if (result.status === "used-by-occasion") {
      return { isGone: false, message: describeNeedingPlans(result.occasionNames) };
    }
    if (result.status === "used-by-unreadable-plan") return { isGone: false, message: NEEDED_BY_UNREADABLE_PLAN };
    const isDeleted = result.status === "deleted";
    return {
      isGone: true,
      message: isDeleted
        ? "Recipe deleted from the recipe library."
        : "Recipe could not be found in the recipe library.",
    };
  } catch (error) {
    console.error("[Provendi] A recipe could not be deleted.", error);
    return { isGone: false, message: messageOf(error, "Recipe could not be deleted. Nothing was changed.") };
  }
}
