import { memoizeByObject } from "../base/memo";
import type { RecipeOccasion } from "../plans/planRecords";
import { buildExcludedIngredientNames, isExcludedFood } from "../recipes/cookingExclusions";
import type { Exclusions } from "../recipes/exclusions";
import type { ShoppingListItem } from "./shoppingRecords";
import { listRecipeSources } from "./shoppingSources";

/**
 * Tells the rows that a recipe or plan asks for although the household, or that plan, excludes them. What somebody
 * typed, sent or lets refill is their own wish.
 */
export function createExclusionTest(
  { stockedIngredients, excludedIngredientIds }: Exclusions,
  plans: readonly RecipeOccasion[],
): (row: ShoppingListItem) => boolean {
  const ofHousehold = buildExcludedIngredientNames(stockedIngredients, excludedIngredientIds);
  const ofPlan = memoizeByObject(({ excludedIngredientIds: ids }: RecipeOccasion) =>
    buildExcludedIngredientNames(stockedIngredients, ids),
  );
  return (row) => {
    const reasons = [...listRecipeSources(row), ...(row.planningSources ?? [])];
    if (reasons.length === 0) return false;
    if (isExcludedFood(row, ofHousehold)) return true;
    const planIds = new Set(reasons.map(({ occasionId }) => occasionId));
    return plans.some((plan) => planIds.has(plan.id) && isExcludedFood(row, ofPlan(plan)));
  };
}
