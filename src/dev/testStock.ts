import { getReasonableConnectedMilTestStock } from "../catalogue/display/templates";
import { getCatalogueItems } from "../pantry/catalogueItems";
import { readPantryProfiles } from "../pantry/pantryReaders";
import type { PantryItem } from "../pantry/pantryRecords";
import { savePantryStockItems } from "../pantry/pantryState";
import { isInHousehold } from "./household";

export interface TestStockSeedResult {
  readonly totalIngredientCount: number;
  readonly zeroStockCount: number;
  readonly preservedNonZeroCount: number;
  readonly updatedCount: number;
  readonly remainingZeroCount: number;
}

/** Gives test stock to every ingredient that has none, in one turn of `withStoredData`. */
export function seedZeroStockForTesting(): TestStockSeedResult {
  if (isInHousehold()) {
    throw new Error(
      "This kitchen belongs to a household, and invented stock would reach all its devices. Fill the pantry first, then create the household.",
    );
  }
  const items = collectSeedablePantryItems();
  const empty = items.filter(isEmpty);
  const updatedAt = new Date().toISOString();
  if (empty.length > 0) {
    savePantryStockItems(
      empty.map((item) => ({ ...item, quantity: getReasonableConnectedMilTestStock(item), updatedAt })),
    );
  }
  return {
    totalIngredientCount: items.length,
    zeroStockCount: empty.length,
    preservedNonZeroCount: items.length - empty.length,
    updatedCount: empty.length,
    remainingZeroCount: collectSeedablePantryItems().filter(isEmpty).length,
  };
}

const isEmpty = ({ quantity }: PantryItem) => !(quantity > 0);

/** Each ingredient of all pantries once. Without any, the whole catalogue. */
function collectSeedablePantryItems(): PantryItem[] {
  const held = readPantryProfiles().value.flatMap(({ items }) => items);
  const found = new Map<string, PantryItem>();
  for (const item of held.length > 0 ? held : getCatalogueItems().values()) {
    const known = found.get(item.id);
    if (!known || (isEmpty(known) && !isEmpty(item))) found.set(item.id, item);
  }
  return [...found.values()];
}
