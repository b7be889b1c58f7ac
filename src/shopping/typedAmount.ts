import { formatCount } from "../base/text";
import type { PantryItem } from "../pantry/pantryRecords";
import { findPackageNamed, proposeShoppingUnit } from "../parsing/foodAmount";
import { isSameUnitText } from "./shoppedItem";
import type { ShoppingListItem } from "./shoppingRecords";

/**
 * What a row asks for when somebody typed packages: their weight is known, so that all else can count with it. A bare
 * number counts packages as well, where people buy the food in these.
 */
export function describeTypedPackages(item: PantryItem, count: number, unit: string): Partial<ShoppingListItem> {
  const named = isSameUnitText(unit, "each") ? proposeShoppingUnit(item) : unit;
  const chosen = count > 0 ? findPackageNamed(item, named) : undefined;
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
