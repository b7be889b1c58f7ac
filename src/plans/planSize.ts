import type { RecipeOccasion } from "./planRecords";

/** A plan travels as one record, which stays under 384 KB. The rest is for its shopping link and joined changes. */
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

/** The length of the plan once everything in it is cooked and used. */
function getFinalSize({ shoppingLink: _link, ...plan }: RecipeOccasion): number {
  const unused = plan.ingredientItems?.filter(({ consumedAt }) => !consumedAt) ?? [];
  const now = new TextEncoder().encode(JSON.stringify(plan)).length;
  return now + plan.items.length * COOKED_BYTES + unused.length * USED_BYTES;
}
