import { memo, useRef } from "react";
import { RecipeCard } from "../../shell/ui";
import { EXCLUDED_INGREDIENTS_MESSAGE } from "../exclusions";
import type { FrameworkRecipe } from "../recipeCards";
import { getReadinessLabel, getRecipeTitleWithoutReference } from "./recipeTexts";
import { useCardPicture } from "./useCardPicture";

interface RecipeListCardProps {
  readonly recipe: FrameworkRecipe;
  readonly onOpenRecipe: (id: string) => void;
  readonly showAvailabilityLabel?: boolean;
  readonly showCookingTime?: boolean;
  readonly showServings?: boolean;
  readonly showFavouriteMarker?: boolean;
  readonly costLabel?: string | undefined;
  /** What isn't eaten of it, in place of what its card says: a plan may exclude more. */
  readonly excludedIngredientNames?: readonly string[] | undefined;
}

/** A recipe as every list of recipes shows it. */
export const RecipeListCard = memo(function RecipeListCard({
  recipe,
  onOpenRecipe,
  showAvailabilityLabel = true,
  showCookingTime = true,
  showServings = true,
  showFavouriteMarker = true,
  costLabel,
  excludedIngredientNames = recipe.excludedIngredientNames ?? [],
}: RecipeListCardProps) {
  const frame = useRef<HTMLDivElement>(null);
  const picture = useCardPicture(frame, recipe);
  return (
    <div ref={frame}>
      <RecipeCard
        title={getRecipeTitleWithoutReference(recipe)}
        imageUrl={picture}
        availabilityLabel={showAvailabilityLabel ? getReadinessLabel(recipe) : undefined}
        timeLabel={showCookingTime && recipe.cookingTimeLabel}
        servingsLabel={showServings && (recipe.servingsLabel || "Servings not set")}
        costLabel={costLabel}
        showFavourite={showFavouriteMarker}
        exclusion={excludedIngredientNames.length > 0 ? EXCLUDED_INGREDIENTS_MESSAGE : undefined}
        onClick={() => onOpenRecipe(recipe.id)}
      />
    </div>
  );
});
