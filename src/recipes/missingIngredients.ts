import { resolveConnectedMilIngredientIdentity } from "../catalogue/identity/lookup";
import { getCatalogueItems } from "../pantry/catalogueItems";
import { saveCustomPantryItemToProfiles } from "../pantry/customIngredients";
import { createCustomPantryProfileFromIngredients } from "../pantry/pantryEditing";
import { isMasterPantryProfile } from "../pantry/pantryNames";
import { activateExistingPantryIngredient } from "../pantry/pantryOperations";
import { readCanonicalPantryStockItems, readPantryProfiles } from "../pantry/pantryReaders";
import type { PantryItem } from "../pantry/pantryRecords";
import { withStoredData } from "../storage/withStoredData";
import { settleRecipe } from "./availability/requirements";
import type { SavedRecipe } from "./recipeRecords";
import { saveReviewedRecipeWithDisplayMediaToVault } from "./saveRecipe";
import { applyRecipeEdits } from "./vault/recipeEdits";
import { readRecipeVault } from "./vault/vaultStore";

// What can be done about an ingredient that a recipe lacks. Both answer with what to tell the user.

declare module "../shell/pagePart" {
  interface PageActions {
    readonly addMissingToPantry: typeof addMissingToPantry;
    readonly deleteMissingIngredient: typeof deleteMissingIngredient;
  }
}

/** An ingredient for one of the pantries, or for a new one. */
interface MissingIngredientRequest {
  readonly name: string;
  readonly targetPantryProfileId?: string | undefined;
  readonly newPantryName?: string | undefined;
}

/** Puts the ingredient into a pantry, without stock. What neither catalogue nor household knows becomes its own. */
export async function addMissingToPantry(request: MissingIngredientRequest): Promise<string> {
  const name = request.name.trim();
  if (name === "") throw new Error("Choose an ingredient to add.");
  await withStoredData(() => addToPantry(name, request));
  return `${name} added to pantry.`;
}

function addToPantry(name: string, request: MissingIngredientRequest): void {
  const newPantryName = request.newPantryName?.trim();
  const target = readPantryProfiles().value.find(({ id }) => id === request.targetPantryProfileId?.trim());
  if (!newPantryName && (!target || isMasterPantryProfile(target))) {
    throw new Error("Choose an available pantry or enter a new pantry name.");
  }
  const item = findKnownItem(name);
  if (!item) {
    saveCustomPantryItemToProfiles({
      name,
      unit: "g",
      notes: "Added from recipe missing ingredients.",
      ...(newPantryName ? { newPantryName } : { targetPantryProfileIds: [target!.id] }),
    });
  } else if (newPantryName) createCustomPantryProfileFromIngredients(newPantryName, [item]);
  else activateExistingPantryIngredient(item.id, [target!.id], item);
}

/** The catalogue's ingredient of this name, else the one that the household added before. */
function findKnownItem(name: string): PantryItem | undefined {
  const ingredient = resolveConnectedMilIngredientIdentity(name);
  if (ingredient) return getCatalogueItems().get(ingredient.ingredientId);
  return readCanonicalPantryStockItems().find((item) => item.name.toLowerCase() === name.toLowerCase());
}

/**
 * Takes an ingredient out of the recipe as it was shown: all rows that it stands for, also where somebody has changed
 * them since.
 */
export async function deleteMissingIngredient(
  recipe: SavedRecipe,
  ingredient: { readonly name: string; readonly sourceIndexes: readonly number[] },
): Promise<string> {
  const ingredients = recipe.ingredients.filter((_, at) => !ingredient.sourceIndexes.includes(at));
  const edited = { ...recipe, ingredients };
  const stored = readRecipeVault().value.find(({ id }) => id === recipe.id);
  const current = stored && settleRecipe(stored);
  const left = current && applyRecipeEdits(current, edited, recipe);
  if (!left || left.ingredients.length === current.ingredients.length) {
    return `${ingredient.name} was not found in this recipe.`;
  }
  await saveReviewedRecipeWithDisplayMediaToVault(edited, undefined, { madeFrom: recipe });
  return `${ingredient.name} deleted from this recipe.`;
}
