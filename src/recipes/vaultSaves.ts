import { createPrefixedId } from "../base/ids";
import {
  type DuplicateRecipeMatch,
  findDuplicateSavedRecipe,
  normalizeRecipeTitleForDuplicates,
} from "./duplicateRecipes";
import { completeSavedRecipe } from "./recipeGuards";
import type { SavedRecipe } from "./recipeRecords";
import { getNextRecipeReference } from "./recipeReferences";
import { noteImported, refreshFromImport } from "./recipeReimport";
import { changeRecipeVault } from "./recipeVault";
import { normalizeSavedRecipe } from "./savedRecipe";

/** What became of a recipe that was to be saved. For a duplicate, `recipe` is the stored one that stood in its way. */
export type RecipeSaveResult =
  | { readonly status: "created" | "updated"; readonly recipe: SavedRecipe }
  | {
      readonly status: "duplicate";
      readonly recipe: SavedRecipe;
      readonly duplicateReason: DuplicateRecipeMatch["reason"];
    };

/**
 * Saves a recipe: in place of the stored one of its id, or as a new one. One that was imported again from the same link
 * brings the stored one up to date.
 */
export function saveRecipeToVault(recipe: SavedRecipe): RecipeSaveResult {
  return save((stored, now) => {
    const existing = stored.find(({ id }) => id === recipe.id);
    if (existing) return { status: "updated", recipe: prepare(recipe, stored, now, existing) };
    const duplicate = findDuplicateSavedRecipe(recipe, stored);
    if (!duplicate) return { status: "created", recipe: prepare(recipe, stored, now) };
    const refreshed = duplicate.reason === "title" ? undefined : refreshFromImport(duplicate.recipe, recipe);
    if (!refreshed) return toDuplicate(duplicate);
    return { status: "updated", recipe: prepare(refreshed, stored, now, duplicate.recipe) };
  });
}

/** Saves a recipe as a new one only: neither its id nor its link nor its title may be stored already. */
export function saveNewRecipeToVault(recipe: SavedRecipe): RecipeSaveResult {
  return save((stored, now) => {
    const title = normalizeRecipeTitleForDuplicates(recipe.title);
    const findNamesake = () =>
      title === "" ? undefined : stored.find((other) => normalizeRecipeTitleForDuplicates(other.title) === title);
    const sameId = stored.find(({ id }) => id === recipe.id);
    const duplicate = sameId ? undefined : findDuplicateSavedRecipe(recipe, stored);
    if (duplicate) return toDuplicate(duplicate);
    const namesake = sameId ?? findNamesake();
    if (namesake) return toDuplicate({ recipe: namesake, reason: "title" });
    return { status: "created", recipe: prepare(recipe, stored, now) };
  });
}

function toDuplicate({ recipe, reason }: DuplicateRecipeMatch): RecipeSaveResult {
  return { status: "duplicate", recipe, duplicateReason: reason };
}

function save(decide: (stored: readonly SavedRecipe[], now: string) => RecipeSaveResult): RecipeSaveResult {
  const now = new Date().toISOString();
  return changeRecipeVault((stored) => {
    const result = decide(stored, now);
    const { status, recipe } = result;
    if (status === "duplicate") return { recipes: stored, result };
    if (status === "created") return { recipes: [...stored, recipe], result };
    return { recipes: stored.map((other) => (other.id === recipe.id ? recipe : other)), result };
  }).result;
}

/** The recipe as it is stored: under the id, number and time of creation of the existing one, or under new ones. */
function prepare(given: SavedRecipe, stored: readonly SavedRecipe[], now: string, existing?: SavedRecipe): SavedRecipe {
  const recipe = completeSavedRecipe(given);
  return normalizeSavedRecipe({
    ...recipe,
    id: existing?.id ?? createPrefixedId("recipe"),
    recipeRef: existing?.recipeRef || recipe.recipeRef || getNextRecipeReference(stored),
    sourceUrl: recipe.sourceUrl || recipe.videoUrl,
    originalImportedText: recipe.originalImportedText || recipe.recipeText,
    importMode: recipe.importMode || "manual",
    importDebug: existing ? recipe.importDebug : noteImported(recipe),
    createdAt: existing?.createdAt || now,
    updatedAt: now,
  });
}
