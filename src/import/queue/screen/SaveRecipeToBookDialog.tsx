import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { ModalDialog, PrimaryButton, Refusal, SecondaryButton, useSaving } from "../../../shell/ui";
import { setAutomaticRecipeCaptureBook } from "../captureAnswers";
import { type AutomaticRecipeJob, nameJob } from "../recipeJob";
import { RecipeBookField, useRecipeBookChoice } from "./RecipeBookField";

type SaveRecipeToBookDialogProps = { job: AutomaticRecipeJob; onClose: () => void };

/** Asks for the book of a recipe that is ready, and saves it there. */
export function SaveRecipeToBookDialog({ job, onClose }: SaveRecipeToBookDialogProps) {
  const choice = useRecipeBookChoice(job);
  const [error, setError] = useState("");
  const [isSaving, save] = useSaving();
  const isLocked = isSaving || job.status === "queued" || job.status === "processing";

  const confirm = () =>
    save(
      () => setAutomaticRecipeCaptureBook(job.id, choice.bookId),
      (failure) =>
        setError(messageOf(failure, "The recipe could not be saved in that recipe book. Your capture is safe.")),
    );

  return (
    <ModalDialog
      open
      title="Save recipe"
      titleReturnsOnClick={false}
      closeDisabled={isLocked}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton disabled={isLocked} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton disabled={choice.bookId === ""} loading={isLocked} loadingLabel="Saving…" onClick={confirm}>
            Save
          </PrimaryButton>
        </>
      }
    >
      <h3>{nameJob(job)}</h3>
      <RecipeBookField jobId={job.id} choice={choice} disabled={isLocked} hasInitialFocus />
      {job.status === "waiting" && <p role="status">{job.message}</p>}
      <Refusal>{error}</Refusal>
    </ModalDialog>
  );
}
