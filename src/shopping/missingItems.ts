import { collapseSpaces } from "../base/text";
import type { UnitSystem } from "../catalogue/units/unitSystems";
import type { PantryItem } from "../pantry/pantryRecords";
import { readNotes } from "../recipes/ingredients/lineCounts";
import { getRecipeAvailabilitySnapshot, summarizeRecipeAvailability } from "../recipes/readiness";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { buildRecipeShoppingItems, type ShoppingLine } from "./buildShoppingList";
import type { ShoppingListItem } from "./shoppingRecords";

/** What a recipe lacks, a new row for each line of it. */
export function listMissingShoppingItems(
  recipe: SavedRecipe,
  pantryItems: readonly PantryItem[],
  servings: number,
  unitSystem?: UnitSystem,
): ShoppingListItem[] {
  const snapshot = getRecipeAvailabilitySnapshot(recipe, pantryItems, servings);
  const { missingIngredients, partialIngredients } = summarizeRecipeAvailability(recipe, snapshot);
  const lines = [...missingIngredients, ...partialIngredients].map((line): ShoppingLine => {
    const entry = snapshot.ingredients.find(({ recipeIngredientName }) => recipeIngredientName === line.name);
    const row = recipe.ingredients[entry?.sourceIndexes[0] ?? -1];
    const typed = row ? collapseSpaces(`${row.quantity} ${row.unit} ${row.name}`) : "";
    const sourceIngredientLine = row?.sourceIngredientLine || row?.originalText || typed;
    return { ...line, notes: readNotes({ ...line, sourceIngredientLine }), sourceIngredientLine };
  });
  return buildRecipeShoppingItems(recipe, lines, unitSystem, pantryItems);
}
