import { getActivePackageSize } from "../catalogue/purchase/stockUnits";
import { findPiece } from "../parsing/foodAmount";
import { formatPantryQuantity } from "./itemDisplay";
import type { PantryItem } from "./pantryRecords";

/** What a piece and a package come to, for people who count what is stocked by weight: "1 onion is about 110 g." */
export function describeUsualSizes(item: PantryItem): string {
  const piece = item.unit === "each" ? undefined : findPiece(item);
  const bought = getActivePackageSize(item.packageSizes);
  return [
    piece && `1 ${piece.word} is about ${formatPantryQuantity(piece.size, item.unit).text}.`,
    bought?.label && `1 ${bought.label} is ${formatPantryQuantity(bought.size, bought.unit).text}.`,
  ]
    .filter(Boolean)
    .join(" ");
}
