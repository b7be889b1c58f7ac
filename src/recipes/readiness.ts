import { isFilledText } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import type { PantryItem } from "../pantry/pantryRecords";
import { calculateRecipeAvailabilitySnapshot } from "./availability";
import type {
  AvailabilityFilter,
  IngredientAvailability,
  RecipeAvailabilitySnapshot,
  RecipeMatchSummary,
} from "./availability/availabilityRecords";
import { mergeMissingIngredientLines, toMissingIngredientLine } from "./availability/missingLines";
import { createRecipeAvailabilityPantryIndex, signSupplies } from "./availability/pantryIndex";
import { getRecipeRequirements, type RecipeRequirements } from "./availability/requirements";
import type { SavedRecipe } from "./recipeRecords";

export { calculateRecipeAvailabilitySnapshot as getRecipeAvailabilitySnapshot } from "./availability";

/**
 * How ready a recipe is, and what shopping has to bring for it. The latest summary is kept: most changes of a pantry
 * touch few recipes.
 */
export function calculateRecipeMatchSummary(
  recipe: SavedRecipe,
  pantryItems: readonly PantryItem[],
  servings = recipe.servings || 1,
  pantryIndex = createRecipeAvailabilityPantryIndex(pantryItems),
): RecipeMatchSummary {
  const requirements = getRecipeRequirements(recipe, servings);
  const latest = latestOf(requirements);
  const supplies = signSupplies(requirements, pantryIndex);
  if (latest.supplies !== supplies) {
    const snapshot = calculateRecipeAvailabilitySnapshot(recipe, pantryItems, servings, pantryIndex);
    latest.summary = summarizeRecipeAvailability(recipe, snapshot);
    latest.supplies = supplies;
  }
  return latest.summary!;
}

const latestOf = memoizeByObject(
  (_requirements: RecipeRequirements): { supplies?: string; summary?: RecipeMatchSummary } => ({}),
);

export function summarizeRecipeAvailability(
  recipe: SavedRecipe,
  { ingredients, summary }: RecipeAvailabilitySnapshot,
): RecipeMatchSummary {
  if (!hasNamedIngredient(recipe)) return { ...NOTHING_MISSING, ...NEEDS_TEXT };
  const required = ingredients.filter(({ optional }) => !optional);
  const blocking = required.filter(({ status, reviewReason }) => status !== "available" && reviewReason !== "identity");
  const lines = blocking.map((entry) => ({ entry, line: toMissingIngredientLine(entry) }));
  const toLines = (isListed: (entry: IngredientAvailability) => boolean) =>
    mergeMissingIngredientLines(lines.filter(({ entry }) => isListed(entry)).map(({ line }) => line));
  const missingFromPantryIngredients = toLines(({ matchedPantryItem }) => !matchedPantryItem);
  const insufficientStockIngredients = toLines(({ matchedPantryItem }) => matchedPantryItem !== undefined);
  const missingCount = missingFromPantryIngredients.length + insufficientStockIngredients.length;
  const needsReview = required.some(({ reviewReason }) => reviewReason === "identity");
  return {
    ...(needsReview ? NEEDS_REVIEW : COUNTS[Math.min(missingCount, COUNTS.length - 1)]!),
    matchPercentage: summary.readinessScore,
    missingCount,
    missingIngredients: toLines(({ status }) => status !== "partial"),
    partialIngredients: toLines(({ status }) => status === "partial"),
    missingFromPantryIngredients,
    insufficientStockIngredients,
    hasStructuredIngredients: true,
  };
}

/** Whether the recipe names anything to look for in a pantry. */
export function hasNamedIngredient({ ingredients }: SavedRecipe): boolean {
  return ingredients.some(({ name }) => isFilledText(name));
}

type Verdict = Pick<RecipeMatchSummary, "availability" | "availabilityFilter" | "statusLabel" | "canMakeNow">;

const verdict = (
  availability: Verdict["availability"],
  availabilityFilter: AvailabilityFilter,
  statusLabel: string,
): Verdict => ({ availability, availabilityFilter, statusLabel, canMakeNow: availability === "available" });

const NEEDS_TEXT = verdict("needs-text", "all", "Needs recipe text");
const NEEDS_REVIEW = verdict("unknown", "all", "Needs Review");

/** By the number of ingredients that are missing or short. */
const COUNTS = [
  verdict("available", "ready", "Ready Now"),
  verdict("partial", "one-away", "Needs 1 Ingredient"),
  verdict("partial", "two-away", "Needs 2 Ingredients"),
  verdict("partial", "three-away", "Needs 3 Ingredients"),
  verdict("missing", "four-plus", "Needs 4+ Ingredients"),
];

/** A summary without any lines, of a recipe without a named ingredient. */
export const NOTHING_MISSING = {
  matchPercentage: 0,
  missingCount: 0,
  missingIngredients: [],
  partialIngredients: [],
  missingFromPantryIngredients: [],
  insufficientStockIngredients: [],
  hasStructuredIngredients: false,
} as const;
