/*
 * Makes the fingerprints by which a kept result is matched to its recipe and pantry. Both are
 * remembered by object, so a record has to be replaced, not changed in place, for its signature to
 * change.
 */
import { hashCodeUnits } from "../../base/fingerprint";
import { memoizeByObject } from "../../base/memo";
import { isCustomPantryIngredient } from "../../catalogue/display/templates";
import type { PantryItem } from "../../pantry/pantryRecords";
import type { SavedRecipe } from "../recipeRecords";

// Short texts that change with all that a recipe's readiness and card are made from.

function hashAvailabilitySignature(facts: unknown): string {
  // Order counts in JSON, so moving a pantry item changes the signature as well.
  return hashCodeUnits(JSON.stringify(facts)).toString(36);
}

/** The signature of a recipe at the household's servings. It is worked out once for each. */
export function signRecipe(recipe: SavedRecipe, desiredServings: number): string {
  // Only the latest servings are remembered: going from 4 to 6 and back to 4 hashes the same
  // recipe three times.
  const latest = latestOf(recipe);
  if (latest.desiredServings !== desiredServings) {
    const { id, updatedAt, title, recipeRef, servings, category, notes, importSourceNotes } = recipe;
    latest.desiredServings = desiredServings;
    latest.signature = hashAvailabilitySignature({
      id,
      updatedAt,
      title,
      recipeRef,
      servings,
      desiredServings,
      category,
      thumbnailUrl: recipe.displayImageMediaId || recipe.thumbnailUrl,
      notes,
      importSourceNotes,
      instructionsLength: recipe.instructions.length,
      ingredients: recipe.ingredients.map(({ name, quantity, unit, optional, notes }) => ({
        name,
        quantity,
        unit,
        optional,
        notes,
      })),
    });
  }
  return latest.signature;
}

/**
 * NaN equals no number, so the first call always hashes and the empty signature is never returned.
 */
const latestOf = memoizeByObject((_recipe: SavedRecipe) => ({ desiredServings: Number.NaN, signature: "" }));

/**
 * Notes are left out, so editing them asks for no recalculation.
 */
export const signPantry = memoizeByObject((items: readonly PantryItem[]): string =>
  hashAvailabilitySignature(
    items.map((item) => [
      item.id,
      item.name,
      item.quantity,
      item.unit,
      item.defaultPantryUnit,
      item.alwaysInStock,
      item.availableInPantry,
      isCustomPantryIngredient(item),
      item.isExcluded,
    ]),
  ),
);
