import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { Notice, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { readAccountText } from "../accountReading";
import { saveReviewedAccountRecipeCapture } from "../accountReview";
import type { AccountReading, AutomaticRecipeJob } from "../recipeJob";
import { ReadRecipe } from "./ReadRecipe";
import { RecipeBookField, useRecipeBookChoice } from "./RecipeBookField";

type AccountRecipeReviewProps = {
  job: AutomaticRecipeJob;
  reading: AccountReading;
  onEdit: (part: "recipe" | "text") => void;
};

/** Shows what one of the user's own AI accounts has read, to be corrected and saved. */
export function AccountRecipeReview({ job, reading, onEdit }: AccountRecipeReviewProps) {
  const choice = useRecipeBookChoice(job);
  const [error, setError] = useState("");
  const [isSaving, run] = useSaving();
  const isLocked = isSaving || job.status === "queued" || job.status === "processing";
  const text = <p className="pv-original-text">{readAccountText(reading)}</p>;
  if (!reading.recipe) {
    return (
      <>
        <h3>Recipe text</h3>
        {text}
        <PrimaryButton disabled={isLocked} onClick={() => onEdit("text")}>
          Edit
        </PrimaryButton>
      </>
    );
  }

  const save = () => {
    setError("");
    return run(
      () => saveReviewedAccountRecipeCapture(job.id, reading, choice.bookId),
      (failure) => setError(messageOf(failure, "The recipe could not be saved. Your reading is kept.")),
    );
  };
  return (
    <>
      <ReadRecipe recipe={reading.recipe} />
      <details className="pv-details">
        <summary>Extracted text</summary>
        <div className="pv-details-body">
          {text}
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
