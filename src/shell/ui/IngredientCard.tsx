import { ChefHat } from "lucide-react";
import { type ReactNode, useId } from "react";
import { AvailabilityChip, type ChipTone } from "./chips";
import { FirstLoadingImage } from "./FirstLoadingImage";

type IngredientCardProps = {
  name: string;
  imageUrl?: string;
  /** Pictures to try in turn; the next one is shown when one can't be loaded. */
  imageUrls?: readonly string[];
  category?: ReactNode;
  quantityLabel?: ReactNode;
  availabilityLabel?: string;
  onClick?: () => void;
};

const STOCK_TONES = new Map<string, ChipTone>([
  ["Enough", "success"],
  ["Low", "warning"],
]);

export function IngredientCard({
  name,
  imageUrl,
  imageUrls = [],
  category,
  quantityLabel,
  availabilityLabel,
  onClick,
}: IngredientCardProps) {
  const Card = onClick ? "button" : "article";
  const id = useId();
  const candidates = imageUrls.length > 0 ? imageUrls : imageUrl ? [imageUrl] : [];
  return (
    <Card
      type={onClick && "button"}
      className="pv-visual-card pv-ingredient-card"
      aria-labelledby={`${id}-text ${id}-picture`}
      onClick={onClick}
    >
      <span id={`${id}-picture`} className="pv-visual-card-image">
        <FirstLoadingImage
          lazy
          candidates={candidates}
          placeholder={
            <span className="pv-visual-card-placeholder">
              <ChefHat />
            </span>
          }
        />
        {availabilityLabel && (
          <AvailabilityChip label={availabilityLabel} tone={STOCK_TONES.get(availabilityLabel) ?? "danger"} />
        )}
      </span>
      <span id={`${id}-text`} className="pv-visual-card-body">
        <span className="pv-visual-card-title">{name}</span>
        {category && <span className="pv-card-subtitle">{category}</span>}
        {quantityLabel && <span className="pv-visual-card-meta">{quantityLabel}</span>}
      </span>
    </Card>
  );
}
