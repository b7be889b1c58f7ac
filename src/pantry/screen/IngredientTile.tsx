import { getIngredientImageUrls, type PicturedItem } from "../../catalogue/display/pictures";
import { AvailabilityBadge, type AvailabilityState, IngredientCard } from "../../shell/ui";
import { ALWAYS_IN_STOCK } from "../alwaysInStock";

interface TileItem extends PicturedItem {
  readonly availability?: AvailabilityState;
  readonly quantityLabel?: string;
  readonly unitLabel?: string;
}

type IngredientTileProps = {
  ingredient: TileItem;
  /** The photo of the household product that stands behind an own ingredient. */
  frontPhotoUrl?: string;
  /** It is never missing, whatever its amount. */
  isAlwaysInStock?: boolean;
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
  isAlwaysInStock = false,
  onOpenIngredient,
  showStockStatus = true,
  showCurrentStock = true,
}: IngredientTileProps) {
  const { id, name, availability, quantityLabel, unitLabel } = ingredient;
  const isThere = isAlwaysInStock && availability !== "enough" && (showStockStatus || showCurrentStock);
  const stockLabel = showStockStatus && !isThere ? STOCK_LABELS.get(availability) : undefined;
  const hasQuantity = showCurrentStock && Boolean(quantityLabel || unitLabel);
  const amount = hasQuantity ? `${quantityLabel ?? "0"} ${unitLabel ?? ""}`.trim() : undefined;
  return (
    <div>
      <IngredientCard
        name={name}
        imageUrls={getIngredientImageUrls(ingredient, frontPhotoUrl)}
        quantityLabel={isThere ? ALWAYS_IN_STOCK : amount}
        availabilityLabel={stockLabel}
        onClick={() => onOpenIngredient(id)}
      />
      {showStockStatus && availability && !stockLabel && !isThere && <AvailabilityBadge state={availability} />}
    </div>
  );
}
