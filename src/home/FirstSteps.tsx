import { Check } from "lucide-react";
import type { ReactNode } from "react";
import { countOf } from "../base/text";
import type { ImportWay } from "../import/importWays";
import { PrimaryButton, RecipePlaceholder, SecondaryButton, SectionCard, SectionHeader } from "../shell/ui";

type FirstStepsProps = {
  /** How many ingredients the household's own pantry holds. */
  ingredientCount: number;
  /** Leads to all other work in the kitchen. */
  action?: ReactNode;
  onAddIngredient: () => void;
  onScanPackage: (() => void) | undefined;
  onAddRecipe: () => void;
  onImportRecipe: ((way: ImportWay) => void) | undefined;
};

/** What to do first in a new kitchen, one step after the other. */
export function FirstSteps({ ingredientCount, action, onAddIngredient, ...props }: FirstStepsProps) {
  const { onScanPackage, onAddRecipe, onImportRecipe } = props;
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
          action={action}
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
              <strong>Save your first recipe from the web</strong>
              <small>Find one you like and paste its link. You see at once whether you have all it needs.</small>
            </span>
          </li>
        </ol>
        {isStocked ? (
          <>
            {onImportRecipe && (
              <>
                <PrimaryButton fullWidth onClick={() => onImportRecipe("web-search")}>
                  Find a recipe on the web
                </PrimaryButton>
                <SecondaryButton fullWidth onClick={() => onImportRecipe("recipe-url")}>
                  Paste a recipe link instead
                </SecondaryButton>
              </>
            )}
            <div className="pv-cluster">
              <button type="button" className="pv-link-button" onClick={onAddRecipe}>
                Other ways to add a recipe
              </button>
              <button type="button" className="pv-link-button" onClick={onAddIngredient}>
                Add another pantry ingredient
              </button>
            </div>
          </>
        ) : (
          <>
            <PrimaryButton fullWidth onClick={onAddIngredient}>
              Add my first ingredient
            </PrimaryButton>
            {onScanPackage && (
              <div className="pv-cluster">
                <button type="button" className="pv-link-button" onClick={onScanPackage}>
                  Scan a package
                </button>
              </div>
            )}
          </>
        )}
      </div>
    </SectionCard>
  );
}
