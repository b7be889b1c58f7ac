import { indexFirst } from "../base/groups";
import { memoizeByObject } from "../base/memo";
import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import { resolveConnectedMilIngredientIdentity } from "../catalogue/identity/lookup";
import { convertUnitQuantity } from "../catalogue/units/convert";
import { normalizeUnitAlias } from "../catalogue/units/unitRegistry";
import { getCatalogueItems, isBuiltInIngredient } from "../pantry/catalogueItems";
import type { PantryItem } from "../pantry/pantryRecords";
import { getIngredientIdentityKey } from "../recipes/ingredients/ingredientTexts";
import type { ShoppingListItem } from "./shoppingRecords";

type Named = Pick<ShoppingListItem, "name" | "ingredientId">;

/**
 * The pantry's ingredient that a row stands for. What isn't in the pantry is measured and bought as the catalogue
 * says: most of a shopping list is that.
 */
export function findShoppedItem(row: Named, pantryItems: readonly PantryItem[]): PantryItem | undefined {
  const id = findShoppedId(row, pantryItems);
  return id ? (indexIds(pantryItems).get(id) ?? getCatalogueItems().get(id)) : undefined;
}

/** The key that rows for the same ingredient share. */
export function shoppingItemIdentityKey(row: Named, pantryItems: readonly PantryItem[]): string {
  const id = findShoppedId(row, pantryItems);
  return id ? `pantry:${id}` : `name:${row.name.trim().toLowerCase()}`;
}

function findShoppedId({ name, ingredientId }: Named, pantryItems: readonly PantryItem[]): string | undefined {
  if (ingredientId) return resolveConnectedMilIngredientId(ingredientId);
  const key = getIngredientIdentityKey(name);
  // "Apricot (Dried)" is a name of its own, and no apricot.
  const known = resolveConnectedMilIngredientIdentity(name) ?? resolveConnectedMilIngredientIdentity(key);
  return known?.ingredientId ?? indexOwnNames(pantryItems).get(key)?.id;
}

const indexIds = memoizeByObject((items: readonly PantryItem[]) => indexFirst(items, ({ id }) => id));

/** What the household added itself, which only its name can tell. */
const indexOwnNames = memoizeByObject((items: readonly PantryItem[]) =>
  indexFirst(
    items.filter(({ id }) => !isBuiltInIngredient(id)),
    ({ name }) => getIngredientIdentityKey(name),
  ),
);

/** The unit in which an ingredient is stocked and shopped for. */
export function getPantryUnit({ unit, packageSizes = [] }: PantryItem): string {
  return unit.trim() || packageSizes.find((size) => size.active && size.unit)?.unit || "";
}

/** An ingredient's amount in another unit, where it is known. */
export function convertAmount(quantity: number, fromUnit: string, toUnit: string, of: Named): number | undefined {
  if (isSameUnitText(fromUnit, toUnit)) return quantity;
  const { ingredientId, name: ingredientName } = of;
  const converted = convertUnitQuantity({ quantity, fromUnit, toUnit, ingredientId, ingredientName });
  return converted.ok ? converted.quantity : undefined;
}

export function isSameUnitText(first: string, second: string): boolean {
  return normalizeUnitAlias(first) === normalizeUnitAlias(second);
}
