import { readNumber, roundTo } from "../../../base/numbers";
import { formatQuantityForUnitSystem } from "../../../catalogue/units/quantityDisplay";
import type { UnitSystem } from "../../../catalogue/units/unitSystems";
import { formatPantryItemQuantity } from "../../../pantry/itemDisplay";
import type { PantryItem } from "../../../pantry/pantryRecords";
import { type ChipTone, joinClasses } from "../../../shell/ui";

type PantryStockBadgeProps = {
  /** The pantry items that stand for one ingredient. */
  ingredients: readonly PantryItem[];
  /** That of the line beside it. */
  unitSystem: UnitSystem;
  tone?: ChipTone;
  /** There is some of it, and the recipe needs more. */
  isShort?: boolean;
};

/** What there is of an ingredient. */
export function PantryStockBadge({ ingredients, unitSystem, tone, isShort }: PantryStockBadgeProps) {
  const className = joinClasses("pv-stock-badge", tone && `pv-tone-${tone}`);
  if (ingredients.length === 0) {
    return (
      <span className={className}>
        <span className="pv-visually-hidden">Current Pantry stock unknown: </span>Not in Pantry
      </span>
    );
  }
  /** Colours alone tell nobody what is wrong. */
  const describeLack = (item: PantryItem) => {
    if (tone === "danger" && readNumber(item.quantity) <= 0) return "Missing";
    return isShort && ingredients.length === 1 ? `Only ${formatStock(item, unitSystem)}` : undefined;
  };
  return (
    <span className={className}>
      {ingredients.map((item) => {
        const stock = formatStock(item, unitSystem);
        return (
          <span key={item.id} title={`${item.name}: ${stock} in stock`}>
            <span className="pv-visually-hidden">Current Pantry stock for {item.name}: </span>
            {ingredients.length > 1 && `${item.name}: `}
            {describeLack(item) ?? stock}
          </span>
        );
      })}
    </span>
  );
}

/** Half grams count here, where a recipe may need them. */
function formatStock(item: PantryItem, unitSystem: UnitSystem): string {
  if (unitSystem === "standard" || unitSystem === "imperial") {
    const { id: ingredientId, name: ingredientName, unit } = item;
    const stock = { quantity: readNumber(item.quantity), unit, canonicalPantryUnit: unit };
    return formatQuantityForUnitSystem({ ...stock, ingredientId, ingredientName, unitSystem }).text;
  }
  const { unitLabel, text } = formatPantryItemQuantity(item);
  const quantity = readNumber(item.quantity);
  const isFraction = ["g", "ml"].includes(unitLabel) && !Number.isInteger(quantity) && quantity > 0;
  return isFraction ? `${Math.max(0.1, roundTo(quantity, 1))} ${unitLabel}` : text;
}
