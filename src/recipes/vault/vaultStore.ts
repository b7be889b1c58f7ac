import { keepUnchanged } from "../../base/reuse";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { writePlanned } from "../../storage/plannedWrite";
import { readStoredValue, type StorageBatchEntry, type StorageReadResult } from "../../storage/storedValues";
import type { SavedRecipe } from "../recipeRecords";
import { dedupeSavedRecipeIngredients, normalizeSavedRecipe } from "../savedRecipe";
import { completeSavedRecipe, isValidSavedRecipeList } from "./recipeGuards";
import { ensureUniqueRecipeReferences } from "./recipeReferences";

const KEY = STORAGE_KEYS.recipes;

export type RecipeVaultRead = StorageReadResult<readonly SavedRecipe[]>;

interface RecipeVaultPlan {
  readonly result: RecipeVaultRead;
  /** Stores the list as it was put right; none when nothing had to be. */
  readonly writes: readonly StorageBatchEntry[];
}

/** The text read or written last. Its recipes keep their identity, and with it all that was worked out from them. */
let latest: { readonly text: string; readonly plan: RecipeVaultPlan } | undefined;

/** The household's recipes. Repeated rows and missing or clashing numbers are put right, here and in the store. */
export function readRecipeVault(): RecipeVaultRead {
  try {
    return writePlanned([KEY], planRecipeVaultRead).result;
  } catch {
    // The recipes are there all the same, and the next read tries again.
    return planRecipeVaultRead().result;
  }
}

/** The same without a write. */
export function planRecipeVaultRead(): RecipeVaultPlan {
  const text = readText();
  if (text !== undefined && text === latest?.text) return latest.plan;
  const read = readStoredValue<readonly SavedRecipe[]>(KEY, [], { validate: isValidSavedRecipeList });
  if (read.status !== "available" || text === undefined) return { result: read, writes: [] };
  const before = new Map(latest?.plan.result.value.map((recipe) => [recipe.id, recipe]));
  const complete = read.value.map((recipe) => completeSavedRecipe(recipe));
  const deduped = complete.map(dedupeSavedRecipeIngredients);
  const { recipes, changed } = ensureUniqueRecipeReferences(deduped);
  const value = recipes.map((recipe) => keepUnchanged(before.get(recipe.id), recipe));
  const result = { ...read, value };
  if (changed || deduped.some((recipe, at) => recipe !== complete[at])) {
    return { result, writes: [planRecipeVaultWrite(value).write] };
  }
  latest = { text, plan: { result, writes: [] } };
  return latest.plan;
}

function readText(): string | undefined {
  try {
    return getDeviceStore()?.getItem(KEY) ?? undefined;
  } catch {
    return undefined;
  }
}

/** The entry that stores a list, and the list with its numbers. Whoever reads it then gets these very recipes. */
export function planRecipeVaultWrite(list: readonly SavedRecipe[]): {
  readonly recipes: readonly SavedRecipe[];
  readonly write: StorageBatchEntry;
} {
  const { recipes } = ensureUniqueRecipeReferences(list);
  const text = JSON.stringify(recipes);
  const result: RecipeVaultRead = { value: recipes, status: "available", key: KEY, sourceKey: KEY };
  latest = { text, plan: { result, writes: [] } };
  return { recipes, write: { key: KEY, serializedValue: text } };
}

export function assertRecipeVaultReadable({ result }: RecipeVaultPlan = planRecipeVaultRead()): void {
  if (result.status !== "malformed") return;
  const reason = result.error ? `: ${result.error}` : ".";
  throw new Error(`Provendi stopped before changing an unreadable recipe vault${reason}`);
}

/**
 * Changes the list as it stands now, also where another window just wrote it. Recipes are stored as they are given. The
 * same list back stores nothing. A list that can't be read stays as it is, and the change fails.
 */
export function changeRecipeVault<Change extends { readonly recipes: readonly SavedRecipe[] }>(
  change: (recipes: readonly SavedRecipe[]) => Change,
): Change {
  return writePlanned([KEY], () => {
    const read = planRecipeVaultRead();
    assertRecipeVaultReadable(read);
    const changed = change(read.result.value);
    if (changed.recipes === read.result.value) return { ...changed, writes: [] };
    const { recipes, write } = planRecipeVaultWrite(changed.recipes);
    return { ...changed, recipes, writes: [write] };
  });
}

/** Stores this list. What the vault holds already is in order; only other recipes are normalised. */
export function writeRecipeVault(list: readonly SavedRecipe[]): readonly SavedRecipe[] {
  return changeRecipeVault((stored) => {
    const held = new Set(stored);
    return { recipes: list.map((recipe) => (held.has(recipe) ? recipe : normalizeSavedRecipe(recipe))) };
  }).recipes;
}
