import { Plus, Trash2 } from "lucide-react";
import { useId, useRef } from "react";
import { flushSync } from "react-dom";
import { FormSection, IconButton, SecondaryButton } from "../../../shell/ui";
import type { SectionedStep } from "../../method/instructionGroups";
import type { Removal } from "./editorProps";
import { removeStep } from "./recipeDraft";
import type { RecipeEditor } from "./useRecipeEditor";

type MethodFieldsProps = { editor: RecipeEditor; onRemove: (removal: Removal) => void };

/** The steps of the recipe, with the headings of its sections. */
export function MethodFields({ editor: { steps, editSteps }, onRemove }: MethodFieldsProps) {
  const id = useId();
  const list = useRef<HTMLOListElement>(null);
  const change = (index: number, part: Partial<SectionedStep>) =>
    editSteps(steps.with(index, { ...steps[index]!, ...part }));
  const add = () => {
    flushSync(() => editSteps([...steps, { text: "" }]));
    list.current?.lastElementChild?.querySelector("textarea")?.focus();
  };
  return (
    <FormSection title="Method">
      <ol ref={list} className="pv-recipe-rows">
        {steps.map(({ text, section }, index) => (
          <li key={index}>
            <label className="pv-heading-field">
              <span>Section heading (optional)</span>
              <input
                className="pv-input"
                aria-label={`Section heading (optional) of step ${index + 1}`}
                placeholder="For the sauce"
                value={section ?? ""}
                onChange={(event) => change(index, { section: event.target.value || undefined })}
              />
            </label>
            <div className="pv-step-field">
              <label htmlFor={`${id}-${index}`}>Step {index + 1}</label>
              <IconButton
                aria-label={`Remove step ${index + 1}`}
                title="Remove step"
                onClick={() =>
                  onRemove({
                    title: "Remove method step?",
                    message: `Remove step ${index + 1} from this recipe draft?`,
                    remove: () => editSteps(removeStep(steps, index)),
                  })
                }
              >
                <Trash2 />
              </IconButton>
              <textarea
                id={`${id}-${index}`}
                className="pv-input"
                name="step"
                value={text}
                onChange={(event) => change(index, { text: event.target.value })}
              />
            </div>
          </li>
        ))}
      </ol>
      <SecondaryButton className="pv-compact" onClick={add}>
        <Plus />
        Add step
      </SecondaryButton>
    </FormSection>
  );
}
