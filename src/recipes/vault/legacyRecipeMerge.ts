import { stringifyCanonicalJson } from "../../base/json";
import { getDeviceStore } from "../../storage/deviceStore";
import { LEGACY_STORAGE_KEYS, STORAGE_KEYS } from "../../storage/keys";
import { withOddRows } from "../../storage/oddRows";
import { readStoredValue, removeStoredValue, writeStoredValue } from "../../storage/storedValues";
import type { SavedRecipe } from "../recipeRecords";
import { normalizeSavedRecipe } from "../savedRecipe";
import { completeSavedRecipe, isStoredRecipe } from "./recipeGuards";
import { assertRecipeVaultReadable, readRecipeVault, recipeList, writeRecipeVault } from "./vaultStore";

export interface LegacyRecipeMergeResult {
  readonly migrated: boolean;
  readonly recipes: readonly SavedRecipe[];
}

/**
 * Takes over the recipes of the older layout and removes that layout's keys. By default only a device whose data was
 * never brought up to date still has any that count.
 */
export function mergeLegacyRecipeVault({
  allowLegacyMerge = getDeviceStore()?.getItem(STORAGE_KEYS.storageManifest) === null,
}: {
  readonly allowLegacyMerge?: boolean;
} = {}): LegacyRecipeMergeResult {
  assertRecipeVaultReadable();
  const old = allowLegacyMerge ? readLegacyRecipes() : [];
  const legacy = old.filter(isStoredRecipe).map(completeSavedRecipe);
  const odd = old.filter((row) => !isStoredRecipe(row));
  const current = readRecipeVault();
  const migrated = old.length > 0;
  const recipes =
    migrated || current.status === "missing" ? writeRecipeVault(mergeRecipes(current.value, legacy)) : current.value;
  // What can't be read moves into today's list as it stands.
  if (odd.length > 0) writeStoredValue(STORAGE_KEYS.recipes, withOddRows(recipeList.read().list, odd));
  for (const key of LEGACY_STORAGE_KEYS.recipes) removeStoredValue(key);
  return { migrated, recipes };
}

function readLegacyRecipes(): readonly unknown[] {
  for (const key of LEGACY_STORAGE_KEYS.recipes) {
    const read = readStoredValue<readonly unknown[]>(key, [], { validate: Array.isArray });
    if (read.status === "malformed") {
      throw new Error(`Provendi stopped before changing an unreadable legacy recipe vault (${key}): ${read.error}`);
    }
    if (read.status === "available") return read.value;
  }
  return [];
}

/** A legacy recipe that differs from the present one of its id is kept beside it, once, under an id of its own. */
function mergeRecipes(current: readonly SavedRecipe[], legacy: readonly SavedRecipe[]): SavedRecipe[] {
  const merged = [...current];
  const find = (id: string) => merged.find((recipe) => recipe.id === id);
  for (const recipe of legacy) {
    const recoveryId = `${recipe.id}-legacy-recovered`;
    const copies = merged.filter(({ id }) => id === recipe.id || id === recoveryId || id.startsWith(`${recoveryId}-`));
    const fingerprint = copies.length > 0 && fingerprintRecipe(recipe);
    if (copies.some((copy) => fingerprintRecipe(copy) === fingerprint)) continue;
    if (!find(recipe.id)) {
      merged.push(recipe);
      continue;
    }
    let id = recoveryId;
    for (let copy = 2; find(id); copy += 1) id = `${recoveryId}-${copy}`;
    merged.push({ ...recipe, id, recipeRef: undefined });
  }
  return merged;
}

/** Equal for two copies of a recipe, whatever rules and numbers they were stored under. */
function fingerprintRecipe(recipe: SavedRecipe): string {
  return stringifyCanonicalJson({ ...normalizeSavedRecipe(recipe), id: undefined, recipeRef: undefined });
}
