import { resolveIngredient } from "../text/catalogueNames";
import { hasLeadingQuantityOrUnitEvidence } from "../text/lineDetectors";

/** Aisles of food that somebody has made by a recipe. */
const MADE_FOOD = new Set([
  "Breads, Rolls & Buns",
  "Bread & Flatbread",
  "Flatbreads, Wraps & Shells",
  "Biscuits, Cookies & Crackers",
  "Cakes & Quick Breads",
  "Desserts & Frozen Treats",
  "Dips & Spreads",
  "Dressings & Vinaigrettes",
  "Herb Sauces & Pesto",
  "Jams, Preserves & Fruit Spreads",
  "Pasta & Pizza Sauces",
  "Prepared Meat",
  "Ready Meals",
  "Salsas & Mexican Sauces",
]);

/** «Hummus» above a list with amounts is what is made, and nothing to buy. */
export function withoutDishName(lines: readonly string[], text: string): readonly string[] {
  const [first = "", ...others] = lines;
  const food = others.slice(0, 2).every(hasLeadingQuantityOrUnitEvidence) ? resolveIngredient(first) : undefined;
  const isApart = /^\s*[^\n]+\n\s*\n[^\n]+\n[^\n]*\S/.test(text);
  return food && others.length > 1 && (isApart || MADE_FOOD.has(food.subcategory)) ? others : lines;
}
