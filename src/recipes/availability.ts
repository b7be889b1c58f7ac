import type { PantryItem } from "../pantry/pantryRecords";
import type {
  IngredientAvailability,
  RecipeAvailabilitySnapshot,
  RecipeAvailabilitySummary,
} from "./availability/availabilityRecords";
import { mergeDuplicateAvailabilityRows } from "./availability/duplicateRows";
import { createRecipeAvailabilityPantryIndex } from "./availability/pantryIndex";
import { getRecipeRequirements } from "./availability/requirements";
import { evaluateRows } from "./availability/rowAvailability";
import type { SavedRecipe } from "./recipeRecords";

/** How a recipe's ingredients meet the pantry items, at the servings given or else those that it prints. */
export function calculateRecipeAvailabilitySnapshot(
  recipe: SavedRecipe,
  pantryItems: readonly PantryItem[],
  targetServings: number = recipe.servings || 1,
  pantryIndex = createRecipeAvailabilityPantryIndex(pantryItems),
): RecipeAvailabilitySnapshot {
  const { rows, ...about } = getRecipeRequirements(recipe, targetServings);
  const entriesOfRows = evaluateRows(rows, pantryIndex);
  const ingredients = mergeDuplicateAvailabilityRows(entriesOfRows.flat());
  return {
    recipeId: about.recipeId,
    recipeTitle: about.recipeTitle,
    targetServings: about.targetServings,
    sourceIngredientMatches: entriesOfRows.map((entries, sourceIndex) => ({
      sourceIndex,
      matchedPantryItems: [...new Set(entries.flatMap((entry) => entry.matchedPantryItem ?? []))],
    })),
    ingredients,
    summary: summarize(ingredients),
  };
}

function summarize(ingredients: readonly IngredientAvailability[]): RecipeAvailabilitySummary {
  const required = ingredients.filter(({ optional }) => !optional);
  const optional = ingredients.filter((entry) => entry.optional);
  const count = (status: IngredientAvailability["status"]) =>
    required.filter((entry) => entry.status === status).length;
  const availableCount = count("available");
  const partialCount = count("partial");
  const blockingIngredients = required.filter(({ status }) => status !== "available");
  const share = required.length > 0 ? (availableCount + partialCount / 2) / required.length : 0;
  return {
    requiredIngredientCount: required.length,
    availableCount,
    partialCount,
    missingCount: count("missing"),
    incompatibleCount: count("incompatible-unit"),
    optionalCount: optional.length,
    optionalMissingCount: optional.filter(isOptionalMissing).length,
    blockingIngredients,
    readinessScore: Math.round(share * 100),
    readinessLabel: labelReadiness(required.length, blockingIngredients.length, availableCount, partialCount),
  };
}

function isOptionalMissing({ status, matchedPantryItem, pantryQuantity }: IngredientAvailability): boolean {
  return status !== "available" && (status !== "optional" || !matchedPantryItem || pantryQuantity <= 0);
}

function labelReadiness(
  required: number,
  blocking: number,
  available: number,
  partial: number,
): RecipeAvailabilitySummary["readinessLabel"] {
  if (required === 0) return "Not Ready";
  if (blocking === 0) return "Ready";
  if (blocking === 1 && available > 0) return "Nearly Ready";
  return available + partial > 0 ? "Missing Items" : "Not Ready";
}
