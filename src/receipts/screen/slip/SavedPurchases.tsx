import { currencyMinorUnitDigits, fromMinorUnits } from "../../../prices/currency";
import { SecondaryButton } from "../../../shell/ui";
import { describePurchase } from "../../purchases/stockSlipItem";
import type { SlipLine } from "../../slips/slipLines";
import { formatPrintedPrice } from "./printedPrice";

type SavedReceiptPurchasesListProps = {
  lines: readonly SlipLine[];
  pantries: readonly (readonly [id: string, name: string])[];
  /** Without a household, nothing is shared. */
  isShared: boolean;
  disabled: boolean;
  onUndo: (line: SlipLine) => void;
  /** An undone line can be stocked again, also as another food. */
  onStock: (line: SlipLine) => void;
};

/** What was stocked from a slip, each with its way back. */
export function SavedReceiptPurchasesList({ lines, pantries, isShared, ...props }: SavedReceiptPurchasesListProps) {
  return (
    <ul className="pv-list">
      {lines.map((line) => {
        const { facts, action, canonicalOrder } = line.purchase!;
        const { price, itemName, pantryId } = facts;
        const isStocked = action === "stock-target";
        const place = canonicalOrder ? "Shared with your household." : "Waiting to sync automatically.";
        return (
          <li key={line.item.id} className="pv-bought">
            <strong>{itemName}</strong>
            {price && (
              <span className="pv-quantity">
                {price.currency} {formatPaid(price)}
              </span>
            )}
            <small>
              {describePurchase(line.purchase!, pantries.find(([id]) => id === pantryId)?.[1])} {isShared && place}
            </small>
            <SecondaryButton
              className="pv-quiet pv-compact"
              aria-label={`${isStocked ? "Undo" : "Stock"} ${itemName}`}
              disabled={props.disabled}
              onClick={() => (isStocked ? props.onUndo : props.onStock)(line)}
            >
              {isStocked ? "Undo" : "Stock this item"}
            </SecondaryButton>
          </li>
        );
      })}
    </ul>
  );
}

function formatPaid({ lineTotalMinor, currency }: { readonly lineTotalMinor: number; readonly currency: string }) {
  return formatPrintedPrice(fromMinorUnits(lineTotalMinor, currencyMinorUnitDigits(currency)), currency);
}
