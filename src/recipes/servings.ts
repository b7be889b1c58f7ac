import { readNumber, roundTo } from "../base/numbers";
import { countOf } from "../base/text";
import { roundCountQuantity } from "../catalogue/units/displayNumbers";
import type { IngredientQuantity } from "../parsing/parsedRecords";
import { readPlainQuantity } from "./ingredients/recipeQuantity";
import type { RecipeIngredient, SavedRecipe } from "./recipeRecords";

// A recipe that prints no servings can't be scaled, whatever is asked for: its servings are 0.

export interface ScaledRecipe {
  readonly hasKnownServings: boolean;
  readonly originalServings: number;
  readonly desiredServings: number;
  readonly multiplier: number;
  readonly scaledIngredients: readonly ScaledRecipeIngredient[];
}

/** A row with its amounts for the servings chosen. */
interface ScaledRecipeIngredient extends RecipeIngredient {
  readonly originalQuantity: IngredientQuantity;
  readonly originalUnit: string;
  readonly scaledQuantity: IngredientQuantity;
}

type Served = Pick<SavedRecipe, "servings">;

/** The servings to cook for: those desired, else those printed. */
export function resolveDesiredServings(recipe: Served, desired?: number | string): number {
  const printed = readServings(recipe.servings);
  return printed && (readServings(desired) || printed);
}

export function getServingsMultiplier(recipe: Served, desired?: number | string): number {
  const printed = readServings(recipe.servings);
  return printed ? resolveDesiredServings(recipe, desired) / printed : 1;
}

function readServings(value: unknown): number {
  const servings = readNumber(value);
  return Number.isFinite(servings) && servings > 0 ? servings : 0;
}

/** Amounts that are no single number, such as "a pinch", stay as they are. */
export function scaleRecipeQuantity(amount: IngredientQuantity, factor: number): IngredientQuantity {
  if (!Number.isFinite(factor) || factor <= 0) return amount;
  const value = typeof amount === "number" ? amount : readPlainQuantity(amount);
  return value !== undefined && Number.isFinite(value) ? roundTo(value * factor, 3) : amount;
}

export function scaleQuantityForServings(
  amount: IngredientQuantity,
  fromServings: number,
  toServings: number,
): IngredientQuantity {
  return scaleRecipeQuantity(amount, readServings(toServings) / readServings(fromServings));
}

/**
 * The recipe's rows for the servings desired. What kitchens keep by the piece is counted whole: half of three eggs is
 * two. Of what they weigh, half an onion is half an onion.
 */
export function scaleRecipeForServings(recipe: SavedRecipe, desired?: number | string): ScaledRecipe {
  const multiplier = getServingsMultiplier(recipe, desired);
  const scale = (amount: IngredientQuantity, unit: string, { canonicalPantryUnit: stockUnit }: RecipeIngredient) => {
    const scaled = scaleRecipeQuantity(amount, multiplier);
    return stockUnit === "g" || stockUnit === "ml" ? scaled : roundCountQuantity(scaled, unit);
  };
  return {
    hasKnownServings: readServings(recipe.servings) > 0,
    originalServings: readServings(recipe.servings),
    desiredServings: resolveDesiredServings(recipe, desired),
    multiplier,
    scaledIngredients: recipe.ingredients.map((row) => {
      const originalUnit = row.originalUnit ?? row.unit;
      return {
        ...row,
        originalQuantity: scale(row.originalQuantity ?? row.quantity, originalUnit, row),
        originalUnit,
        scaledQuantity: scale(row.quantity, row.unit, row),
      };
    }),
  };
}

/** "4 servings", or the yield that the recipe prints instead. */
export function formatRecipeServingsLabel(
  recipe: Served & Pick<SavedRecipe, "yieldNote">,
  desired?: number | string,
): string {
  const servings = resolveDesiredServings(recipe, desired);
  if (servings) return countOf(servings, "serving");
  const yieldNote = recipe.yieldNote.trim();
  return yieldNote ? `Yield: ${yieldNote}` : "Servings not printed";
}
