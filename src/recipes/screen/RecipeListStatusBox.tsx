import { ActionButtonSecondary, type ChipTone, StatusBadge } from "../../shell/ui";
import { getRecipeReviewIssues } from "../ingredients/reviewIssues";
import type { FrameworkRecipe } from "../recipeCards";
import { getRecipeTitleWithoutReference, isReadinessPending } from "./recipeTexts";

type RecipeListStatusBoxProps = { recipe: FrameworkRecipe; onReview: () => void };

/** How many ingredients a recipe in a row lacks, or what has to be looked at before anyone can tell. */
export function RecipeListStatusBox({ recipe, onReview }: RecipeListStatusBoxProps) {
  const { availabilityFilter, missingCount } = recipe;
  if (isReadinessPending(recipe)) return null;
  if (availabilityFilter !== "all") return <StatusBadge label={missingCount} tone={TONES[missingCount] ?? "danger"} />;
  const { needsReview, issueCount } = getRecipeReviewIssues(recipe.source);
  if (!needsReview) return <StatusBadge label="Review" tone="info" />;
  return (
    <ActionButtonSecondary
      className="pv-compact"
      aria-label={`Review ${issueCount} for ${getRecipeTitleWithoutReference(recipe)}`}
      onClick={onReview}
    >
      Review {issueCount}
    </ActionButtonSecondary>
  );
}

const TONES: readonly ChipTone[] = ["success", "warning", "warning", "warning"];
