import { roundTo } from "../base/numbers";
import type { PantryItem } from "../pantry/pantryRecords";
import { buildCountablePartLabel } from "./countableParts";
import { formatPackages } from "./packagePurchase";
import { applyShoppingPurchaseGuidance } from "./purchaseGuidance";
import { convertAmount, findShoppedItem, getPantryUnit } from "./shoppedItem";
import type { ShoppingItemSource, ShoppingListItem } from "./shoppingRecords";
import { getNeed, isSentPackage, shoppingItemSources } from "./shoppingSources";
import { keepTick } from "./ticks";

/**
 * The row as its pantry measures and buys it, with the newest stock. What was typed in, planned or chosen as a product
 * stays as it is.
 */
export function normalizeShoppingItem(row: ShoppingListItem, pantryItems: readonly PantryItem[]): ShoppingListItem {
  const { planningSources = [], inventoryClass = "food", capture } = row;
  const isDerived = shoppingItemSources(row).length > 0 && planningSources.length === 0;
  if (!isDerived || inventoryClass !== "food" || capture) return row;
  return keepTick(row, settleShoppingNeed(convertShoppingItemToPantryUnit(row, pantryItems), pantryItems));
}

/** Works out anew what several sources need together, and what to buy for it. */
export function settleShoppingNeed(row: ShoppingListItem, pantryItems: readonly PantryItem[]): ShoppingListItem {
  return nameSentPackages(applyShoppingPurchaseGuidance(recomputeShoppingItemNeed(row, pantryItems), pantryItems));
}

/** The row in the unit in which its ingredient is stocked, where the amount can be told in it. */
export function convertShoppingItemToPantryUnit(
  row: ShoppingListItem,
  pantryItems: readonly PantryItem[],
): ShoppingListItem {
  const { neededQuantity, neededUnit } = getNeed(row);
  const item = findShoppedItem(row, pantryItems);
  const unit = item ? getPantryUnit(item) : "";
  const converted = unit ? convertAmount(neededQuantity, neededUnit, unit, row) : undefined;
  if (converted === undefined) return row;
  const quantity = roundTo(converted, 4);
  const sources = shoppingItemSources(row).map((source) => ({
    ...source,
    neededQuantity: roundTo(convertAmount(source.neededQuantity, source.neededUnit, unit, row) ?? quantity, 4),
    neededUnit: unit,
  }));
  return { ...row, quantity, unit, neededQuantity: quantity, neededUnit: unit, ...(sources.length > 0 && { sources }) };
}

/**
 * Several sources need the sum of what they ask for, less the stock: so the stock counts once. A single one keeps what
 * was short when it was added. Packages that were sent from the pantry are bought in any case, and serve the others too.
 */
export function recomputeShoppingItemNeed(
  row: ShoppingListItem,
  pantryItems: readonly PantryItem[],
  fewestSources = 2,
): ShoppingListItem {
  const sources = shoppingItemSources(row);
  const sent = sources.filter(isSentPackage);
  if (sources.length < fewestSources && sent.length === 0) return row;
  const toRowUnit = (quantity: number, unit: string) => convertAmount(quantity, unit, row.unit, row);
  const sum = (some: readonly ShoppingItemSource[]) =>
    some.reduce(
      (total, source) => total + (toRowUnit(source.neededQuantity, source.neededUnit) ?? source.neededQuantity),
      0,
    );
  const asked = sum(sources.filter((source) => !isSentPackage(source)));
  // None of the recipes says how much.
  if (sent.length === 0 && asked === 0) return { ...row, sources };
  const item = findShoppedItem(row, pantryItems);
  const stocked = item ? (toRowUnit(item.quantity, getPantryUnit(item)) ?? 0) : 0;
  return withNeed({ ...row, sources }, Math.max(0, asked - stocked, sum(sent)));
}

export function withNeed(row: ShoppingListItem, needed: number): ShoppingListItem {
  const quantity = roundTo(needed, 4);
  const { unit, shoppingNeededLabel: context = "" } = row;
  if (quantity === row.quantity) return row;
  const shoppingNeededLabel = buildCountablePartLabel({ ...row, quantity, context });
  return { ...row, quantity, neededQuantity: quantity, neededUnit: unit, shoppingNeededLabel };
}

/** "Needed: 2 bags / 1 kg", as long as nobody needs more than the packages that were sent. */
function nameSentPackages(row: ShoppingListItem): ShoppingListItem {
  const { packageCount, packageLabel, packageSize, packageUnit, buyQuantity, buyUnit, capture } = row;
  const sent = row.sources?.filter(isSentPackage) ?? [];
  if (sent.length === 0 || !packageCount || !packageSize || !packageUnit || !buyQuantity || !buyUnit) return row;
  const isAsSent = sent.reduce((sum, source) => sum + source.neededQuantity, 0) >= row.quantity;
  return {
    ...row,
    ...(packageLabel &&
      isAsSent && {
        shoppingNeededLabel: `Needed: ${formatPackages(packageCount, packageLabel, buyQuantity, buyUnit)}`,
      }),
    ...(capture && { capture: { ...capture, packageCount } }),
  };
}
