import type { RecipeOccasion } from "./planRecords";

/** What people put into a plan. It travels as one record with its shopping link, which grows beside that. */
const MOST_BYTES = 368 * 1024;

/** What a recipe adds to its plan when it is cooked, and an ingredient when it is used. */
const COOKED_BYTES = 60;
const USED_BYTES = 300;

/** Throws where a change makes a plan longer than it can be shared. What is in a plan can always be cooked or removed. */
export function refuseTooLongPlan(before: RecipeOccasion | undefined, after: RecipeOccasion): void {
  const size = getFinalSize(after);
  if (size <= MOST_BYTES || (before && size <= getFinalSize(before))) return;
  throw new Error(
    "This plan would become too long to keep. Remove something from it, or put the rest into another plan. Nothing was changed.",
  );
}

/** Beyond 1.5 MB the household would refuse the plan with all its later changes. */
const MOST_BYTES_WITH_LINK = 1.4 * 1024 * 1024;

/** Throws where a plan has no room left to note what was taken off the shopping list. */
export function refuseTooLongLink({ name, ...plan }: RecipeOccasion): void {
  if (measure(plan) <= MOST_BYTES_WITH_LINK) return;
  throw new Error(
    `“${name}” is too long to keep more off the list. Remove something from it, or put the rest into another plan. Nothing was changed.`,
  );
}

const measure = (plan: object) => new TextEncoder().encode(JSON.stringify(plan)).length;

/** The length of the plan once everything in it is cooked and used. */
function getFinalSize({ shoppingLink: _link, ...plan }: RecipeOccasion): number {
  const unused = plan.ingredientItems?.filter(({ consumedAt }) => !consumedAt) ?? [];
  return measure(plan) + plan.items.length * COOKED_BYTES + unused.length * USED_BYTES;
}
