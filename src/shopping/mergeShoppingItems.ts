import { roundTo } from "../base/numbers";
import { joinDistinct } from "../base/text";
import type { PantryItem } from "../pantry/pantryRecords";
import { isSameUnitText, shoppingItemIdentityKey } from "./shoppedItem";
import { normalizeShoppingItem, settleShoppingNeed, withNeed } from "./shoppingNeeds";
import type { ShoppingItemSource, ShoppingListItem } from "./shoppingRecords";
import { getNeed, isSentPackage, shoppingItemSources, shoppingSourceKey } from "./shoppingSources";
import { keepTick, withoutTick } from "./ticks";

/**
 * The whole list with the new rows in it: what is on the list already grows where it stands, all else comes at the end.
 * Every other row is brought up to date with the pantry.
 */
export function mergeShoppingItems(
  existing: readonly ShoppingListItem[],
  added: readonly ShoppingListItem[],
  pantryItems: readonly PantryItem[] = [],
): ShoppingListItem[] {
  return joinShoppingItems(
    existing.map((row) => normalizeShoppingItem(row, pantryItems)),
    added,
    pantryItems,
  );
}

/** The same, but all other rows stay as they are: for whoever knows one ingredient only. */
export function joinShoppingItems(
  existing: readonly ShoppingListItem[],
  added: readonly ShoppingListItem[],
  pantryItems: readonly PantryItem[],
): ShoppingListItem[] {
  const list = [...existing];
  for (const row of added) {
    const same = list.findIndex((candidate) => isSameShoppingNeed(candidate, row, pantryItems));
    const at = same >= 0 ? same : list.findIndex((candidate) => isSameIngredient(candidate, row, pantryItems));
    const target = list[at];
    if (!target) list.push(row);
    else {
      const joined = same >= 0 ? addAmount(target, row) : addSources(target, row);
      list[at] = keepTick(target, settleShoppingNeed(joined, pantryItems));
    }
  }
  return list;
}

/** Whether the list holds this need already: the same ingredient for the same recipe. */
export function isSameShoppingNeed(
  existing: ShoppingListItem,
  added: ShoppingListItem,
  pantryItems: readonly PantryItem[],
): boolean {
  const [source] = shoppingItemSources(added);
  return (
    source !== undefined &&
    shoppingItemSources(existing).some((known) => shoppingSourceKey(known) === shoppingSourceKey(source)) &&
    isSameIngredient(existing, added, pantryItems)
  );
}

/** Whether two rows can be one. Those of meal planning stand for themselves, and so do typed ones. */
function isSameIngredient(
  existing: ShoppingListItem,
  added: ShoppingListItem,
  pantryItems: readonly PantryItem[],
): boolean {
  return (
    [existing, added].every((row) => !row.planningSources?.length && shoppingItemSources(row).length > 0) &&
    isSameUnitText(existing.unit, added.unit) &&
    canShareSentPackage(existing, added) &&
    shoppingItemMergeKey(existing, pantryItems) === shoppingItemMergeKey(added, pantryItems)
  );
}

/** A product in one package size is a row of its own. */
function shoppingItemMergeKey(row: ShoppingListItem, pantryItems: readonly PantryItem[]): string {
  const identity = shoppingItemIdentityKey(row, pantryItems);
  const { productGroupId, productProfileId, packageQuantity, packageUnit } = row.capture ?? {};
  if (!productGroupId) return identity;
  const size = packageQuantity ?? row.packageSize;
  return JSON.stringify([identity, productGroupId, productProfileId, size, packageUnit ?? row.packageUnit ?? row.unit]);
}

/** A package that was sent from the pantry serves recipes as well. One of another size is a row of its own. */
function canShareSentPackage(...rows: readonly ShoppingListItem[]): boolean {
  const sizes = rows.filter(({ sources }) => sources?.some(isSentPackage)).map(({ packageSize }) => packageSize);
  const units = rows.filter(({ sources }) => sources?.some(isSentPackage)).map(({ packageUnit }) => packageUnit);
  return new Set(sizes).size < 2 && new Set(units).size < 2;
}

/**
 * A row that holds this need, with what is needed now: a recipe may be sent again for more guests or with less in stock.
 * Where that isn't more than before, the very same row comes back, unless it was bought for an earlier meal.
 */
export function renewShoppingNeed(
  row: ShoppingListItem,
  added: ShoppingListItem,
  pantryItems: readonly PantryItem[],
  wasBought: boolean,
): ShoppingListItem {
  const [asked] = shoppingItemSources(added);
  const sources = shoppingItemSources(row);
  const isAsked = (source: ShoppingItemSource) =>
    asked !== undefined && shoppingSourceKey(source) === shoppingSourceKey(asked);
  const known = sources.find(isAsked);
  if (!asked || !known || !isSameUnitText(known.neededUnit, asked.neededUnit)) return row;
  const isOnly = sources.length === 1;
  const isMore = asked.neededQuantity > known.neededQuantity || (isOnly && added.quantity > row.quantity);
  if (!isMore && !wasBought) return row;
  const renewed = { ...row, sources: sources.map((source) => (isAsked(source) ? asked : source)) };
  const settled = settleShoppingNeed(isOnly ? withNeed(renewed, added.quantity) : renewed, pantryItems);
  return wasBought ? withoutTick(settled) : keepTick(row, settled);
}

function addAmount(target: ShoppingListItem, row: ShoppingListItem): ShoppingListItem {
  const sources = new Map(shoppingItemSources(target).map((source) => [shoppingSourceKey(source), source]));
  for (const source of shoppingItemSources(row)) {
    const key = shoppingSourceKey(source);
    const known = sources.get(key);
    const isSum = known && isSameUnitText(known.neededUnit, source.neededUnit);
    const neededQuantity = roundTo((isSum ? known.neededQuantity : 0) + source.neededQuantity, 4);
    sources.set(key, isSum ? { ...known, neededQuantity } : source);
  }
  const sum = withNeed(target, getNeed(target).neededQuantity + getNeed(row).neededQuantity);
  return { ...sum, notes: joinDistinct(target.notes, row.notes), sources: [...sources.values()] };
}

function addSources(target: ShoppingListItem, row: ShoppingListItem): ShoppingListItem {
  const { packageSize, packageUnit, packageLabel } = row;
  return {
    ...target,
    ...(row.sources?.some(isSentPackage) && { packageSize, packageUnit, packageLabel }),
    notes: joinDistinct(target.notes, row.notes),
    sources: [...shoppingItemSources(target), ...shoppingItemSources(row)],
  };
}
