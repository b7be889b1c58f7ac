import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { refuseMixedRows } from "../../../recipes/ingredients/typedLines";
import type { RecipeIngredient, SavedRecipe } from "../../../recipes/recipeRecords";
import { Notice, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { readAccountText } from "../accountReading";
import { saveReviewedAccountRecipeCapture, stageAccountRecipeDraft } from "../accountReview";
import type { AccountReading, AutomaticRecipeJob } from "../recipeJob";
import { ReadRecipe } from "./ReadRecipe";
import { RecipeBookField, useRecipeBookChoice } from "./RecipeBookField";
import { UnreadAmounts } from "./UnreadAmounts";

type AccountRecipeReviewProps = {
  job: AutomaticRecipeJob;
  reading: AccountReading;
  /** Its recipe, as it stands. */
  read: SavedRecipe;
  onEdit: (part: "recipe" | "text") => void;
};

/** Shows what one of the user's own AI accounts has read, to be corrected and saved. */
export function AccountRecipeReview({ job, reading, read, onEdit }: AccountRecipeReviewProps) {
  const choice = useRecipeBookChoice(job);
  const [error, setError] = useState("");
  const [isSaving, run] = useSaving();
  /** The rows whose amount the user has told, as nobody could read it. */
  const [answers, setAnswers] = useState<ReadonlyMap<number, RecipeIngredient>>(new Map());
  const isLocked = isSaving || job.status === "queued" || job.status === "processing";
  const ingredients = read.ingredients.map((row, at) => answers.get(at) ?? row);
  const recipe = { ...read, ingredients };
  const save = () => {
    const refusal = refuseMixedRows(ingredients);
    setError(refusal ?? "");
    if (refusal) return undefined;
    return run(
      async () => {
        const reviewed = answers.size > 0 ? await stageAccountRecipeDraft(job.id, reading, recipe) : reading;
        await saveReviewedAccountRecipeCapture(job.id, reviewed, choice.bookId);
      },
      (failure) => setError(messageOf(failure, "The recipe could not be saved. Your reading is kept.")),
    );
  };
  return (
    <>
      <ReadRecipe recipe={recipe} />
      <UnreadAmounts
        rows={read.ingredients}
        answers={answers}
        onAnswer={(at, row) => setAnswers(new Map(answers).set(at, row))}
      />
      <details className="pv-details">
        <summary>Extracted text</summary>
        <div className="pv-details-body">
          <p className="pv-original-text">{readAccountText(reading)}</p>
          <SecondaryButton className="pv-compact" disabled={isLocked} onClick={() => onEdit("text")}>
            Edit text
          </SecondaryButton>
        </div>
      </details>
      <RecipeBookField jobId={job.id} choice={choice} disabled={isLocked} />
      {error && <Notice tone="danger">{error}</Notice>}
      <div className="pv-cluster">
        <SecondaryButton disabled={isLocked} onClick={() => onEdit("recipe")}>
          Edit
        </SecondaryButton>
        <PrimaryButton
          disabled={choice.bookId === ""}
          loading={isLocked}
          loadingLabel="Saving your recipe…"
          onClick={save}
        >
          Save
        </PrimaryButton>
      </div>
    </>
  );
}
