import { Trash2 } from "lucide-react";
import { type ReactNode, useId } from "react";
import { keepAmountsWhole } from "../../base/text";
import { IconButton } from "./buttons";
import { AvailabilityChip } from "./chips";
import { joinClasses } from "./classes";

type ShoppingListRowProps = {
  name: string;
  quantityLabel?: ReactNode;
  packageRecommendationLabel?: ReactNode;
  checked?: boolean;
  /** A recipe asks for it, and it isn't eaten here. */
  isExcluded?: boolean | undefined;
  note?: ReactNode;
  detailNote?: ReactNode;
  /** Tells it from other rows of its name, for those who don't see where it stands. */
  place?: string | undefined;
  /** No while the list is being planned: nothing can be ticked off yet. */
  showPurchaseProgress?: boolean;
  onOpen: () => void;
  onCheckedChange: (checked: boolean) => void;
  onRemove?: () => void;
};

export function ShoppingListRow({
  name,
  quantityLabel,
  packageRecommendationLabel,
  checked,
  isExcluded,
  note,
  detailNote,
  place,
  showPurchaseProgress = true,
  onOpen,
  onCheckedChange,
  onRemove,
}: ShoppingListRowProps) {
  const amountId = useId();
  const done = showPurchaseProgress && Boolean(checked);
  const behind = place ? `, ${place}` : "";
  return (
    <div className={joinClasses("pv-shopping-row", !showPurchaseProgress && "pv-shopping-row-planning")}>
      {showPurchaseProgress && (
        <input
          type="checkbox"
          checked={Boolean(checked)}
          aria-label={`${name} in trolley${behind}`}
          aria-describedby={amountId}
          title="In trolley"
          onChange={(event) => onCheckedChange(event.target.checked)}
        />
      )}
      <button type="button" className="pv-shopping-open" onClick={onOpen}>
        <span className="pv-shopping-text">
          <span className={joinClasses("pv-shopping-title", done && "pv-shopping-title-checked")}>{name}</span>
          {place && place !== note && <span className="pv-visually-hidden">{place}</span>}
          {note && <span className="pv-shopping-note">{note}</span>}
          {detailNote && <span className="pv-shopping-note">{detailNote}</span>}
        </span>
      </button>
      <div className="pv-shopping-actions">
        <span id={amountId} className="pv-shopping-chips">
          {isExcluded && <AvailabilityChip label="Excluded" tone="danger" />}
          {quantityLabel && <AvailabilityChip label={keepWhole(quantityLabel)} tone={done ? "neutral" : "info"} />}
          {packageRecommendationLabel && (
            <AvailabilityChip label={keepWhole(packageRecommendationLabel)} tone={done ? "neutral" : "success"} />
          )}
        </span>
        {onRemove && (
          <IconButton
            aria-label={`Remove ${name} from shopping list${behind}`}
            title={`Remove ${name}`}
            onClick={onRemove}
          >
            <Trash2 />
          </IconButton>
        )}
      </div>
    </div>
  );
}

const keepWhole = (label: ReactNode) => (typeof label === "string" ? keepAmountsWhole(label) : label);
