import type { FrameworkRecipe } from "../../recipes/recipeCards";
import { type ChipTone, StatusBadge } from "../../shell/ui";
import { isReadinessPending } from "./recipeTexts";

/** How many ingredients a recipe in a row lacks. */
export function RecipeListStatusBox({ recipe }: { recipe: FrameworkRecipe }) {
  const { availabilityFilter, missingCount } = recipe;
  if (isReadinessPending(recipe)) return null;
  if (availabilityFilter === "all") return <StatusBadge label="Review" tone="info" />;
  return <StatusBadge label={missingCount} tone={TONES[missingCount] ?? "danger"} />;
}

const TONES: readonly ChipTone[] = ["success", "warning", "warning", "warning"];
