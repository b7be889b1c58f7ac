import { countOf } from "../../base/text";
import type { PantryItem } from "../../pantry/pantryRecords";
import { listExcludableIngredients } from "../../recipes/cookingExclusions";
import { type ChangeExclusions, ExclusionsPanel } from "../../recipes/screen/ExclusionsPanel";
import { ActionButtonSecondary } from "../../shell/ui";

export interface PlanExclusionsSource {
  /** Every ingredient that the household has stocked or added. */
  readonly stockedIngredients: readonly PantryItem[];
  /** What the household excludes everywhere. */
  readonly householdIds: readonly string[];
}

type PlanExclusionsProps = {
  source: PlanExclusionsSource;
  /** For what the selections hold. */
  about: string;
  excludedIds: readonly string[];
  onChange: ChangeExclusions;
  onClose: () => void;
};

/** What isn't eaten in one plan, beside what the household excludes everywhere. */
export function PlanExclusions({ source, about, ...panel }: PlanExclusionsProps) {
  return (
    <ExclusionsPanel
      {...panel}
      ingredients={listExcludableIngredients(source.stockedIngredients)}
      about={`${about} General Recipe exclusions also apply.`}
    />
  );
}

type ExcludeButtonProps = { count: number; isPressed?: boolean; onClick: () => void };

export function ExcludeButton({ count, isPressed, onClick }: ExcludeButtonProps) {
  return (
    <ActionButtonSecondary className="pv-compact" aria-pressed={isPressed} onClick={onClick}>
      <span>
        Exclude
        {count > 0 && (
          <span role="img" aria-label={countOf(count, "excluded ingredient")}>
            {" "}
            ({count})
          </span>
        )}
      </span>
    </ActionButtonSecondary>
  );
}
