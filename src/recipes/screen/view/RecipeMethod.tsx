import { ExternalLink } from "lucide-react";
import { SectionCard, SectionHeader, TextWithFractions } from "../../../shell/ui";
import { findInstructionGroupStartingAt } from "../../method/instructionGroups";
import { numberMethodSteps } from "../../method/methodSteps";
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
        {numberMethodSteps(instructions, instructionGroups).map(({ number, text }, index) => {
          const heading = findInstructionGroupStartingAt(instructionGroups, instructions.length, index);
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
