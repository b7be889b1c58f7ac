import { findConnectedMilIngredientById, findConnectedMilIngredientByNameOrAlias } from "../catalogue/identity/lookup";
import type { PantryItem } from "./pantryRecords";

/** Whether an item counts as there whatever its quantity. What the household says of it wins over the catalogue. */
export function isPantryItemAlwaysInStock(item: PantryItem | undefined): boolean {
  if (!item) return false;
  const ingredient = () =>
    findConnectedMilIngredientById(item.id) ?? findConnectedMilIngredientByNameOrAlias(item.name);
  return item.alwaysInStock ?? ingredient()?.defaultAlwaysInStock === true;
}
