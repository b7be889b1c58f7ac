import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { Notice, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { WhichRecipe } from "../../screen/WhichRecipe";
import { findRecipesToChoose, readAccountText } from "../accountReading";
import { chooseAccountRecipe } from "../accountReview";
import { type AccountReading, type AutomaticRecipeJob, hasNoRecipe } from "../recipeJob";
import { RetryReading } from "./RetryReading";

type AccountTextReviewProps = {
  job: AutomaticRecipeJob;
  reading: AccountReading;
  isRetrying: boolean;
  onRetry: () => void;
  onEdit: () => void;
};

/** A text that one of the user's own AI accounts has returned, and no recipe yet. */
export function AccountTextReview({ job, reading, isRetrying, onRetry, onEdit }: AccountTextReviewProps) {
  const [error, setError] = useState("");
  const [isChoosing, run] = useSaving();
  const isLocked = isChoosing || job.status === "queued" || job.status === "processing";
  const recipes = findRecipesToChoose(reading);
  const choose = (title: string) =>
    run(
      () => chooseAccountRecipe(job.id, reading, title),
      (failure) => setError(messageOf(failure, "The recipe could not be prepared. Its text is kept.")),
    );
  return (
    <>
      {recipes.length > 0 && <WhichRecipe recipes={recipes} disabled={isLocked} onChoose={choose} />}
      {error && <Notice tone="danger">{error}</Notice>}
      <h3>Recipe text</h3>
      <p className="pv-original-text">{readAccountText(reading)}</p>
      {reading.refusal && <p className="pv-body-muted">{reading.refusal}</p>}
      {hasNoRecipe(reading) && !isLocked ? (
        <RetryReading job={job} isRetrying={isRetrying} onRetry={onRetry}>
          <SecondaryButton onClick={onEdit}>Edit</SecondaryButton>
        </RetryReading>
      ) : (
        <PrimaryButton disabled={isLocked} onClick={onEdit}>
          Edit
        </PrimaryButton>
      )}
    </>
  );
}
