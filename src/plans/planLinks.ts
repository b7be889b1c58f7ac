import { formatLocalIsoDate } from "../base/calendarDate";
import { countOf } from "../base/text";
import {
  COOK_DEDUCTION_KEYS,
  type CookedRecipe,
  planCookDeduction,
  planCookingSession,
} from "../cook/deduction/commitDeduction";
import type { CookDeductionOptions, CookDeductionResult } from "../cook/deduction/deductionRecords";
import { readPantryItems } from "../pantry/pantryReaders";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { writePlanned } from "../storage/plannedWrite";
import { getLaterTime, getPlanRange } from "./planDates";
import type { PlannedRecipeLink, RecipeOccasion } from "./planRecords";
import { changePlan } from "./planStore";
import { isCooked, readRecipeOccasions } from "./recipeOccasions";
import {
  PLANNING_SHOPPING_KEYS,
  type PlanningShoppingResult,
  planPlanningShoppingWrites,
  planPlansChange,
  requireReadablePlans,
} from "./shopping/planShopping";
import { forgetSettled, isWhollyPast, linkToShopping } from "./shopping/shoppingLink";
import { listTodaysRecipes } from "./todaysPlan";

const COOKING_KEYS = [...new Set([...PLANNING_SHOPPING_KEYS, ...COOK_DEDUCTION_KEYS])];

interface LinkedPlanResult extends PlanningShoppingResult {
  /** No day of the plan is left to shop for. */
  readonly isPast: boolean;
}

/**
 * Puts what the plan still needs on the shopping list, and keeps it right from then on. Nothing is bought for days that
 * are over, where it's known which day it is.
 */
export function linkPlanningOccasion(occasionId: string, today?: string): LinkedPlanResult {
  return writePlanned(PLANNING_SHOPPING_KEYS, () => {
    requireReadablePlans();
    const plans = readRecipeOccasions();
    const plan = plans.find(({ id }) => id === occasionId);
    if (!plan) throw new Error("This occasion or meal plan is no longer available.");
    const linked = linkToShopping(plan, today);
    const after = plans.map((other) => (other === plan ? linked : other));
    return { ...planPlanningShoppingWrites(after), isPast: isWhollyPast(plan, today) };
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
  const shoppingLink = { active: false, ...plan.shoppingLink, updatedAt, fulfilledItemIds };
  return forgetSettled({ ...plan, updatedAt, shoppingLink });
}

/** A planned dish that nobody has said to have cooked. */
interface TodaysDish extends PlannedRecipeLink {
  readonly planName: string;
}

/**
 * The dish that is cooked today when somebody cooks this recipe by itself: the first that is left of it in a meal of
 * today, or else in an occasion that holds today.
 */
function findTodaysDish(recipeId: string): TodaysDish | undefined {
  const today = formatLocalIsoDate();
  const plans = readRecipeOccasions().filter(({ isArchived }) => !isArchived);
  const isToday = (plan: RecipeOccasion) => {
    const { start = "", end = "" } = getPlanRange(plan);
    return plan.kind !== "meal-plan" && start <= today && today <= end;
  };
  const dishes = [
    ...plans.map((plan) => ({ plan, items: listTodaysRecipes([plan], today) })),
    ...plans.filter(isToday).map((plan) => ({ plan, items: plan.items })),
  ].flatMap(({ plan, items }) =>
    items
      .filter((item) => item.recipeId === recipeId && !isCooked(plan, item.id))
      .map(({ id }) => ({ occasionId: plan.id, occasionItemId: id, planName: plan.name })),
  );
  return dishes[0];
}

/** Notes that dish as cooked where nobody knows what was used, and gives the name of its plan. */
export function markTodaysDishCooked(recipeId: string): string | undefined {
  const dish = findTodaysDish(recipeId);
  if (!dish) return undefined;
  try {
    markPlanningRecipeFulfilled(dish);
    return dish.planName;
  } catch (error) {
    reportUnnotedDish(error);
    return undefined;
  }
}

/** Nobody asked for the plan: a damaged shopping list keeps no one from cooking. */
function reportUnnotedDish(error: unknown): void {
  console.error("[Provendi] A planned dish could not be noted as cooked.", error);
}

/**
 * Takes what was cooked out of the pantry. Where the recipe is planned for today, its dish is noted as cooked with the
 * same write, however many it was cooked for. Throws the sentence that refuses it, and has changed nothing then.
 */
export function completeCooking(cooked: CookedRecipe, options: CookDeductionOptions = {}): CookDeductionResult {
  return writePlanned(COOKING_KEYS, () => {
    const { result, writes, ledger } = planCookingSession(cooked, options);
    const dish = result.alreadyCompleted ? undefined : findTodaysDish(cooked.recipe.id);
    if (!dish) return { result, writes };
    const plans = readRecipeOccasions();
    const after = plans.map((plan) => (plan.id === dish.occasionId ? withCooked(plan, dish.occasionItemId) : plan));
    try {
      const planned = planPlansChange(plans, after, { pantryItems: result.pantryItems, ledger });
      return { result: { ...result, planName: dish.planName }, writes: [...writes, ...planned] };
    } catch (error) {
      reportUnnotedDish(error);
      return { result, writes };
    }
  }).result;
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
  return writePlanned(COOKING_KEYS, (): { result: CookDeductionResult; writes: ReturnType<typeof planPlansChange> } => {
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
      result: { ...result, planName: plan.name },
      writes: [...writes, ...planPlansChange(plans, after, { pantryItems: result.pantryItems, ledger })],
    };
  }).result;
}
