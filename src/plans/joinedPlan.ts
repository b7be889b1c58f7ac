import { groupBy } from "../base/groups";
import { compareCodeUnits } from "../base/order";
import { findUsedMeals, getMealCellKey } from "./dateChange";
import { normalizeRecipeOccasion } from "./normalPlan";
import type { RecipeOccasion } from "./planRecords";

/**
 * A plan that two people have changed without hearing of each other. One may have deleted the meal, or the day, that the
 * other has filled. Both may have planned the same for one dinner: nobody eats or buys it twice.
 */
export function settleJoinedPlan(payload: unknown): unknown {
  const plan = normalizeRecipeOccasion(payload);
  return plan ? withoutTwins(plan) : payload;
}

function withoutTwins(plan: RecipeOccasion): RecipeOccasion {
  const placeOf = ({ mealId = "" }: { readonly mealId?: string }) => (plan.kind === "meal-plan" ? mealId : "");
  const { meals, ingredientItems } = plan;
  const cooked = new Set(plan.shoppingLink?.fulfilledItemIds);
  return {
    ...plan,
    items: dropTwins(plan.items, {
      keyOf: (item) => JSON.stringify([item.recipeId, placeOf(item)]),
      isSettled: ({ id }) => cooked.has(id),
      amountOf: ({ servings }) => servings,
    }),
    ...(ingredientItems && {
      ingredientItems: dropTwins(ingredientItems, {
        keyOf: (item) => JSON.stringify([item.ingredientId, item.unit, placeOf(item)]),
        isSettled: ({ consumedAt }) => consumedAt !== undefined,
        amountOf: ({ quantity }) => quantity,
      }),
    }),
    ...(meals && {
      meals: dropTwins(meals, {
        keyOf: ({ date, name }) => getMealCellKey(date, name),
        isSettled: findUsedMeals(plan),
        // «Lunch» and «lunch» stand in one column, by the name that this has.
        amountOf: ({ name }) => Number(plan.mealtimes?.includes(name) ?? false),
      }),
    }),
  };
}

interface TwinRules<Entry> {
  readonly keyOf: (entry: Entry) => string;
  /** What was cooked, used or filled stays, however often it is there. */
  readonly isSettled: (entry: Entry) => boolean;
  /** Of all others the largest stays, and only where nothing is settled. */
  readonly amountOf: (entry: Entry) => number;
}

function dropTwins<Entry extends { readonly id: string }>(
  entries: readonly Entry[],
  { keyOf, isSettled, amountOf }: TwinRules<Entry>,
): readonly Entry[] {
  const groups = groupBy(entries, keyOf);
  if (groups.size === entries.length) return entries;
  const kept = new Set(
    [...groups.values()].flatMap((group) => {
      const settled = group.filter(isSettled);
      const [first] = group.toSorted((a, b) => amountOf(b) - amountOf(a) || compareCodeUnits(a.id, b.id));
      return settled.length > 0 ? settled : [first];
    }),
  );
  return entries.filter((entry) => kept.has(entry));
}
