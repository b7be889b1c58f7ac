import { memoizeByObject } from "../base/memo";
import { keepUnchanged } from "../base/reuse";
import { STORAGE_KEYS } from "../storage/keys";
import { writePlanned } from "../storage/plannedWrite";
import { readStoredValue, type StorageBatchEntry, type StorageReadResult } from "../storage/storedValues";
import { isShoppingListItem, OLDER_ROW, type StoredShoppingItem, withoutOddMembers } from "./shoppingGuard";
import type { ShoppingListItem } from "./shoppingRecords";

const KEY = STORAGE_KEYS.shoppingItems;

/** The shopping list in its order, without the rows that make no sense. A row stays the same object until it changes. */
export function readShoppingItems(): StorageReadResult<readonly ShoppingListItem[]> {
  const read = readStoredRows();
  return { ...read, value: complete(read.value) };
}

const readStoredRows = () => readStoredValue<readonly unknown[]>(KEY, [], { validate: Array.isArray });

/**
 * Changes the list as it stands now, also where another window just wrote it. The same list back stores nothing. One
 * that can't be read stays as it is, and the change fails.
 */
export function changeShoppingList<Change extends ShoppingListChange>(
  change: (items: readonly ShoppingListItem[]) => Change,
): Change {
  return writePlanned([KEY], () => {
    const { value, status } = readShoppingItems();
    if (status === "malformed") throw new Error(UNREADABLE);
    const changed = change(value);
    return { ...changed, writes: changed.items === value ? [] : [planShoppingListWrite(changed.items)] };
  });
}

interface ShoppingListChange {
  readonly items: readonly ShoppingListItem[];
}

/** Rows that didn't change, and those that this release can't make sense of, are stored as they were. */
export function planShoppingListWrite(items: readonly ShoppingListItem[]): StorageBatchEntry {
  const odd = readStoredRows().value.filter((row) => !isShoppingListItem(row));
  return { key: KEY, serializedValue: JSON.stringify([...items.map((row) => storedRows.get(row) ?? row), ...odd]) };
}

const UNREADABLE = "Shopping could not be read. Your list was kept. Open Shop and check the list before trying again.";

const complete = memoizeByObject((stored: readonly unknown[]): readonly ShoppingListItem[] => {
  const before = new Map(latest.map((row) => [row.id, row]));
  latest = stored.filter(isShoppingListItem).map((row) => {
    const known = keepUnchanged(before.get(row.id), { ...OLDER_ROW, ...withoutOddMembers(row) });
    storedRows.set(known, row);
    return known;
  });
  return latest;
});
let latest: readonly ShoppingListItem[] = [];
const storedRows = new WeakMap<ShoppingListItem, StoredShoppingItem>();
