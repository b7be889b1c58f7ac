import { memoizeByObject } from "../base/memo";
import { compareNames } from "../base/order";
import { keepUnchanged } from "../base/reuse";
import { STORAGE_KEYS } from "../storage/keys";
import { isObjectArray, readStoredValue } from "../storage/storedValues";
import { normalizeRecipeOccasion } from "./normalPlan";
import type { OccasionIngredientItem, RecipeOccasion } from "./planRecords";

/** The household's plans by name. An unreadable list counts as none, and stays as it is. */
export function readRecipeOccasions(): readonly RecipeOccasion[] {
  return normalizePlans(readStoredPlans().value);
}

/** The list as it is stored. */
export function readStoredPlans() {
  return readStoredValue<readonly object[]>(STORAGE_KEYS.recipeOccasions, NONE, { validate: isObjectArray });
}

const NONE: readonly object[] = [];

let latest: readonly RecipeOccasion[] = [];

/** What a change leaves alone stays the very object it was, and so does all that screens made of it. */
const normalizePlans = memoizeByObject((stored: readonly object[]): readonly RecipeOccasion[] => {
  const before = new Map(latest.map((plan) => [plan.id, plan]));
  const plans = stored.flatMap((plan) => normalizeRecipeOccasion(plan) ?? []);
  latest = plans.map((plan) => keepUnchanged(before.get(plan.id), plan)).sort((a, b) => compareNames(a.name, b.name));
  return latest;
});

export function readOccasionIngredients(plan: RecipeOccasion | undefined): readonly OccasionIngredientItem[] {
  return plan?.ingredientItems ?? NO_ITEMS;
}

const NO_ITEMS: readonly OccasionIngredientItem[] = [];

/** Whether a planned recipe was cooked. */
export function isCooked({ shoppingLink }: RecipeOccasion, occasionItemId: string): boolean {
  return shoppingLink?.fulfilledItemIds?.includes(occasionItemId) === true;
}
