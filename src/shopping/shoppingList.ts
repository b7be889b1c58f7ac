import { isFilledText, isFiniteNumber, isListOf, isOptional, isRecord, isText } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import { keepUnchanged } from "../base/reuse";
import { STORAGE_KEYS } from "../storage/keys";
import { writePlanned } from "../storage/plannedWrite";
import { readStoredValue, type StorageBatchEntry, type StorageReadResult } from "../storage/storedValues";
import type { ShoppingItemSource, ShoppingListItem } from "./shoppingRecords";

const KEY = STORAGE_KEYS.shoppingItems;

/** The shopping list in its order. A row stays the same object until it changes. */
export function readShoppingItems(): StorageReadResult<readonly ShoppingListItem[]> {
  const read = readStoredValue<readonly StoredRow[]>(KEY, [], { validate: isStoredList });
  return { ...read, value: complete(read.value) };
}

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

function planShoppingListWrite(items: readonly ShoppingListItem[]): StorageBatchEntry {
  return { key: KEY, serializedValue: JSON.stringify(items) };
}

const UNREADABLE = "Shopping could not be read. Your list was kept. Open Shop and check the list before trying again.";

/** Older rows may lack these members. */
const MISSING = { quantity: 0, unit: "", checked: false, notes: "" };
type StoredRow = Omit<ShoppingListItem, keyof typeof MISSING> & Partial<typeof MISSING>;

const complete = memoizeByObject((stored: readonly StoredRow[]): readonly ShoppingListItem[] => {
  const before = new Map(latest.map((row) => [row.id, row]));
  latest = stored.map((row) => keepUnchanged(before.get(row.id), { ...MISSING, ...row }));
  return latest;
});
let latest: readonly ShoppingListItem[] = [];

function isStoredList(value: unknown): boolean {
  return isListOf(value, isStoredRow);
}

function isStoredRow(row: unknown): row is StoredRow {
  return (
    isRecord(row) &&
    isFilledText(row.id) &&
    isFilledText(row.name) &&
    isOptional(row.checked, isBoolean) &&
    isOptional(row.sources, isSourceList) &&
    isOptional(row.planningSources, isRecordList) &&
    isOptional(row.capture, isRecord) &&
    TEXTS.every((name) => isOptional(row[name], isText)) &&
    NUMBERS.every((name) => isOptional(row[name], isFiniteNumber))
  );
}

const TEXTS = [
  "unit",
  "notes",
  "ingredientId",
  "linkedRecipeId",
  "linkedRecipeTitle",
  "linkedRecipeRef",
  "neededUnit",
  "buyUnit",
  "packageLabel",
  "packageUnit",
  "shoppingNeededLabel",
  "shoppingPracticalLabel",
] as const satisfies readonly (keyof ShoppingListItem)[];

const NUMBERS = [
  "quantity",
  "neededQuantity",
  "buyQuantity",
  "packageCount",
  "packageSize",
] as const satisfies readonly (keyof ShoppingListItem)[];

function isSourceList(value: unknown): value is readonly ShoppingItemSource[] {
  return isListOf(value, isSource);
}

function isRecordList(value: unknown): value is readonly object[] {
  return isListOf(value, isRecord);
}

function isSource(source: unknown): source is ShoppingItemSource {
  return (
    isRecord(source) &&
    [source.recipeId, source.recipeRef, source.recipeTitle, source.neededUnit].every(isText) &&
    isFiniteNumber(source.neededQuantity) &&
    isOptional(source.occasionName, isText)
  );
}

function isBoolean(value: unknown): value is boolean {
  return typeof value === "boolean";
}
