import { SectionCard, SectionHeader, TextWithFractions } from "../../../shell/ui";
import { findInstructionGroupForStep, findInstructionGroupStartingAt } from "../../method/instructionGroups";
import { getMethodStepNumber } from "../../method/methodSteps";
import type { SavedRecipe } from "../../recipeRecords";

export function RecipeMethod({ recipe: { instructions, instructionGroups } }: { recipe: SavedRecipe }) {
  return (
    <SectionCard>
      <SectionHeader title="Method" />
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
