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
  /** What may be done before that. */
  planningAction?: MainAction | undefined;
  action?: MainAction | undefined;
  /** Another way on, beside the main one. */
  quietAction?: MainAction | undefined;
  /** Something of it isn't eaten. */
  isExcluded?: boolean | undefined;
  /** Why the recipe can't be bought for here. */
  hint?: string | undefined;
  onSummaryClick?: (() => void) | undefined;
};

/** Whether the household can cook the recipe, and what to do next. */
export function MissingIngredientsBar(props: MissingIngredientsBarProps) {
  const { availability, planningAction, action, quietAction, isExcluded, hint, onSummaryClick } = props;
  return (
    <SectionCard>
      <div className="pv-toolbar">
        {availability && <Readiness {...availability} isExcluded={isExcluded} onShowMissing={onSummaryClick} />}
        {planningAction && (
          <SecondaryButton className="pv-compact pv-grow" loading={planningAction.isBusy} onClick={planningAction.run}>
            {planningAction.label}
          </SecondaryButton>
        )}
      </div>
      {(action || quietAction) && (
        <div className="pv-toolbar">
          {quietAction && (
            <SecondaryButton className="pv-grow" onClick={quietAction.run}>
              {quietAction.label}
            </SecondaryButton>
          )}
          {action && (
            <PrimaryButton
              className="pv-grow"
              loading={action.isBusy}
              loadingLabel="Updating shopping list"
              onClick={action.run}
            >
              {action.label}
            </PrimaryButton>
          )}
        </div>
      )}
      {hint && <p className="pv-body-muted">{hint}</p>}
    </SectionCard>
  );
}

function Readiness({
  missingFromPantryIngredients,
  insufficientStockIngredients,
  canMakeNow,
  statusLabel,
  isExcluded,
  onShowMissing,
}: RecipeMatchSummary & { isExcluded: boolean | undefined; onShowMissing: (() => void) | undefined }) {
  const count = missingFromPantryIngredients.length + insufficientStockIngredients.length;
  return (
    <>
      {count === 0 && (
        <p className={joinClasses("pv-grow", canMakeNow && !isExcluded ? "pv-success" : "pv-body-muted")}>
          {statusLabel}
        </p>
      )}
      <SecondaryButton
        className={joinClasses("pv-compact", count > 0 && "pv-grow")}
        disabled={count === 0 || !onShowMissing}
        onClick={onShowMissing}
      >
        {count > 0 ? `Missing (${count})` : "Missing"}
      </SecondaryButton>
    </>
  );
}
