/*
 * Renders a short error and a button for an ingredient row whose amount counts as unread, and
 * nothing for other rows; the button passes the changed row to the owner, since no state is kept
 * here.
 */
import { SecondaryButton } from "../../../shell/ui";
import { lacksReadAmount, withoutAmount } from "../../ingredients/unreadAmounts";
import type { RecipeIngredient } from "../../recipeRecords";

type UnreadAmountProps = {
  row: RecipeIngredient;
  onChange: (row: RecipeIngredient) => void;
};

/** Stands below the fields of an amount that nobody could read. */
export function UnreadAmount({ row, onChange }: UnreadAmountProps) {
  if (!lacksReadAmount(row)) return null;
  return (
    <div className="pv-cluster">
      <span className="pv-field-error">This amount could not be read.</span>
      <SecondaryButton className="pv-compact" onClick={() => onChange(withoutAmount(row))}>
        No amount needed
      </SecondaryButton>
    </div>
  );
}
