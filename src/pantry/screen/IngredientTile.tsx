import { getIngredientImageUrls, type PicturedItem } from "../../catalogue/display/pictures";
import { AvailabilityBadge, type AvailabilityState, IngredientCard } from "../../shell/ui";

interface TileItem extends PicturedItem {
  readonly availability?: AvailabilityState;
  readonly quantityLabel?: string;
  readonly unitLabel?: string;
}

type IngredientTileProps = {
  ingredient: TileItem;
  /** The photo of the household product that stands behind an own ingredient. */
  frontPhotoUrl?: string;
  onOpenIngredient: (id: string) => void;
  showStockStatus?: boolean;
  showCurrentStock?: boolean;
};

const STOCK_LABELS = new Map<AvailabilityState | undefined, string>([
  ["enough", "Enough"],
  ["low", "Low"],
  ["empty", "Empty"],
]);

/** An ingredient with its picture and what is in stock of it. */
export function IngredientTile({
  ingredient,
  frontPhotoUrl,
  onOpenIngredient,
  showStockStatus = true,
  showCurrentStock = true,
}: IngredientTileProps) {
  const { id, name, availability, quantityLabel, unitLabel } = ingredient;
  const stockLabel = showStockStatus ? STOCK_LABELS.get(availability) : undefined;
  const hasQuantity = showCurrentStock && Boolean(quantityLabel || unitLabel);
  return (
    <div>
      <IngredientCard
        name={name}
        imageUrls={getIngredientImageUrls(ingredient, frontPhotoUrl)}
        quantityLabel={hasQuantity ? `${quantityLabel ?? "0"} ${unitLabel ?? ""}`.trim() : undefined}
        availabilityLabel={stockLabel}
        onClick={() => onOpenIngredient(id)}
      />
      {showStockStatus && availability && !stockLabel && <AvailabilityBadge state={availability} />}
    </div>
  );
}
