import { STORAGE_KEYS } from "../storage/keys";
import { writePlanned } from "../storage/plannedWrite";
import { storedList } from "../storage/storedList";
import type { StorageBatchEntry } from "../storage/storedValues";
import { isShoppingListItem, OLDER_ROW, type StoredShoppingItem, withoutOddMembers } from "./shoppingGuard";
import type { ShoppingListItem } from "./shoppingRecords";

const KEY = STORAGE_KEYS.shoppingItems;

/** The shopping list in its order. A row stays the same object until it changes. */
export const shoppingList = storedList<ShoppingListItem>({
  key: KEY,
  isRow: isShoppingListItem,
  complete: (row: StoredShoppingItem) => ({ ...OLDER_ROW, ...withoutOddMembers(row) }),
});

export const readShoppingItems = shoppingList.read;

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

export const planShoppingListWrite: (items: readonly ShoppingListItem[]) => StorageBatchEntry = shoppingList.planWrite;

const UNREADABLE = "Shopping could not be read. Your list was kept. Open Shop and check the list before trying again.";
