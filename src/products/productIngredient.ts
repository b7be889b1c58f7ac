import type { ConnectedMilIngredient } from "../catalogue/catalogueData";
import { findConnectedMilIngredientById, findConnectedMilIngredientByNameOrAlias } from "../catalogue/identity/lookup";
import { findConnectedMilIngredientSpan } from "../catalogue/identity/recipeTextMatch";
import { getIngredientStockUnit } from "../catalogue/purchase/stockUnits";
import { type CanonicalPackageQuantity, normalizePackageQuantity } from "../catalogue/units/packageQuantity";

const LONGEST_NAME = 500;

/** The catalogue's ingredient that a product's name names. */
export function findConnectedMilIngredientForProductName(name: string): ConnectedMilIngredient | undefined {
  if (name.length > LONGEST_NAME) return undefined;
  const found = findConnectedMilIngredientByNameOrAlias(name) ?? findConnectedMilIngredientSpan(name)?.identity;
  return found?.ingredientStatus === "retired" ? undefined : found;
}

/** The size of a package as an ingredient's stock counts it. Pieces are for what is stocked by the piece. */
export function normalizeReceiptPackageAmount(
  quantity: unknown,
  unit: unknown,
  ingredientId: string | undefined,
): CanonicalPackageQuantity | undefined {
  const size = normalizePackageQuantity(quantity, unit);
  if (size?.unit !== "each") return size;
  const ingredient = findConnectedMilIngredientById(ingredientId ?? "");
  return ingredient && getIngredientStockUnit(ingredient) === "each" ? size : undefined;
}
