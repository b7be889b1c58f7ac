import { roundTo } from "../base/numbers";
import { formatCount } from "../base/text";
import { resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { normalizePackageQuantity, readPackageText } from "../catalogue/units/packageQuantity";
import { formatUnitLabel } from "../catalogue/units/unitRegistry";
import type { PantryItem } from "../pantry/pantryRecords";
import { findPackageNamed, proposeShoppingUnit } from "../parsing/foodAmount";
import { namesPieces } from "../parsing/packedPieces";
import type { ParsedIngredient } from "../parsing/parsedRecords";
import { isSameUnitText } from "./shoppedItem";
import type { ShoppingListItem } from "./shoppingRecords";

/**
 * The packages of which a text tells the size: two of a "2 litre bottle" are no four of one litre. Pieces that shops weigh
 * are none, as 4 x 150 g salmon.
 */
export function findSizedPackages(
  text: string,
  { quantity, unit, notes }: ParsedIngredient,
  food: PantryItem,
): { readonly quantity: number; readonly unit: string } | undefined {
  const printed = readPackageText(text);
  const [one, all] = [normalizePackageQuantity(printed.amount, printed.unit), normalizePackageQuantity(quantity, unit)];
  const count = one && one.unit === all?.unit ? roundTo(all.quantity / one.quantity, 3) : 0;
  const [, said] = /(\S+) package/.exec(notes) ?? [];
  const isSold = resolvePurchaseRule(food).method === "fixed-package" && !namesPieces(text, food.name);
  // "2 1/2 kg" is one amount.
  const isMixed = /\d \d\/\d/.test(text);
  if (!one || isMixed || !(said || isSold) || count < 2 || !Number.isInteger(count)) return undefined;
  const sizes = (food.packageSizes ?? []).flatMap(({ active, size, unit: sizeUnit, label }) => {
    const sold = active ? normalizePackageQuantity(size, sizeUnit) : undefined;
    return sold?.unit === one.unit ? { label, times: Math.abs(Math.log(sold.quantity / one.quantity)) } : [];
  });
  const [nearest] = sizes.sort((a, b) => a.times - b.times);
  const label = (said && (findPackageNamed(food, said)?.label ?? said)) || nearest?.label || "packet";
  return { quantity: count, unit: `${printed.amount} ${formatUnitLabel(printed.unit)} ${label}` };
}

/** "2 litre bottle" */
function readSizedPackage(text: string) {
  const { name: label, amount: size, unit = "" } = readPackageText(text);
  return size && unit !== "each" ? { size, unit: formatUnitLabel(unit), label: label || "packet" } : undefined;
}

/**
 * What a row asks for when somebody typed packages: their weight is known, so that all else can count with it. A bare
 * number counts packages as well, where people buy the food in these.
 */
export function describeTypedPackages(item: PantryItem, count: number, unit: string): Partial<ShoppingListItem> {
  const named = isSameUnitText(unit, "each") ? proposeShoppingUnit(item) : unit;
  const chosen = count > 0 ? (readSizedPackage(unit) ?? findPackageNamed(item, named)) : undefined;
  if (!chosen) return {};
  const { size, unit: packageUnit, label: packageLabel } = chosen;
  const amount = count * size;
  // Half a cucumber is needed, and a whole one is sold.
  const packageCount = Math.ceil(count);
  return {
    quantity: amount,
    unit: packageUnit,
    neededQuantity: amount,
    neededUnit: packageUnit,
    buyQuantity: packageCount * size,
    buyUnit: packageUnit,
    packageCount,
    packageLabel,
    packageSize: size,
    packageUnit,
    isPackageRounded: true,
    shoppingNeededLabel: `Needed: ${formatCount(count, packageLabel)}`,
  };
}
