import { createPrefixedId } from "../../base/ids";
import type { SavedRecipe } from "../recipeRecords";
import { normalizeSavedRecipe } from "../savedRecipe";
import {
  type DuplicateRecipeMatch,
  findDuplicateSavedRecipe,
  normalizeRecipeTitleForDuplicates,
} from "./duplicateRecipes";
import { completeSavedRecipe } from "./recipeGuards";
import { chooseRecipeReference } from "./recipeReferences";
import { noteImported, refreshFromImport } from "./recipeReimport";
import { changeRecipeVault } from "./vaultStore";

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
  return save(recipe, (given, stored, now) => {
    const existing = stored.find(({ id }) => id === given.id);
    if (existing) return { status: "updated", recipe: prepare(given, stored, now, existing) };
    const duplicate = findDuplicateSavedRecipe(given, stored);
    if (!duplicate) return { status: "created", recipe: prepare(given, stored, now) };
    const refreshed = duplicate.reason === "title" ? undefined : refreshFromImport(duplicate.recipe, given);
    if (!refreshed) return toDuplicate(duplicate);
    return { status: "updated", recipe: prepare(refreshed, stored, now, duplicate.recipe) };
  });
}

/** Saves a recipe as a new one only: neither its id nor its link nor its title may be stored already. */
export function saveNewRecipeToVault(recipe: SavedRecipe): RecipeSaveResult {
  return save(recipe, (given, stored, now) => {
    const sameId = stored.find(({ id }) => id === given.id);
    const duplicate = sameId ? undefined : findDuplicateSavedRecipe(given, stored);
    if (duplicate) return toDuplicate(duplicate);
    const namesake = sameId ?? findNamesake(given.title, stored);
    if (namesake) return toDuplicate({ recipe: namesake, reason: "title" });
    return { status: "created", recipe: prepare(given, stored, now) };
  });
}

function findNamesake(title: string, recipes: readonly SavedRecipe[]): SavedRecipe | undefined {
  const wanted = normalizeRecipeTitleForDuplicates(title);
  return recipes.find((recipe) => wanted !== "" && normalizeRecipeTitleForDuplicates(recipe.title) === wanted);
}

function toDuplicate({ recipe, reason }: DuplicateRecipeMatch): RecipeSaveResult {
  return { status: "duplicate", recipe, duplicateReason: reason };
}

function save(
  recipe: SavedRecipe,
  decide: (given: SavedRecipe, stored: readonly SavedRecipe[], now: string) => RecipeSaveResult,
): RecipeSaveResult {
  const given = completeSavedRecipe(recipe);
  const now = new Date().toISOString();
  const { recipes, result } = changeRecipeVault((stored) => {
    const result = decide(given, stored, now);
    if (result.status === "duplicate") return { recipes: stored, result };
    const { status, recipe: saved } = result;
    const others = stored.map((other) => (other.id === saved.id ? saved : other));
    return { recipes: status === "created" ? [...stored, saved] : others, result };
  });
  if (result.status === "duplicate") return result;
  // Its number may have been taken by an earlier recipe.
  return { ...result, recipe: recipes.find(({ id }) => id === result.recipe.id) ?? result.recipe };
}

/** The recipe as it is stored: under the id, number and time of creation of the existing one, or under new ones. */
function prepare(
  recipe: SavedRecipe,
  stored: readonly SavedRecipe[],
  now: string,
  existing?: SavedRecipe,
): SavedRecipe {
  return normalizeSavedRecipe({
    ...recipe,
    id: existing?.id ?? createPrefixedId("recipe"),
    recipeRef: existing?.recipeRef || chooseRecipeReference(recipe, stored),
    sourceUrl: recipe.sourceUrl || recipe.videoUrl,
    originalImportedText: recipe.originalImportedText || recipe.recipeText,
    importMode: recipe.importMode || "manual",
    importDebug: existing ? recipe.importDebug : noteImported(recipe),
    createdAt: existing ? existing.createdAt : now,
    updatedAt: now,
  });
}
