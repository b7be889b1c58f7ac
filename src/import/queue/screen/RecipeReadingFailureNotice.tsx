import { Notice } from "../../../shell/ui";
import type { AutomaticRecipeJob } from "../recipeJob";

/** Why a reading has stopped. */
export function RecipeReadingFailureNotice({ job }: { job: AutomaticRecipeJob }) {
  const { aiFailure, allowAi, message } = job;
  const details = aiFailure?.technicalDetails;
  return (
    <>
      <Notice tone={allowAi === false ? "info" : "warning"}>{message}</Notice>
      {details && details !== message && (
        <details className="pv-details">
          <summary>Technical details</summary>
          <p className="pv-details-body">{details}</p>
        </details>
      )}
    </>
  );
}
