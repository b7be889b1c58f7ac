import { mapChanged } from "../base/reuse";
import { IMPORTED_RECIPES_BOOK_ID } from "./books/builtInRecipeBooks";
import { isRecipeAtDestination, listRecipeBookDestinations } from "./books/destinations";
import { applyDefaultRecipeBookPlacement } from "./books/holdingBooks";
import { readRecipeBookStructure } from "./books/recipeBookStructure";
import { placeRecipeInRecipeBook, removeRecipeBookPlacement } from "./recipeBooks";
import type { RecipeBookPlacement, RecipeBookStructure, SavedRecipe } from "./recipeRecords";
import { changeRecipeVault } from "./vault/vaultStore";

/**
 * Puts recipes at a place, all in one write. Moved ones stand nowhere else then, copied ones also where they stood in
 * other books. Answers with the recipes that stand there by now; null where the place is gone, and nothing changed.
 */
export function fileRecipes(
  recipeIds: readonly string[],
  place: RecipeBookPlacement,
  mode: "move" | "copy",
): readonly SavedRecipe[] | null {
  const structure = readRecipeBookStructure();
  const isPlace = listRecipeBookDestinations(structure).some(
    ({ bookId, chapterId }) => bookId === place.bookId && chapterId === place.chapterId,
  );
  if (!isPlace) return null;
  const wanted = new Set(recipeIds);
  const now = new Date().toISOString();
  const { recipes } = changeRecipeVault((stored) => ({
    recipes: mapChanged(stored, (recipe) => {
      if (!wanted.has(recipe.id) || (mode === "copy" && isRecipeAtDestination(recipe, place))) return recipe;
      return confirmPlace(placeRecipeInRecipeBook(recipe, place, mode, structure, now), now);
    }),
  }));
  return recipes.filter(({ id }) => wanted.has(id));
}

/** Left to itself, a photographed recipe would go on from Imported Recipes to the book of its kind. */
function confirmPlace(recipe: SavedRecipe, now: string): SavedRecipe {
  if (applyDefaultRecipeBookPlacement(recipe) === recipe) return recipe;
  return { ...recipe, importDebug: { ...recipe.importDebug, automaticRecipeDestinationConfirmedAt: now } };
}

export interface TakenRecipe {
  /** "imported": that was its only place, and it stands in the book for imports now. */
  readonly status: "removed" | "imported" | "placement-not-found" | "last-placement-retained";
  readonly recipe: SavedRecipe;
}

/** Takes a recipe from one of its places. It always stands somewhere, and from Imported Recipes it can't fall any further. */
export function takeRecipeFromPlace(
  recipe: SavedRecipe,
  place: RecipeBookPlacement,
  structure: RecipeBookStructure,
  now = new Date().toISOString(),
): TakenRecipe {
  const removal = removeRecipeBookPlacement(recipe, place, structure, now);
  if (removal.status !== "last-placement-retained" || place.bookId === IMPORTED_RECIPES_BOOK_ID) return removal;
  const imported = placeRecipeInRecipeBook(recipe, { bookId: IMPORTED_RECIPES_BOOK_ID }, "move", structure, now);
  return { status: "imported", recipe: applyDefaultRecipeBookPlacement(imported) };
}

/** The same for a stored recipe; null where there is none any more. */
export function takeStoredRecipeFromPlace(recipeId: string, place: RecipeBookPlacement): TakenRecipe | null {
  const structure = readRecipeBookStructure();
  return changeRecipeVault((stored) => {
    const recipe = stored.find(({ id }) => id === recipeId);
    const taken = recipe ? takeRecipeFromPlace(recipe, place, structure) : null;
    if (!taken || taken.recipe === recipe) return { recipes: stored, taken };
    return { recipes: stored.map((other) => (other === recipe ? taken.recipe : other)), taken };
  }).taken;
}
