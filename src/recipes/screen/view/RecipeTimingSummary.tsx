import type { ReactNode } from "react";
import type { RecipeTiming } from "../../../parsing/parsedRecords";
import { formatDurationMinutes } from "../../recipeTimings";

type RecipeTimingSummaryProps = { timing: RecipeTiming | undefined; action?: ReactNode };

export function RecipeTimingSummary({ timing, action }: RecipeTimingSummaryProps) {
  const times = [
    ["Prep", timing?.prepMinutes],
    ["Cook", timing?.cookMinutes],
    ["Total", timing?.totalMinutes],
  ] as const;
  const known = times.filter(([, minutes]) => formatDurationMinutes(minutes));
  return (
    <div className="pv-toolbar">
      {known.length > 0 ? (
        <dl className="pv-timing pv-timing-row" aria-label="Recipe cooking times">
          {known.map(([label, minutes]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{formatDurationMinutes(minutes)}</dd>
            </div>
          ))}
        </dl>
      ) : (
        <p className="pv-body-muted pv-timing-row">Time not supplied</p>
      )}
      {action && <div className="pv-cluster">{action}</div>}
    </div>
  );
}
