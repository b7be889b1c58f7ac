import type { PackageSize } from "../catalogue/catalogueRecords";
import { getActivePackageSize } from "../catalogue/purchase/stockUnits";
import { convertUnitQuantity } from "../catalogue/units/convert";
import { formatPantryQuantity } from "./itemDisplay";
import type { PantryItem } from "./pantryRecords";

/** What a piece and a package come to, for people who count what is stocked by weight: "1 onion is about 110 g." */
export function describeUsualSizes(item: PantryItem): string {
  const { id, name, unit } = item;
  const pieces = convertUnitQuantity({ quantity: 1, fromUnit: "each", toUnit: unit, ingredientId: id });
  const bought = getActivePackageSize(item.packageSizes);
  return [
    unit !== "each" &&
      pieces.ok &&
      `1 ${name.toLowerCase()} is about ${formatPantryQuantity(pieces.quantity, unit).text}.`,
    bought?.label && `1 ${bought.label} is ${describeSize(bought)}.`,
  ]
    .filter(Boolean)
    .join(" ");
}

/** A carton of eggs is 12, not "12 each". */
function describeSize({ size, unit }: PackageSize): string {
  const { quantityLabel, text } = formatPantryQuantity(size, unit);
  return unit === "each" ? quantityLabel : text;
}
