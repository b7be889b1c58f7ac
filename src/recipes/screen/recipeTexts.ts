import type { AvailabilityFilter } from "../availability/availabilityRecords";
import type { FrameworkRecipe } from "../recipeCards";

/** "Apple Pie" for the card "#012 Apple Pie". */
export function getRecipeTitleWithoutReference({ title }: Pick<FrameworkRecipe, "title">): string {
  return title.replace(/^#\d+\s*/, "").trim();
}

/** How far the recipe is from being cooked; nothing while that is still being worked out. */
export function getReadinessLabel(recipe: FrameworkRecipe): string | undefined {
  return isReadinessPending(recipe) ? undefined : READINESS_LABELS[recipe.availabilityFilter];
}

export function isReadinessPending({ statusLabel }: Pick<FrameworkRecipe, "statusLabel">): boolean {
  return statusLabel === "Calculating";
}

const READINESS_LABELS: Readonly<Record<AvailabilityFilter, string>> = {
  all: "Needs Review",
  ready: "Ready Now",
  "one-away": "1 Ingredient Away",
  "two-away": "2 Ingredients Away",
  "three-away": "3 Ingredients Away",
  "four-plus": "4+ Ingredients Away",
};
