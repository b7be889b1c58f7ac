import { ExternalLink, Pencil } from "lucide-react";
import { RecipePlaceholder, SecondaryButton, SectionCard } from "../../../shell/ui";
import type { SavedRecipe } from "../../recipeRecords";
import { getOriginalRecipeSourceLink } from "../../recipeSource";
import { useRecipePicture } from "../useRecipePicture";
import { RecipeTimingSummary } from "./RecipeTimingSummary";

type RecipePictureProps = { recipe: SavedRecipe; onEdit?: (() => void) | undefined };

/** The recipe's picture with its times, and the way to where it came from. */
export function RecipePicture({ recipe, onEdit }: RecipePictureProps) {
  const picture = useRecipePicture(recipe);
  const source = getOriginalRecipeSourceLink(recipe);
  return (
    <SectionCard className="pv-picture-card">
      <div className="pv-hero">
        {picture ? (
          // biome-ignore lint/a11y/noRedundantAlt: the dish has its title, and this is its picture
          <img src={picture} alt={`Recipe image for ${recipe.title}`} />
        ) : (
          <RecipePlaceholder title={recipe.title} />
        )}
      </div>
      <RecipeTimingSummary
        timing={recipe.timing}
        action={
          <>
            {onEdit && (
              <SecondaryButton className="pv-compact" onClick={onEdit}>
                <Pencil />
                Edit
              </SecondaryButton>
            )}
            {source && (
              <a
                className="pv-action-button pv-action-button-secondary pv-compact"
                href={source.url}
                target="_blank"
                rel="noopener noreferrer"
                aria-label={source.title}
                title={source.title}
              >
                <ExternalLink />
                {source.menuLabel}
              </a>
            )}
          </>
        }
      />
    </SectionCard>
  );
}
