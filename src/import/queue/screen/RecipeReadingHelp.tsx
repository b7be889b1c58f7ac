import { useState } from "react";
import type { AutomaticRecipeRecognition } from "../../../ai/reading/recognizedRecipe";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { Notice, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { approveAutomaticRecipeReading, retryAutomaticRecipeCapture } from "../captureAnswers";
import type { AutomaticRecipeJob } from "../recipeJob";

type RecipeReadingHelpProps = { job: AutomaticRecipeJob; result: AutomaticRecipeRecognition };

/** Shows the reading on which the readers disagree, to be taken or read again. */
export function RecipeReadingHelp({ job, result: { answer } }: RecipeReadingHelpProps) {
  const [error, setError] = useState("");
  const [isSaving, save] = useSaving();
  const run = (work: (id: string) => Promise<void>) =>
    save(
      () => work(job.id),
      (failure) => setError(messageOf(failure, "This reading could not be changed. It is kept.")),
    );
  return (
    <>
      <p>AI readers disagree about the method or servings. Check this proposed reading once.</p>
      <div>
        <h3>{answer.recipeName}</h3>
        <p className="pv-body-muted">
          {answer.servings ? countOf(answer.servings, "serving") : "Servings not printed"}
        </p>
      </div>
      <ol className="pv-proposed-steps">
        {answer.instructions.map(({ text }) => (
          <li key={text}>{text}</li>
        ))}
      </ol>
      {job.text && (
        <details className="pv-details">
          <summary>See original recipe text</summary>
          <p className="pv-details-body pv-original-text">{job.text}</p>
        </details>
      )}
      {error && <Notice tone="danger">{error}</Notice>}
      <div className="pv-cluster">
        <SecondaryButton disabled={isSaving} onClick={() => run(retryAutomaticRecipeCapture)}>
          Ask AI again
        </SecondaryButton>
        <PrimaryButton loading={isSaving} onClick={() => run(approveAutomaticRecipeReading)}>
          Use this reading
        </PrimaryButton>
      </div>
    </>
  );
}
