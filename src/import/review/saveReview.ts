import { keepUnchanged } from "../../base/reuse";
import { refuseMixedRows } from "../../recipes/ingredients/typedLines";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { normalizeSavedRecipe } from "../../recipes/savedRecipe";
import { saveReviewedRecipeWithDisplayMediaToVault } from "../../recipes/saveRecipe";
import { findDuplicateSavedRecipe } from "../../recipes/vault/duplicateRecipes";
import { readRecipeVault } from "../../recipes/vault/vaultStore";
import { normalizeImportDraftForReview } from "./reviewedRecipe";

export type ReviewSave =
  | { readonly status: "saved" | "known"; readonly recipe: SavedRecipe }
  /** Another recipe stands in the way, and the review holds more than it does, or an amount has no food. Nothing was saved. */
  | { readonly status: "refused"; readonly message: string };

/** Saves a reviewed recipe. `savedId` is its id when an earlier try has saved it already. */
export async function saveReviewedImport(reviewed: SavedRecipe, savedId?: string): Promise<ReviewSave> {
  const refusal = refuseMixedRows(reviewed.ingredients);
  if (refusal) return { status: "refused", message: refusal };
  const recipe = normalizeImportDraftForReview(savedId ? { ...reviewed, id: savedId } : reviewed);
  const duplicate = savedId ? null : findDuplicateSavedRecipe(recipe, readRecipeVault().value);
  if (duplicate && holdsMore(recipe, duplicate.recipe)) {
    return { status: "refused", message: describeDuplicate(duplicate.recipe, duplicate.reason === "title") };
  }
  const result = await saveReviewedRecipeWithDisplayMediaToVault(recipe);
  return { status: result.status === "duplicate" ? "known" : "saved", recipe: result.recipe };
}

/** What an import from a known link doesn't bring along by itself. */
const REVIEWED = ["title", "ingredients", "instructions", "instructionGroups", "notes", "yieldNote"] as const;

function holdsMore(reviewed: SavedRecipe, stored: SavedRecipe): boolean {
  const pick = (recipe: SavedRecipe) => REVIEWED.map((name) => recipe[name]);
  const before = pick(stored);
  return keepUnchanged(before, pick(normalizeSavedRecipe(reviewed))) !== before;
}

function describeDuplicate({ title }: SavedRecipe, isNamesake: boolean): string {
  return isNamesake
    ? `You already have a recipe named “${title}”. Give this one another name to keep both, or select Cancel to drop it.`
    : `“${title}” was already saved from this link. To keep both, clear the link under Recipe source, or select Cancel to drop this one.`;
}
