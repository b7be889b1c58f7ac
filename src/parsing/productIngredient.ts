import type { ConnectedMilIngredient } from "../catalogue/catalogueData";
import { getCatalogueIndex } from "../catalogue/identity/catalogueIndex";
import { isIngredientDescriptorWord } from "../catalogue/identity/ingredientWords";
import { normalizeConnectedMilKey } from "../catalogue/identity/keys";
import { findConnectedMilIngredientById, resolveConnectedMilIngredientKey } from "../catalogue/identity/lookup";
import {
  findConnectedMilIngredientSpan,
  hasConnectedMilRecipeFormConflict,
  resolveConnectedMilIngredientFromRecipeText,
} from "../catalogue/identity/recipeTextMatch";
import { isAmountWord } from "../catalogue/identity/residualWords";
import { getIngredientStockUnit } from "../catalogue/purchase/stockUnits";
import { type CanonicalPackageQuantity, normalizePackageQuantity } from "../catalogue/units/packageQuantity";

const LONGEST_NAME = 500;

/** The food that a product's name speaks of. */
export interface NamedFood {
  readonly ingredient: ConnectedMilIngredient;
  /** The product is that food, and not only made with it or named after it, as "Mint Toothpaste" is. */
  readonly isCertain: boolean;
}

/** What a product's name says without its brand: "Apple Tree Butter" by "Apple Tree" is butter. */
export function findFoodOfProduct(fullName: string, brand = ""): NamedFood | undefined {
  if (fullName.length > LONGEST_NAME) return undefined;
  const name = withoutBrand(fullName, brand);
  const isMeatless = MEATLESS.test(name);
  const meatless = isMeatless ? findMeatless(name) : undefined;
  const food = meatless ?? findNamedLast(normalizeConnectedMilKey(name).split(" "));
  if (food && !hasConnectedMilRecipeFormConflict(food.ingredientId, name)) {
    return toNamedFood(food, !OTHER_GOODS.test(name) && isMeatless === (meatless !== undefined));
  }
  return toNamedFood(findConnectedMilIngredientSpan(name)?.identity, false);
}

/** "Veg Sausages" are no pork sausages. */
const MEATLESS = /\b(?:veg|veggie|vegetarian|vegan|meat[- ]free|plant[- ]based)\b/i;

/** The food that all words name, and not only the last ones. */
function findMeatless(name: string): ConnectedMilIngredient | undefined {
  const find = (word: string) =>
    resolveConnectedMilIngredientFromRecipeText(name.replace(/\b(?:veg|veggie)\b/gi, word)) ?? undefined;
  return find("vegetarian") ?? find("vegetable");
}

function withoutBrand(name: string, brand: string): string {
  const [words, own] = [name, brand].map((text) => normalizeConnectedMilKey(text));
  if (!own || !words!.startsWith(`${own} `)) return name;
  // The key has other letters than the name, and the same words.
  const rest = name.trim().split(/\s+/).slice(brand.trim().split(/\s+/).length).join(" ");
  return normalizeConnectedMilKey(rest) ? rest : name;
}

function toNamedFood(ingredient: ConnectedMilIngredient | undefined, isCertain: boolean): NamedFood | undefined {
  return ingredient && ingredient.ingredientStatus !== "retired" ? { ingredient, isCertain } : undefined;
}

/** What it is stands last: behind it come only sizes, descriptions and what it lies in. */
function findNamedLast(words: readonly string[], index = getCatalogueIndex()): ConnectedMilIngredient | undefined {
  const besides = words.findIndex((word, at) => at > 0 && BESIDES.has(word));
  let end = besides < 0 ? words.length : besides;
  const isPlain = (word: string) => isAmountWord(word) || isIngredientDescriptorWord(word);
  while (end > 0) {
    for (let start = Math.max(0, end - index.longestName); start < end; start += 1) {
      const food = resolveConnectedMilIngredientKey(words.slice(start, end).join(" "), index);
      if (food) return food;
    }
    if (!isPlain(words[end - 1]!)) return undefined;
    end -= 1;
  }
  return undefined;
}

const BESIDES: ReadonlySet<string> = new Set(["in", "with"]);
/** Goods that are called after a food, whatever stands last. */
const OTHER_GOODS =
  /\b(cat|dog|pet|puppy|kitten|shampoo|conditioner|lotion|soap|toothpaste|mouthwash|detergent|dishwashing|cleaner|candle|wipes|freshener)\b/i;

/** The catalogue's ingredient that a product's name names. */
export function findConnectedMilIngredientForProductName(name: string): ConnectedMilIngredient | undefined {
  return findFoodOfProduct(name)?.ingredient;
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
