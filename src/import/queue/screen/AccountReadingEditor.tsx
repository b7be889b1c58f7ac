import { useState } from "react";
import { LONGEST_RECIPE_TEXT } from "../../../ai/reading/recipeReading";
import { messageOf } from "../../../base/errors";
import type { SavedRecipe } from "../../../recipes/recipeRecords";
import { RecipeEditorDialog } from "../../../recipes/screen/editor/RecipeEditorDialog";
import { ModalDialog, Notice, PrimaryButton, SecondaryButton, TextAreaField, useSaving } from "../../../shell/ui";
import { readAccountText } from "../accountReading";
import { processAccountRecipeText, stageAccountRecipeDraft } from "../accountReview";
import type { AccountReading } from "../recipeJob";

type AccountReadingEditorProps = {
  jobId: string;
  part: "recipe" | "text";
  /** As it stood on the screen. */
  reading: AccountReading;
  onClose: () => void;
};

/** Where a reading is corrected: the recipe itself, or the text that it is made of. */
export function AccountReadingEditor({ jobId, part, reading, onClose }: AccountReadingEditorProps) {
  const [seen, setSeen] = useState(reading);
  if (part === "text") return <TextEditor jobId={jobId} seen={seen} onChange={setSeen} onClose={onClose} />;

  const keep = async (changed: SavedRecipe) => {
    try {
      const kept = await stageAccountRecipeDraft(jobId, seen, changed);
      setSeen(kept);
      const message = "Changes saved. Check the recipe, then choose Save.";
      return { message, result: { status: "updated", recipe: kept.recipe! } } as const;
    } catch (failure) {
      return { message: messageOf(failure, "Your changes could not be kept. They are still here.") };
    }
  };
  return <RecipeEditorDialog open isKept={false} recipe={seen.recipe ?? null} onSave={keep} onClose={onClose} />;
}

type TextEditorProps = {
  jobId: string;
  seen: AccountReading;
  onChange: (reading: AccountReading) => void;
  onClose: () => void;
};

function TextEditor({ jobId, seen, onChange, onClose }: TextEditorProps) {
  const [text, setText] = useState(() => readAccountText(seen));
  const [error, setError] = useState(seen.refusal ?? "");
  const [isSaving, save] = useSaving();
  const use = () =>
    save(
      async () => {
        const prepared = await processAccountRecipeText(jobId, seen, text);
        if (!prepared.refusal) return onClose();
        onChange(prepared);
        setError(`Your text is kept. ${prepared.refusal}`);
      },
      (failure) => setError(messageOf(failure, "Your text could not be prepared. The original reading is kept.")),
    );
  return (
    <ModalDialog
      open
      title="Edit recipe text"
      fitVisualViewport
      closeDisabled={isSaving}
      unsavedChanges={{
        active: text !== readAccountText(seen),
        title: "Discard text edits?",
        message: "Your changes to the recipe text have not been used. Discard them?",
        confirmLabel: "Discard changes",
      }}
      onClose={onClose}
      footer={({ requestClose }) => (
        <>
          <SecondaryButton disabled={isSaving} onClick={requestClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton
            disabled={text.trim() === ""}
            loading={isSaving}
            loadingLabel="Preparing your recipe…"
            onClick={use}
          >
            Use text
          </PrimaryButton>
        </>
      )}
    >
      <p>
        Correct only what needs changing. Your original photo and reading are kept.
        {seen.isEdited && " The recipe is made anew of this text, without the changes that you have made to it."}
      </p>
      {error && <Notice tone="danger">{error}</Notice>}
      <TextAreaField
        label="Recipe text"
        rows={16}
        maxLength={LONGEST_RECIPE_TEXT}
        disabled={isSaving}
        data-dialog-initial-focus=""
        value={text}
        onChange={setText}
      />
    </ModalDialog>
  );
}
