import { Barcode } from "lucide-react";
import { SecondaryButton } from "../../../../shell/ui";
import type { SlipRow } from "../slipRecords";

type LabelStateProps = { row: SlipRow; onLabel: () => void };

/** Whether the product's label is saved, with the way to it. */
export function LabelState({ row, onLabel }: LabelStateProps) {
  const { productLabelEvidence: label, included, purchaseClass, matchTarget } = row;
  const isNeeded = included && purchaseClass === "food" && matchTarget !== "ignore";
  return (
    <div className="pv-review-label">
      <SecondaryButton className="pv-compact" onClick={onLabel}>
        <Barcode />
        Scan or choose product label
      </SecondaryButton>
      <small data-missing={isNeeded && !label ? "" : undefined}>
        {label
          ? [
              "Product saved for Stock Pantry",
              label.barcode ? `Barcode ${label.barcode}` : "Variable-weight label",
              label.packageQuantity && label.packageUnit && `${label.packageQuantity} ${label.packageUnit}`,
            ]
              .filter(Boolean)
              .join(" · ")
          : isNeeded
            ? "Required before this food item can be included in the confirmed receipt."
            : "Optional for purchases that will not be added to Pantry stock."}
      </small>
    </div>
  );
}
