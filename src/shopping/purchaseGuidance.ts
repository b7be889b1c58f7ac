import { roundTo } from "../base/numbers";
import type { PurchaseMethod } from "../catalogue/catalogueRecords";
import { resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import type { PantryItem } from "../pantry/pantryRecords";
import { formatCompactQuantityText } from "./compactQuantity";
import { recommendPackagePurchase } from "./packagePurchase";
import { convertAmount, findShoppedItem, getPantryUnit } from "./shoppedItem";
import type { ShoppingListItem } from "./shoppingRecords";

/** What to buy of a food that shops weigh. */
export interface PracticalPurchaseGuidance {
  readonly method: PurchaseMethod;
  readonly quantity: number;
  readonly unit: string;
  readonly label: string;
}

interface PurchaseShortage {
  readonly shortageQuantity: number;
  readonly shortageUnit: string;
  readonly pantryItem: PantryItem;
}

/** None for what is sold in fixed packages. */
export function practicalPurchaseGuidance(shortage: PurchaseShortage): PracticalPurchaseGuidance | undefined {
  const { id, name } = shortage.pantryItem;
  const { method, retailUnit, minimumPurchase = 0, sellingIncrement } = resolvePurchaseRule(shortage.pantryItem);
  if (method === "fixed-package") return undefined;
  const { shortageQuantity, shortageUnit } = shortage;
  const needed = convertAmount(shortageQuantity, shortageUnit, retailUnit, { name, ingredientId: id });
  if (needed === undefined || !(needed > 0)) return undefined;
  const least = Math.max(needed, minimumPurchase);
  const step = method === "loose-by-weight" ? sellingIncrement : undefined;
  const quantity = roundTo(step ? Math.ceil((least - 1e-9) / step) * step : least, 4);
  const opening = method === "variable-weight-pack" ? "Choose pack(s) totalling at least" : "Buy at least";
  return { method, quantity, unit: retailUnit, label: `${opening} ${formatCompactQuantityText(quantity, retailUnit)}` };
}

/** The row's need before it is rounded to what shops sell. */
export function getNeed({ quantity, unit, neededQuantity = quantity, neededUnit = unit }: ShoppingListItem) {
  return { neededQuantity, neededUnit };
}

/** The row with what to buy for its need. A mix of package sizes has no place in a row: screens work it out. */
export function applyShoppingPurchaseGuidance(
  row: ShoppingListItem,
  pantryItems: readonly PantryItem[],
): ShoppingListItem {
  const item = findShoppedItem(row, pantryItems);
  const { neededQuantity, neededUnit } = getNeed(row);
  const plain: ShoppingListItem = {
    ...row,
    neededQuantity,
    neededUnit,
    buyQuantity: row.quantity,
    buyUnit: row.unit,
    packageCount: undefined,
    packageLabel: undefined,
    packageSize: undefined,
    packageUnit: undefined,
    isPackageRounded: false,
    shoppingPracticalLabel: undefined,
    purchaseMethod: item ? "fixed-package" : row.purchaseMethod,
  };
  if (!item) return plain;
  const weighed = practicalPurchaseGuidance({
    shortageQuantity: neededQuantity,
    shortageUnit: neededUnit,
    pantryItem: item,
  });
  if (weighed) {
    return {
      ...plain,
      buyQuantity: weighed.quantity,
      buyUnit: weighed.unit,
      shoppingPracticalLabel: weighed.label,
      purchaseMethod: weighed.method,
    };
  }
  const bought = item.roundShoppingToPackageSize === false ? undefined : choosePackage(row, neededUnit, item);
  if (!bought) return plain;
  return {
    ...plain,
    packageCount: bought.count,
    packageLabel: bought.label,
    packageSize: bought.size,
    packageUnit: bought.unit,
    buyQuantity: bought.count * bought.size,
    buyUnit: bought.unit,
    isPackageRounded: true,
  };
}

/** The one package size to buy. For an amount that nobody can tell it is the smallest. */
function choosePackage({ quantity, unit }: ShoppingListItem, neededUnit: string, item: PantryItem) {
  const { packageSizes = [], name } = item;
  const [only, ...others] = recommendPackagePurchase(quantity, unit, packageSizes, name)?.items ?? [];
  if (only && others.length === 0) return only;
  if (unit || neededUnit) return undefined;
  const pantryUnit = getPantryUnit(item);
  const fitting = packageSizes.filter((size) => size.active && size.size > 0 && size.unit === pantryUnit);
  const smallest = fitting.reduce<(typeof fitting)[number] | undefined>(
    (least, size) => (least && least.size <= size.size ? least : size),
    undefined,
  );
  return smallest && { ...smallest, count: 1 };
}
