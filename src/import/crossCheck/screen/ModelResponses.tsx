import { memo } from "react";
import type { RecipeCrossCheckResult } from "../runCrossCheck";

/** What each model came back with, for those who want to know. */
export const ModelResponses = memo(function ModelResponses({
  results,
}: {
  results: readonly RecipeCrossCheckResult[];
}) {
  return (
    <section className="pv-stack">
      <h3>Model responses and failures</h3>
      <div>
        {results.map((result, at) => (
          <details key={result.requestedModelId} className="pv-details">
            <summary>
              {at + 1}. {result.modelName} — {result.status === "success" ? "answer received" : "failed"}
            </summary>
            <div className="pv-details-body">
              {result.status === "failure" ? <p>{result.error}</p> : <Answer result={result} />}
            </div>
          </details>
        ))}
      </div>
    </section>
  );
});

function Answer({ result: { actualModelId, fieldWarnings = [], answer } }: { result: RecipeCrossCheckResult }) {
  return (
    <>
      <p className="pv-body-muted">Actual model: {actualModelId}</p>
      {fieldWarnings.length > 0 && <p>Usable fields were retained; warnings: {fieldWarnings.join(" ")}</p>}
      <pre className="pv-import-details">{JSON.stringify(answer, null, 2)}</pre>
    </>
  );
}
