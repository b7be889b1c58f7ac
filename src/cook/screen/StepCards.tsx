import { ArrowLeft, ArrowRight } from "lucide-react";
import { type ReactNode, useMemo } from "react";
import type { RecipeIngredientDisplayRow } from "../../recipes/ingredients/ingredientLines";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { LineText } from "../../recipes/screen/view/RecipeIngredients";
import {
  AvailabilityChip,
  PrimaryButton,
  SecondaryButton,
  SectionCard,
  SectionHeader,
  SelectionActionBar,
  TextWithFractions,
} from "../../shell/ui";
import type { CookStep } from "../steps/cookSteps";
import { findStepIngredients } from "../steps/stepIngredients";

type StepCardsProps = {
  steps: readonly CookStep[];
  stepIndex: number;
  recipe: SavedRecipe;
  lines: readonly RecipeIngredientDisplayRow[];
  onShowStep: (index: number) => void;
  onShowIngredients: () => void;
  /** Stands below the step. */
  children?: ReactNode;
};

/** The step at hand, large enough to be read from a metre away, and what it needs. */
export function StepCards({ steps, stepIndex, recipe, lines, children, ...props }: StepCardsProps) {
  const { number, text, section } = steps[stepIndex]!;
  const position = stepIndex + 1;
  const used = useMemo(() => findStepIngredients(text, recipe.ingredients), [text, recipe]);
  return (
    <>
      <SectionCard>
        <SelectionActionBar inPlace>
          <SecondaryButton disabled={stepIndex === 0} onClick={() => props.onShowStep(stepIndex - 1)}>
            <ArrowLeft />
            Previous Step
          </SecondaryButton>
          <PrimaryButton disabled={position === steps.length} onClick={() => props.onShowStep(stepIndex + 1)}>
            Next Step
            <ArrowRight />
          </PrimaryButton>
        </SelectionActionBar>
        <SectionHeader
          title={
            <>
              Step {number}{" "}
              <span className="pv-body-muted">
                ({position} of {steps.length})
              </span>
            </>
          }
          subtitle={section}
          action={<AvailabilityChip label={`${Math.round((position / steps.length) * 100)}%`} tone="success" />}
        />
        <progress className="pv-progress" value={position} max={steps.length} aria-hidden="true" />
        <p className="pv-step-text" aria-live="polite">
          <TextWithFractions text={text} />
        </p>
        {children}
      </SectionCard>
      <SectionCard>
        <SectionHeader
          title="Ingredients in this step"
          action={
            <SecondaryButton className="pv-compact" onClick={props.onShowIngredients}>
              All ingredients
            </SecondaryButton>
          }
        />
        {used.length === 0 && <p className="pv-body-muted">No ingredient names appear in this instruction.</p>}
        <ul className="pv-ingredients">
          {used.map((index) => (
            <li key={index}>
              <p>
                <LineText row={lines[index]!} />
              </p>
            </li>
          ))}
        </ul>
      </SectionCard>
    </>
  );
}
