import { memo, useRef, useState } from "react";
import { normalizeInstructionGroups } from "../../recipes/method/instructionGroups";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { TypedField } from "../../recipes/screen/editor/TypedField";
import { SectionCard, SectionHeader } from "../../shell/ui";
import type { EditReview } from "../editReview";
import { typeMethod } from "../review/reviewedRecipe";

type MethodCardProps = Pick<SavedRecipe, "instructions" | "instructionGroups"> & { edit: EditReview };

/** The method as one text, a step on each line, with the names of its sections. */
export const MethodCard = memo(function MethodCard({ instructions, instructionGroups, edit }: MethodCardProps) {
  // The field shows what was typed until it is left: a blank at the end of a line may have a word to come.
  const [typed, setTyped] = useState<string>();
  const before = useRef({ instructions, instructionGroups });
  const rename = (startIndex: number, name: string) =>
    edit((recipe) => ({
      ...recipe,
      instructionGroups: recipe.instructionGroups.map((group) =>
        group.startIndex === startIndex ? { ...group, name } : group,
      ),
    }));
  return (
    <SectionCard>
      <SectionHeader title="Cooking Method / Instructions" />
      <textarea
        className="pv-input pv-method-text"
        aria-label="Cooking Method / Instructions"
        value={typed ?? instructions.join("\n")}
        onFocus={() => {
          before.current = { instructions, instructionGroups };
        }}
        onBlur={() => setTyped(undefined)}
        onChange={({ target }) => {
          setTyped(target.value);
          edit((recipe) => typeMethod({ ...recipe, ...before.current }, target.value));
        }}
      />
      {instructionGroups.length > 0 && (
        <>
          <h3>Method sections</h3>
          {instructionGroups.map(({ name, startIndex }) => (
            <TypedField
              key={startIndex}
              label={`Section that starts at step ${startIndex + 1}`}
              value={name}
              onChange={(text) => rename(startIndex, text)}
              // A section that is left without a name is none.
              onBlurCapture={() =>
                edit((recipe) => ({
                  ...recipe,
                  instructionGroups: normalizeInstructionGroups(recipe.instructionGroups, recipe.instructions.length),
                }))
              }
            />
          ))}
        </>
      )}
    </SectionCard>
  );
});
