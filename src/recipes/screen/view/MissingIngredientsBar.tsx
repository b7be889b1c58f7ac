import { type ReactNode, useId } from "react";
import { joinClasses, PrimaryButton, SecondaryButton, SectionCard } from "../../../shell/ui";
import type { RecipeMatchSummary } from "../../availability/availabilityRecords";

/** The next thing to do with the recipe. */
export interface MainAction {
  readonly label: string;
  readonly run: () => void;
  readonly disabled?: boolean | undefined;
  readonly disabledReason?: string | undefined;
  readonly isBusy?: boolean | undefined;
}

type MissingIngredientsBarProps = {
  /** Nothing while the pantries can't be read. */
  availability: RecipeMatchSummary | undefined;
  /** Stands first in the bar, which is then a part of the card around it. */
  inlineHeading?: ReactNode;
  /** What may be done before that. */
  planningAction?: MainAction | undefined;
  action?: MainAction | undefined;
  onSummaryClick?: (() => void) | undefined;
};

/** Whether the household can cook the recipe, and what to do next. */
export function MissingIngredientsBar(props: MissingIngredientsBarProps) {
  const { availability, inlineHeading, planningAction, action, onSummaryClick } = props;
  const reasonId = useId();
  const Bar = inlineHeading ? "div" : SectionCard;
  return (
    <Bar>
      {inlineHeading}
      <div className="pv-toolbar">
        {availability && <Readiness {...availability} onShowMissing={onSummaryClick} />}
        {planningAction && (
          <SecondaryButton className="pv-plan-action" loading={planningAction.isBusy} onClick={planningAction.run}>
            {planningAction.label}
          </SecondaryButton>
        )}
        {action && (
          <PrimaryButton
            className="pv-grow"
            disabled={action.disabled}
            loading={action.isBusy}
            loadingLabel="Updating shopping list"
            aria-describedby={action.disabledReason && reasonId}
            onClick={action.run}
          >
            {action.label}
          </PrimaryButton>
        )}
      </div>
      {action?.disabledReason && (
        <p id={reasonId} className="pv-body-muted">
          {action.disabledReason}
        </p>
      )}
    </Bar>
  );
}

function Readiness({
  missingFromPantryIngredients,
  insufficientStockIngredients,
  canMakeNow,
  statusLabel,
  onShowMissing,
}: RecipeMatchSummary & { onShowMissing: (() => void) | undefined }) {
  const count = missingFromPantryIngredients.length + insufficientStockIngredients.length;
  return (
    <>
      {count === 0 && (
        <p className={joinClasses("pv-grow", canMakeNow ? "pv-success" : "pv-body-muted")}>{statusLabel}</p>
      )}
      <SecondaryButton
        className={count > 0 ? "pv-grow" : "pv-compact"}
        disabled={count === 0 || !onShowMissing}
        onClick={onShowMissing}
      >
        {count > 0 ? `Missing (${count})` : "Missing"}
      </SecondaryButton>
    </>
  );
}
