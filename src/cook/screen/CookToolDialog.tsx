import { groupBy } from "../../base/groups";
import type { RecipeIngredientDisplayRow } from "../../recipes/ingredients/ingredientLines";
import { IngredientLine } from "../../recipes/screen/view/RecipeIngredients";
import type { RecipeReading } from "../../recipes/screen/view/useReading";
import { ModalDialog, SecondaryButton, TextWithFractions } from "../../shell/ui";
import type { CookStep } from "../steps/cookSteps";

export type CookTool = "Ingredients" | "Steps / Method" | "Chef Notes";

type CookToolDialogProps = {
  tool: CookTool;
  /** An ingredient lies over it, and leads back to it. */
  suspended: boolean;
  reading: RecipeReading;
  lines: readonly RecipeIngredientDisplayRow[];
  steps: readonly CookStep[];
  stepIndex: number;
  /** The plan that the dish is cooked for, and what was written there. */
  plannedNotes: { readonly planName: string; readonly text: string } | undefined;
  onShowStep: (index: number) => void;
  onOpenPantryItem: (id: string) => void;
  onClose: () => void;
};

/** The whole recipe beside the step at hand. */
export function CookToolDialog({ tool, suspended, onClose, ...props }: CookToolDialogProps) {
  return (
    <ModalDialog
      open
      suspended={suspended}
      title={tool}
      onClose={onClose}
      footer={<SecondaryButton onClick={onClose}>Close</SecondaryButton>}
    >
      {tool === "Ingredients" && <Ingredients {...props} />}
      {tool === "Steps / Method" && <Steps {...props} />}
      {tool === "Chef Notes" && <Notes {...props} />}
    </ModalDialog>
  );
}

type ToolProps = Omit<CookToolDialogProps, "tool" | "suspended" | "onClose">;

function Notes({ reading, plannedNotes }: ToolProps) {
  const own = reading.recipe.notes.trim();
  return (
    <>
      {plannedNotes && (
        <section>
          <h3 className="pv-group-title">{plannedNotes.planName}</h3>
          <p className="pv-chef-notes">
            <TextWithFractions text={plannedNotes.text} />
          </p>
        </section>
      )}
      {(own || !plannedNotes) && (
        <p className="pv-chef-notes">
          <TextWithFractions text={own || "No chef notes are saved for this recipe."} />
        </p>
      )}
    </>
  );
}

function Ingredients({ reading, lines, onOpenPantryItem }: ToolProps) {
  if (lines.length === 0) return <p>No ingredients are saved for this recipe.</p>;
  const groups = groupBy(lines, ({ component }) => component || "Main ingredients");
  return [...groups].map(([name, rows]) => (
    <section key={name}>
      <h3 className="pv-group-title">{name}</h3>
      <ul className="pv-ingredients">
        {rows.map((row) => (
          <li key={row.sourceIndex}>
            <IngredientLine row={row} snapshot={reading.snapshot} onOpenPantryItem={onOpenPantryItem} />
          </li>
        ))}
      </ul>
    </section>
  ));
}

function Steps({ steps, stepIndex, onShowStep }: ToolProps) {
  return (
    <ol className="pv-cook-steps">
      {steps.map(({ marker, text, section, startsSection }, index) => (
        <li key={index}>
          {startsSection && <h3 className="pv-group-title">{section}</h3>}
          <button
            type="button"
            aria-current={index === stepIndex ? "step" : undefined}
            onClick={() => onShowStep(index)}
          >
            <span className="pv-method-marker">{marker}</span>
            <span>
              <TextWithFractions text={text} />
            </span>
          </button>
        </li>
      ))}
    </ol>
  );
}
