import { countOf } from "../base/text";
import { COOK_DEDUCTION_KEYS, planCookDeduction } from "../cook/deduction/commitDeduction";
import type { CookDeductionOptions, CookDeductionResult } from "../cook/deduction/deductionRecords";
import { readPantryItems } from "../pantry/pantryReaders";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { writePlanned } from "../storage/plannedWrite";
import type { PlannedRecipeLink, RecipeOccasion } from "./planRecords";
import { changePlan, getLaterTime } from "./planStore";
import { isCooked, readRecipeOccasions } from "./recipeOccasions";
import {
  PLANNING_SHOPPING_KEYS,
  type PlanningShoppingResult,
  planPlanningShoppingWrites,
  planPlansChange,
  requireReadablePlans,
} from "./shopping/planShopping";

/** Puts what the plan still needs on the shopping list, and keeps it right from then on. */
export function linkPlanningOccasion(occasionId: string): PlanningShoppingResult {
  return writePlanned(PLANNING_SHOPPING_KEYS, () => {
    requireReadablePlans();
    const plans = readRecipeOccasions();
    const plan = plans.find(({ id }) => id === occasionId);
    if (!plan) throw new Error("This occasion or meal plan is no longer available.");
    const updatedAt = getLaterTime(plan.updatedAt);
    // What was let go before is asked for again.
    const { dismissedSources: _dismissed, ...link } = plan.shoppingLink ?? { active: true };
    const linked = { ...plan, updatedAt, shoppingLink: { ...link, active: true, updatedAt, linkedAt: updatedAt } };
    return planPlanningShoppingWrites(plans.map((other) => (other === plan ? linked : other)));
  });
}

/** Notes a planned recipe as cooked and leaves the stock alone. */
export function markPlanningRecipeFulfilled({ occasionId, occasionItemId }: PlannedRecipeLink) {
  return changePlan(occasionId, (plan) => {
    if (!plan.items.some(({ id }) => id === occasionItemId)) return "missing";
    return { status: "updated", plan: isCooked(plan, occasionItemId) ? plan : withCooked(plan, occasionItemId) };
  });
}

function withCooked(plan: RecipeOccasion, occasionItemId: string, updatedAt = getLaterTime(plan.updatedAt)) {
  const fulfilledItemIds = [...(plan.shoppingLink?.fulfilledItemIds ?? []), occasionItemId];
  return { ...plan, updatedAt, shoppingLink: { active: false, ...plan.shoppingLink, updatedAt, fulfilledItemIds } };
}

/**
 * Takes what a planned recipe used from the pantry, notes it as cooked and brings the shopping list in line, all at once.
 * Each planned recipe is cooked once, on however many devices it is finished.
 */
export function completePlanningRecipe(
  { occasionId, occasionItemId }: PlannedRecipeLink,
  recipe: SavedRecipe,
  servings: number,
  options: CookDeductionOptions = {},
): CookDeductionResult {
  const keys = [...new Set([...PLANNING_SHOPPING_KEYS, ...COOK_DEDUCTION_KEYS])];
  return writePlanned(keys, (): { result: CookDeductionResult; writes: ReturnType<typeof planPlansChange> } => {
    requireReadablePlans();
    const plans = readRecipeOccasions();
    const plan = plans.find(({ id }) => id === occasionId);
    const item = plan?.items.find(({ id }) => id === occasionItemId);
    if (!plan || item?.recipeId !== recipe.id) {
      throw new Error("This planned recipe changed. Reopen the plan before finishing cooking.");
    }
    if (isCooked(plan, occasionItemId)) {
      const nothing = { deductions: [], unsafeItems: [], shortages: [], pantryItems: readPantryItems().value };
      return { result: { ...nothing, alreadyCompleted: true }, writes: [] };
    }
    if (item.servings !== servings) {
      throw new Error(
        "The planned servings changed. Return to the meal plan, check its servings, and open Cook again. No Pantry stock was changed.",
      );
    }
    const sourceId = `planning-recipe:${encodeURIComponent(occasionId)}:${encodeURIComponent(occasionItemId)}`;
    const note = `${recipe.title} cooked for ${plan.name} at ${countOf(servings, "serving")}.`;
    const cookedRecipe = { recipe, servings, sourceId, excludedIngredientIds: plan.excludedIngredientIds };
    const { result, writes, ledger } = planCookDeduction(cookedRecipe, note, options);
    const cooked = withCooked(plan, occasionItemId);
    const after = plans.map((other) => (other === plan ? cooked : other));
    return {
      result,
      writes: [...writes, ...planPlansChange(plans, after, { pantryItems: result.pantryItems, ledger })],
    };
  }).result;
}
