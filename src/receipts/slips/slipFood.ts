import { findFoodOfProduct } from "../../products/productIngredient";

/** How shops say that they weigh it themselves. */
const SOLD_LOOSE = /\b(?:loose|per kg|p\/kg)\b/gi;

/** The food that a line's own words name beyond doubt. */
export function findFoodOfLine(description: string): string | undefined {
  const named = findFoodOfProduct(description.replace(SOLD_LOOSE, " "));
  return named?.isCertain ? named.ingredient.ingredientId : undefined;
}
