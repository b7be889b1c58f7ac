import { isPhotoOrVideoOnlyRecipe } from "../../recipes/books/holdingBooks";
import { formatDurationMinutes } from "../../recipes/recipeTimings";
import { useRecipePicture } from "../../recipes/screen/useRecipePicture";
import type { RecipeReading } from "../../recipes/screen/view/useReading";
import { formatRecipeServingsLabel } from "../../recipes/servings";
import { FirstLoadingImage, NumberInput, RecipePlaceholder, SecondaryButton, SectionCard } from "../../shell/ui";

type CookSummaryProps = {
  reading: RecipeReading;
  /** For as many as the plan says. */
  isPlanned: boolean;
  isStockUnknown: boolean | undefined;
  isMade: boolean;
  onServingsChange: (servings: number) => void;
  onShowMissing: () => void;
  onReturnToRecipes: () => void;
};

/** What is cooked, and for how many, in little room: the step comes first. */
export function CookSummary({ reading, isPlanned, ...props }: CookSummaryProps) {
  const { recipe, scaled } = reading;
  const picture = useRecipePicture(recipe);
  return (
    <SectionCard className="pv-cook-brief">
      <div className="pv-cook-dish">
        <span className="pv-thumb">
          <FirstLoadingImage
            candidates={picture ? [picture] : []}
            placeholder={<RecipePlaceholder title={recipe.title} />}
          />
        </span>
        <div>
          <button
            type="button"
            className="pv-title-return"
            aria-label={`Return to recipes from ${recipe.title}`}
            title={recipe.title}
            onClick={props.onReturnToRecipes}
          >
            <h2 className="pv-section-title">{recipe.title}</h2>
          </button>
          <p className="pv-card-subtitle">{describeTimes(reading)}</p>
        </div>
        {scaled.hasKnownServings && (
          <label className="pv-inline-field">
            {isPlanned ? "Planned servings" : "Servings"}
            <NumberInput
              className="pv-input pv-number-input"
              inputMode="numeric"
              min={1}
              disabled={isPlanned}
              title={isPlanned ? "Change servings in the meal plan before opening Cook." : undefined}
              value={scaled.desiredServings}
              onChange={(number) => props.onServingsChange(Math.max(1, Number(number) || 1))}
            />
          </label>
        )}
      </div>
      {!props.isStockUnknown && !props.isMade && <PantryCheck reading={reading} onShowMissing={props.onShowMissing} />}
    </SectionCard>
  );
}

/** The time that the whole dish takes, else what is known of it. Without servings, the recipe's own amounts are used. */
function describeTimes({ recipe, scaled }: RecipeReading): string {
  const { prepMinutes, cookMinutes, totalMinutes } = recipe.timing ?? {};
  const times: (readonly [string, number | undefined])[] = totalMinutes
    ? [["Total", totalMinutes]]
    : [
        ["Prep", prepMinutes],
        ["Cook", cookMinutes],
      ];
  return [
    ...times.flatMap(([label, minutes]) => {
      const duration = formatDurationMinutes(minutes);
      return duration ? `${label} ${duration}` : [];
    }),
    ...(scaled.hasKnownServings ? [] : [formatRecipeServingsLabel(recipe)]),
  ].join(" · ");
}

type PantryCheckProps = { reading: RecipeReading; onShowMissing: () => void };

/** Whether everything is there, as the recipe's own view has it. */
function PantryCheck({ reading, onShowMissing }: PantryCheckProps) {
  const { recipe, summary, missingCount } = reading;
  const lacking = [...summary.missingIngredients, ...summary.partialIngredients].map(({ name }) => name);
  if (lacking.length === 0 && !summary.hasStructuredIngredients && isPhotoOrVideoOnlyRecipe(recipe)) return null;
  const describe = () => {
    if (lacking.length > 0) return lacking.join(", ");
    if (!summary.hasStructuredIngredients) return "Recipe ingredients not added yet.";
    if (summary.canMakeNow) return <span className="pv-success">Ready Now. All ingredients are available.</span>;
    return summary.statusLabel;
  };
  return (
    <div className="pv-cook-pantry">
      <p>
        <strong>Pantry check</strong> {describe()}
      </p>
      {missingCount > 0 && (
        <SecondaryButton className="pv-compact" onClick={onShowMissing}>
          Missing ({missingCount})
        </SecondaryButton>
      )}
    </div>
  );
}
