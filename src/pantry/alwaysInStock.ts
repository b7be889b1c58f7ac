import { findConnectedMilIngredientById, findConnectedMilIngredientByNameOrAlias } from "../catalogue/identity/lookup";
import type { PantryItem } from "./pantryRecords";

/** What people read of it where there is no amount. */
export const ALWAYS_IN_STOCK = "Always in stock";

/** Whether an item counts as there whatever its quantity. What the household says of it wins over the catalogue. */
export function isPantryItemAlwaysInStock(item: PantryItem | undefined): boolean {
  return item !== undefined && (item.alwaysInStock ?? isAlwaysInStockByDefault(item.id, item.name));
}

/** Whether every kitchen is taken to have it, also where no pantry lists it. */
export function isAlwaysInStockByDefault(ingredientId: string, name = ""): boolean {
  const ingredient = findConnectedMilIngredientById(ingredientId) ?? findConnectedMilIngredientByNameOrAlias(name);
  return ingredient?.defaultAlwaysInStock === true;
}
