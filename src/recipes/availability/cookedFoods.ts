import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";

/** What a gram of dry food weighs once it is cooked, by its aisle. */
const COOKED_WEIGHTS = new Map([
  ["Rice", 2.4],
  ["Pasta & Noodles", 2.2],
  ["Whole Grains", 2.8],
  ["Beans", 2.4],
  ["Lentils", 2.4],
  ["Chickpeas", 2.4],
  ["Mixed & Split Pulses", 2.4],
]);

// "Cooked rice" is measured cooked, "rice, cooked as the packet says" dry.
const COOKED_FOOD =
  /(?<!\b(?:un|par|half|not)[- ]?)(?:cooked|boiled|steamed|leftover|day-old)(?:(?:,| and)? (?:drained|rinsed|cooled|cold|chilled|warm|hot))* (?!(?:according|and|as|at|for|in|per|separately|then|to|until|with)\b)[a-z]|\(cooked\)/i;

/** How many times heavier the food is in the amount that a recipe asks for than in the cupboard. */
export function getCookedWeight(ingredientId: string | undefined, words: string): number {
  const food = COOKED_FOOD.test(words) ? findConnectedMilIngredientById(ingredientId ?? "") : undefined;
  // What is sold in tins is cooked already.
  return food && food.shoppingPackageLabel !== "tin" ? (COOKED_WEIGHTS.get(food.subcategory) ?? 1) : 1;
}
