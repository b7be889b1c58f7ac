/*
 * Reads the household's stored plans, completed and in order of name, and answers small questions
 * about a single plan.
 */
import { memoizeByObject } from "../base/memo";
import { compareNames } from "../base/order";
import { STORAGE_KEYS } from "../storage/keys";
import { storedList } from "../storage/storedList";
import { normalizeRecipeOccasion } from "./normalPlan";
import type { OccasionIngredientItem, RecipeOccasion } from "./planRecords";
import { isValidRecipeOccasion } from "./validPlan";

export const planList = storedList<RecipeOccasion>({
  key: STORAGE_KEYS.recipeOccasions,
  isRow: isValidRecipeOccasion,
  // The assertion relies on a valid plan always having a normal form.
  complete: (plan) => normalizeRecipeOccasion(plan)!,
});

/** The household's plans by name. An unreadable list counts as none, and stays as it is. */
export function readRecipeOccasions(): readonly RecipeOccasion[] {
  return sortByName(planList.read().value);
}

/**
 * `toSorted` leaves the stored list's own order alone, and the same list object gives the same
 * sorted array.
 */
const sortByName = memoizeByObject((plans: readonly RecipeOccasion[]) =>
  plans.toSorted((a, b) => compareNames(a.name, b.name)),
);

export function readOccasionIngredients(plan: RecipeOccasion | undefined): readonly OccasionIngredientItem[] {
  return plan?.ingredientItems ?? NO_ITEMS;
}

/**
 * Shared, so that plans without ingredients give the same array each time.
 */
const NO_ITEMS: readonly OccasionIngredientItem[] = [];

/** Whether a planned recipe was cooked. */
export function isCooked({ shoppingLink }: RecipeOccasion, occasionItemId: string): boolean {
  // Without a link or ids this is undefined, hence the comparison.
  return shoppingLink?.fulfilledItemIds?.includes(occasionItemId) === true;
}
