import { roundTo } from "../base/numbers";
import type { PantryItem } from "../pantry/pantryRecords";
import { buildCountablePartLabel } from "./countableParts";
import { applyShoppingPurchaseGuidance, getNeed } from "./purchaseGuidance";
import { convertAmount, findShoppedItem, getPantryUnit } from "./shoppedItem";
import type { ShoppingItemSource, ShoppingListItem } from "./shoppingRecords";

/** Why a row is needed. Older rows name one recipe in fields of their own. */
export function shoppingItemSources(row: ShoppingListItem): readonly ShoppingItemSource[] {
  if (row.sources && row.sources.length > 0) return row.sources;
  if (!row.linkedRecipeId) return [];
  return [
    {
      recipeId: row.linkedRecipeId,
      recipeRef: row.linkedRecipeRef || "#???",
      recipeTitle: row.linkedRecipeTitle || "Recipe",
      ...getNeed(row),
    },
  ];
}

/** A row that says no more than a name. */
export function isEmptyShoppingItem(row: ShoppingListItem): boolean {
  const { quantity, neededQuantity = 0, planningSources = [], capture } = row;
  const isNeeded = shoppingItemSources(row).length > 0 || planningSources.length > 0 || capture !== undefined;
  return quantity === 0 && neededQuantity === 0 && !isNeeded;
}

/**
 * The row as its pantry measures and buys it, with the newest stock. What was typed in, planned or chosen as a product
 * stays as it is.
 */
export function normalizeShoppingItem(row: ShoppingListItem, pantryItems: readonly PantryItem[]): ShoppingListItem {
  const { planningSources = [], inventoryClass = "food", capture } = row;
  const isDerived = shoppingItemSources(row).length > 0 && planningSources.length === 0;
  if (!isDerived || inventoryClass !== "food" || capture) return row;
  return settleShoppingNeed(convertShoppingItemToPantryUnit(row, pantryItems), pantryItems);
}

/** Works out anew what several sources need together, and what to buy for it. */
export function settleShoppingNeed(row: ShoppingListItem, pantryItems: readonly PantryItem[]): ShoppingListItem {
  return applyShoppingPurchaseGuidance(recomputeShoppingItemNeed(row, pantryItems), pantryItems);
}

/** The row in the unit in which its ingredient is stocked, where the amount can be told in it. */
export function convertShoppingItemToPantryUnit(
  row: ShoppingListItem,
  pantryItems: readonly PantryItem[],
  { neededQuantity, neededUnit } = getNeed(row),
): ShoppingListItem {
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
 * was short when it was added.
 */
export function recomputeShoppingItemNeed(
  row: ShoppingListItem,
  pantryItems: readonly PantryItem[],
  fewestSources = 2,
): ShoppingListItem {
  const sources = shoppingItemSources(row);
  if (sources.length < fewestSources) return row;
  const toRowUnit = (quantity: number, unit: string) => convertAmount(quantity, unit, row.unit, row);
  const needed = sources.reduce(
    (sum, source) => sum + (toRowUnit(source.neededQuantity, source.neededUnit) ?? source.neededQuantity),
    0,
  );
  // None of the recipes says how much.
  if (needed === 0) return { ...row, sources };
  const item = findShoppedItem(row, pantryItems);
  const stocked = item ? (toRowUnit(item.quantity, getPantryUnit(item)) ?? 0) : 0;
  return withNeed({ ...row, sources }, Math.max(0, needed - stocked));
}

/** What lies in the trolley was taken for the smaller need: a larger one takes off the tick. */
export function withNeed(row: ShoppingListItem, needed: number): ShoppingListItem {
  const quantity = roundTo(needed, 4);
  const { unit, shoppingNeededLabel: context = "" } = row;
  if (quantity === row.quantity) return row;
  const shoppingNeededLabel = buildCountablePartLabel({ ...row, quantity, context });
  const checked = row.checked && quantity < row.quantity;
  return { ...row, checked, quantity, neededQuantity: quantity, neededUnit: unit, shoppingNeededLabel };
}
