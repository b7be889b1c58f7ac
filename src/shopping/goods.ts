import { collapseSpaces } from "../base/text";
import { getMeasurementUnit } from "../catalogue/units/unitRegistry";
import type { ShoppingListItem } from "./shoppingRecords";
import { listReasons } from "./shoppingSources";
import { withoutTick } from "./ticks";

type Rows = readonly ShoppingListItem[];

/**
 * Puts what is no food on the list, where each name stands once: a row that was bought is open again, and one that still
 * has to be bought counts as added only when it asks for more.
 */
export function addGoods(items: Rows, goods: Rows): { readonly items: Rows; readonly added: number } {
  const list = [...items];
  const places = new Map(items.map(({ name }, at) => [normalizeGoodsName(name), at]));
  let added = 0;
  for (const row of goods) {
    const key = normalizeGoodsName(row.name);
    const at = places.get(key) ?? list.length;
    const known = list[at];
    places.set(key, at);
    list[at] = known ? askAgain(known, row) : row;
    if (list[at] !== known) added += 1;
  }
  return { items: added > 0 ? list : items, added };
}

/**
 * Of two amounts the larger counts, unless the first was bought. What a recipe needs follows from the recipe, and food of
 * that name has an amount of its own.
 */
function askAgain(known: ShoppingListItem, row: ShoppingListItem): ShoppingListItem {
  const { quantity, unit } = row;
  const open = withoutTick(known);
  const isOwn = listReasons(known).length === 0 && !known.capture && !known.ingredientId;
  return isOwn && measureGoods(row) > (known.checked ? 0 : measureGoods(known))
    ? { ...open, quantity, unit, neededQuantity: quantity, neededUnit: unit, buyQuantity: quantity, buyUnit: unit }
    : open;
}

/** For comparison: 2 kg of dog food are more than 500 g. */
export function measureGoods({ quantity, unit }: Pick<ShoppingListItem, "quantity" | "unit">): number {
  return quantity * (getMeasurementUnit(unit)?.toBaseFactor ?? 1);
}

/** The key by which names of supplies are compared. */
export function normalizeGoodsName(name: string): string {
  return collapseSpaces(name).normalize("NFC").toLowerCase();
}
