import { ArrowLeft, ArrowRight } from "lucide-react";
import { isPhotoOrVideoOnlyRecipe } from "../../recipes/books/holdingBooks";
import { useRecipePicture } from "../../recipes/screen/useRecipePicture";
import { type MainAction, MissingIngredientsBar } from "../../recipes/screen/view/MissingIngredientsBar";
import { RecipeTimingSummary } from "../../recipes/screen/view/RecipeTimingSummary";
import type { RecipeReading } from "../../recipes/screen/view/useReading";
import { formatRecipeServingsLabel } from "../../recipes/servings";
import { NumberInput, PrimaryButton, RecipePlaceholder, SecondaryButton, SectionCard } from "../../shell/ui";
import type { Finishing } from "./useFinishing";

type CookSummaryProps = {
  reading: RecipeReading;
  stepIndex: number;
  stepCount: number;
  finishLabel: string;
  finishing: Finishing;
  shopping: MainAction | undefined;
  /** For as many as the plan says. */
  isPlanned: boolean;
  isStockUnknown: boolean | undefined;
  onServingsChange: (servings: number) => void;
  onShowStep: (index: number) => void;
  onShowMissing: () => void;
  onReturnToRecipes: () => void;
};

/** What is cooked, for how many, and the way on from here. */
export function CookSummary({ reading, stepIndex, stepCount, finishing, ...props }: CookSummaryProps) {
  const { recipe, scaled } = reading;
  const picture = useRecipePicture(recipe);
  return (
    <div className="pv-cook-top">
      <SectionCard className="pv-cook-picture">
        {picture ? <img src={picture} alt="" /> : <RecipePlaceholder title={recipe.title} />}
      </SectionCard>
      <SectionCard>
        <div className="pv-cook-about">
          <button
            type="button"
            className="pv-title-return"
            aria-label={`Return to recipes from ${recipe.title}`}
            onClick={props.onReturnToRecipes}
          >
            <h2 className="pv-section-title">{recipe.title}</h2>
          </button>
          {scaled.hasKnownServings ? (
            <label className="pv-inline-field">
              {props.isPlanned ? "Planned servings" : "Servings"}{" "}
              <NumberInput
                className="pv-input pv-number-input"
                inputMode="numeric"
                min={1}
                disabled={props.isPlanned}
                title={props.isPlanned ? "Change servings in the meal plan before opening Cook." : undefined}
                value={scaled.desiredServings}
                onChange={(number) => props.onServingsChange(Math.max(1, Number(number) || 1))}
              />
            </label>
          ) : (
            <p>
              <strong>Original quantities</strong>{" "}
              <span className="pv-body-muted">{formatRecipeServingsLabel(recipe)}</span>
            </p>
          )}
        </div>
        {props.isPlanned && scaled.hasKnownServings && (
          <p className="pv-body-muted">Change servings in the meal plan.</p>
        )}
        <RecipeTimingSummary timing={recipe.timing} />
        {!props.isStockUnknown && (
          <PantryCheck reading={reading} shopping={props.shopping} onShowMissing={props.onShowMissing} />
        )}
        <div className="pv-selection-action-bar pv-bar-in-place">
          <SecondaryButton disabled={stepIndex === 0} onClick={() => props.onShowStep(stepIndex - 1)}>
            <ArrowLeft />
            Previous Step
          </SecondaryButton>
          <PrimaryButton disabled={stepIndex === stepCount - 1} onClick={() => props.onShowStep(stepIndex + 1)}>
            Next Step
            <ArrowRight />
          </PrimaryButton>
          <PrimaryButton
            disabled={finishing.isSaved}
            loading={finishing.isSaving}
            loadingLabel="Saving cooking…"
            onClick={() => finishing.finish()}
          >
            {finishing.isSaved ? "Cooking saved" : props.finishLabel}
          </PrimaryButton>
        </div>
      </SectionCard>
    </div>
  );
}

type PantryCheckProps = { reading: RecipeReading; shopping: MainAction | undefined; onShowMissing: () => void };

/** Whether everything is there, as the recipe's own view has it. */
function PantryCheck({ reading, shopping, onShowMissing }: PantryCheckProps) {
  const { recipe, summary } = reading;
  const heading = <strong>Pantry check</strong>;
  const lacking = [...summary.missingIngredients, ...summary.partialIngredients].map(({ name }) => name);
  if (lacking.length > 0) {
    const names = lacking.slice(0, 3).join(", ");
    return (
      <MissingIngredientsBar
        availability={summary}
        inlineHeading={
          <p>
            {heading} {lacking.length > 3 ? `${names} + ${lacking.length - 3} more` : names}
          </p>
        }
        action={shopping}
        onSummaryClick={onShowMissing}
      />
    );
  }
  if (!summary.hasStructuredIngredients) {
    return isPhotoOrVideoOnlyRecipe(recipe) ? null : (
      <p>
        {heading} <span className="pv-body-muted">Recipe ingredients not added yet.</span>
      </p>
    );
  }
  return (
    <p>
      {heading}{" "}
      {summary.canMakeNow ? (
        <span className="pv-success">Ready Now. All ingredients are available.</span>
      ) : (
        summary.statusLabel
      )}
    </p>
  );
}
