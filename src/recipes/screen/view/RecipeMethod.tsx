import { ExternalLink } from "lucide-react";
import { SectionCard, SectionHeader, TextWithFractions } from "../../../shell/ui";
import { findInstructionGroupForStep, findInstructionGroupStartingAt } from "../../method/instructionGroups";
import { getMethodStepNumber } from "../../method/methodSteps";
import type { SavedRecipe } from "../../recipeRecords";

type RecipeMethodProps = {
  recipe: SavedRecipe;
  /** Leads from the heading to where the method was read or seen. */
  source: { readonly label: string; readonly open: () => void } | undefined;
};

export function RecipeMethod({ recipe: { instructions, instructionGroups }, source }: RecipeMethodProps) {
  return (
    <SectionCard>
      <SectionHeader
        title={
          source ? (
            <button
              type="button"
              className="pv-title-return"
              aria-label={source.label}
              title={source.label}
              onClick={source.open}
            >
              Method
              <ExternalLink />
            </button>
          ) : (
            "Method"
          )
        }
      />
      {instructions.length === 0 && <p>No written method found yet.</p>}
      <ol className="pv-method">
        {instructions.map((step, index) => {
          const heading = findInstructionGroupStartingAt(instructionGroups, instructions.length, index);
          const section = findInstructionGroupForStep(instructionGroups, instructions.length, index);
          const { number, text } = getMethodStepNumber(step, index, section?.startIndex);
          return (
            <li key={index}>
              {heading && <h3 className="pv-group-title">{heading.name}</h3>}
              <span className="pv-method-marker">{number}.</span>
              <p>
                <TextWithFractions text={text} />
              </p>
            </li>
          );
        })}
      </ol>
    </SectionCard>
  );
}
