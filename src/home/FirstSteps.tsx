import { Check } from "lucide-react";
import { countOf } from "../base/text";
import { PrimaryButton, RecipePlaceholder, SecondaryButton, SectionCard, SectionHeader } from "../shell/ui";

type FirstStepsProps = {
  /** How many ingredients the household's own pantry holds. */
  ingredientCount: number;
  onAddIngredient: () => void;
  onAddRecipe: () => void;
};

/** What to do first in a new kitchen, one step after the other. */
export function FirstSteps({ ingredientCount, onAddIngredient, onAddRecipe }: FirstStepsProps) {
  const isStocked = ingredientCount > 0;
  return (
    <SectionCard className="pv-first-steps">
      <div className="pv-hero" aria-hidden="true">
        <RecipePlaceholder title="Your kitchen" />
      </div>
      <div className="pv-first-steps-text">
        <SectionHeader
          title="Your kitchen is ready"
          subtitle="Two small steps, and Home shows what you can cook tonight."
        />
        <ol className="pv-list">
          <li className="pv-row" aria-current={isStocked ? undefined : "step"}>
            <span className="pv-method-marker">{isStocked ? <Check role="img" aria-label="Done" /> : 1}</span>
            <span className="pv-row-text">
              <strong>Add one ingredient you really have</strong>
              <small>
                {isStocked
                  ? `${countOf(ingredientCount, "ingredient")} in Pantry. The more there are, the more recipes you find ready.`
                  : "Search for it in Pantry and enter how much there is."}
              </small>
            </span>
          </li>
          <li className="pv-row" aria-current={isStocked ? "step" : undefined}>
            <span className="pv-method-marker">2</span>
            <span className="pv-row-text">
              <strong>Add a recipe you love</strong>
              <small>Type it in, and see at once whether you have all it needs.</small>
            </span>
          </li>
        </ol>
        {isStocked ? (
          <>
            <PrimaryButton fullWidth onClick={onAddRecipe}>
              Add my first recipe
            </PrimaryButton>
            <SecondaryButton fullWidth onClick={onAddIngredient}>
              Add another ingredient
            </SecondaryButton>
          </>
        ) : (
          <PrimaryButton fullWidth onClick={onAddIngredient}>
            Add my first ingredient
          </PrimaryButton>
        )}
      </div>
    </SectionCard>
  );
}
