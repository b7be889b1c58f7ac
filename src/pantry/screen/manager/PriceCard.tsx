import { useRef } from "react";
import { createPrefixedId } from "../../../base/ids";
import { recordConfirmedIngredientPrice } from "../../../prices/priceLedger";
import { ProductCostPricingSection, type ProductPriceDraft } from "../../../prices/screen/ProductCostPricingSection";
import { usePriceReading } from "../../../prices/screen/usePriceReading";
import { useClosingOutside } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import type { PantryItem } from "../../pantryRecords";

type PriceCardProps = {
  ingredient: PantryItem;
  /** Estimates stand in for prices where nothing says that they don't count. */
  showsEstimates: boolean;
  /** For a press beside the card. */
  onClose?: () => void;
};

/** What one ingredient cost, recorded at once. */
export function PriceCard({ ingredient, showsEstimates, onClose }: PriceCardProps) {
  const panel = useRef<HTMLDivElement>(null);
  /** A price that is being typed in isn't lost to a press beside it. */
  const isTyped = useRef(false);
  useClosingOutside(panel, () => !isTyped.current && onClose?.(), ".pv-work-row .pv-row-text, .pv-dialog-overlay");
  const reading = usePriceReading(ingredient.id);

  const record = async (draft: ProductPriceDraft) => {
    const { recorded } = await withStoredData(() =>
      recordConfirmedIngredientPrice({
        ...draft,
        ingredient,
        source: "manual-pic",
        sourceEvidenceId: createPrefixedId(`manual-pic-${ingredient.id}`),
      }),
    );
    isTyped.current = false;
    if (!recorded) return "This confirmed price was already recorded.";
    return `${ingredient.name} price recorded ${draft.shop ? `for ${draft.shop.name}` : "without a shop"}.`;
  };

  return (
    <div
      ref={panel}
      className="pv-work-panel"
      onInput={() => {
        isTyped.current = true;
      }}
    >
      <ProductCostPricingSection
        ingredient={ingredient}
        reading={showsEstimates ? reading : { ...reading, usesEstimates: false }}
        onRecord={record}
      />
    </div>
  );
}
