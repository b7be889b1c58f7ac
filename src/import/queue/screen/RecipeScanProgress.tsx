import type { AutomaticRecipeJob } from "../recipeJob";
import { useSeconds } from "./useSeconds";

/** What is being done with the capture, and for how long. Only the first is read out. */
export function RecipeScanProgress({ job }: { job: AutomaticRecipeJob }) {
  const seconds = Math.max(0, Math.floor((useSeconds() - Date.parse(job.updatedAt)) / 1000));
  const waiting = job.result?.accepted ? "Waiting to save recipe…" : "Waiting to read recipe…";
  const label = job.status === "queued" ? waiting : job.message;
  return (
    <div className="pv-reading">
      <p className="pv-working" role="status">
        <span className="pv-button-spinner" aria-hidden="true" />
        {label}
      </p>
      <progress className="pv-progress" aria-label="Recipe scan progress" aria-valuetext={label} />
      <small>Time in this step: {seconds} seconds.</small>
    </div>
  );
}
