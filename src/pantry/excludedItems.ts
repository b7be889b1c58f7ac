import { uniqueTrimmedStrings } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import type { PantryItem } from "./pantryRecords";

/**
 * The items with a mark on those that aren't eaten: recipes take them for no other's place. The same items and
 * exclusions give the same list, since much is kept beside it.
 */
export function markExcludedItems(
  items: readonly PantryItem[],
  excludedIds: readonly string[] | undefined,
): readonly PantryItem[] {
  const ids = uniqueTrimmedStrings(excludedIds).map((id) => resolveConnectedMilIngredientId(id));
  if (ids.length === 0) return items;
  const marked = markedOf(items);
  const key = ids.sort().join("\n");
  if (marked.key !== key) {
    marked.key = key;
    marked.items = mark(items, new Set(ids));
  }
  return marked.items;
}

const markedOf = memoizeByObject((items: readonly PantryItem[]) => ({ key: "", items }));

function mark(items: readonly PantryItem[], excluded: ReadonlySet<string>): readonly PantryItem[] {
  const isToMark = ({ id, isExcluded }: PantryItem) => !isExcluded && excluded.has(resolveConnectedMilIngredientId(id));
  return items.some(isToMark)
    ? items.map((item) => (isToMark(item) ? { ...item, isExcluded: true as const } : item))
    : items;
}
