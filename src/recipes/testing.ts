import { resolveConnectedMilIngredientIdentity } from "../catalogue/identity/lookup";
import { getCatalogueItems } from "../pantry/catalogueItems";
import type { PantryItem } from "../pantry/pantryRecords";
import { expandIngredientLine } from "../parsing/compoundLines";
import type { RecipeMatchSummary } from "./availability/availabilityRecords";
import { buildCachedFrameworkRecipe, type FrameworkRecipe } from "./recipeCards";
import type { RecipeIngredient, SavedRecipe } from "./recipeRecords";
import { completeSavedRecipe } from "./vault/recipeGuards";

/** A recipe for tests, typed in by hand and empty where they don't say otherwise. */
export function savedRecipe(fields: Partial<SavedRecipe> = {}): SavedRecipe {
  const pancakes: Partial<SavedRecipe> = {
    id: "recipe-1",
    title: "Pancakes",
    sourceType: "manual",
    importMode: "manual",
    servings: 4,
    createdAt: "2027-01-01T08:00:00.000Z",
    updatedAt: "2027-01-01T08:00:00.000Z",
  };
  return { ...completeSavedRecipe(pancakes as SavedRecipe), ...fields };
}

export function recipeIngredient(fields: Partial<RecipeIngredient> = {}): RecipeIngredient {
  return { name: "Flour", quantity: "", unit: "", optional: false, notes: "", ...fields };
}

/** The card of a recipe for which everything is in the house, where a test doesn't say otherwise. */
export function recipeCard(recipe: Partial<SavedRecipe> = {}, fields: Partial<FrameworkRecipe> = {}): FrameworkRecipe {
  const source = savedRecipe(recipe);
  const matchSummary: RecipeMatchSummary = {
    availability: "available",
    availabilityFilter: "ready",
    matchPercentage: 100,
    missingCount: 0,
    missingIngredients: [],
    partialIngredients: [],
    missingFromPantryIngredients: [],
    insufficientStockIngredients: [],
    hasStructuredIngredients: true,
    canMakeNow: true,
    statusLabel: "Ready",
  };
  return { ...buildCachedFrameworkRecipe(source, [], matchSummary, source.servings), ...fields };
}

/** An ingredient of the catalogue as a pantry holds it. */
export function pantryItem(name: string, quantity: number, fields: Partial<PantryItem> = {}): PantryItem {
  const template = getCatalogueItems().get(resolveConnectedMilIngredientIdentity(name)?.ingredientId ?? "");
  if (!template) throw new Error(`The catalogue has no ${name}.`);
  return { ...template, quantity, createdAt: "", updatedAt: "", availableInPantry: true, ...fields };
}

/** What the household added itself. */
export function ownPantryItem(name: string, quantity: number, unit: "g" | "ml" | "each"): PantryItem {
  return pantryItem("Flour", quantity, {
    id: `pantry-custom-${name}`,
    name,
    category: "Custom Ingredients",
    subCategory: "User Added",
    unit,
    defaultPantryUnit: unit,
  });
}

/** A recipe as it is read from its ingredient lines. */
export function recipeOf(lines: readonly string[], fields: Partial<SavedRecipe> = {}): SavedRecipe {
  const ingredients = lines.flatMap(expandIngredientLine).map((read) => recipeIngredient(read));
  return savedRecipe({ ingredients, ...fields });
}
