import { isListOf, isRecord, isText } from "../../base/guards";
import type { RecipeTiming } from "../../parsing/parsedRecords";
import { STORAGE_KEYS } from "../../storage/keys";
import { writePlanned } from "../../storage/plannedWrite";
import { readStoredValue } from "../../storage/storedValues";
import type { RecipeTimingSource, SavedRecipe } from "../recipeRecords";
import { normalizeRecipeTiming } from "../recipeTimings";
import { normalizeRecipeSourceUrlForDuplicates } from "./duplicateRecipes";
import { planRecipeVaultWrite, readRecipeVault } from "./vaultStore";

/** Times of a recipe on the web that somebody has checked. */
interface VerifiedRecipeTimingCorrection {
  /** The recipe that they were checked for; it also names the correction. */
  readonly recipeId: string;
  readonly sourceUrl: string;
  readonly timing: RecipeTiming;
  readonly timingSource?: RecipeTimingSource;
  /** Here the checked time counts even where the recipe has one. */
  readonly replaceFields?: readonly (keyof RecipeTiming)[];
  readonly clearFields?: readonly (keyof RecipeTiming)[];
}

const VERIFIED_RECIPE_TIMING_CORRECTIONS: readonly VerifiedRecipeTimingCorrection[] = [];

const { recipeTimingCorrections: APPLIED_KEY, recipeTimingBackup: BACKUP_KEY } = STORAGE_KEYS;

interface AppliedCorrections {
  readonly version: 2;
  readonly appliedUpdateIds: readonly string[];
  readonly updatedAt: string;
}

/** The times as they were before, for whoever has to take a correction back. */
interface CorrectionBackup {
  readonly version: 2;
  readonly createdAt: string;
  readonly entries: readonly BackupEntry[];
}

type BackupEntry = Pick<SavedRecipe, "title" | "sourceUrl" | "timing" | "timingSource"> & {
  readonly updateId: string;
  readonly recipeId: string;
};

/** Corrects each recipe once, and says how many got other times. A correction waits until its recipe is saved. */
export function applyVerifiedRecipeTimingCorrections(corrections = VERIFIED_RECIPE_TIMING_CORRECTIONS): number {
  if (corrections.length === 0) return 0;
  return writePlanned([STORAGE_KEYS.recipes, APPLIED_KEY, BACKUP_KEY], () => planCorrections(corrections)).changedCount;
}

function planCorrections(corrections: readonly VerifiedRecipeTimingCorrection[]) {
  const { status, value } = readRecipeVault();
  const applied = readStoredValue(APPLIED_KEY, NONE_APPLIED, { validate: isAppliedCorrections }).value.appliedUpdateIds;
  const recipes = [...value];
  const backups: BackupEntry[] = [];
  const handled: string[] = [];
  for (const correction of status === "available" ? corrections : []) {
    const at = applied.includes(correction.recipeId) ? -1 : findRecipe(recipes, correction);
    const recipe = recipes[at];
    if (!recipe) continue;
    handled.push(correction.recipeId);
    const timing = correct(recipe.timing, correction);
    const { timingSource = "structured-data" } = correction;
    if (!isSameTiming(timing, recipe.timing)) {
      backups.push(backUp(recipe, correction.recipeId));
      recipes[at] = { ...recipe, timing, timingSource };
    } else if (isSameTiming(timing, correction.timing) && recipe.timingSource !== timingSource) {
      recipes[at] = { ...recipe, timingSource };
    }
  }
  if (handled.length === 0) return { changedCount: 0, writes: [] };
  const updatedAt = new Date().toISOString();
  const backup = readStoredValue(BACKUP_KEY, { ...NO_BACKUP, createdAt: updatedAt }, { validate: isBackup }).value;
  const known = new Set(backup.entries.map(({ updateId }) => updateId));
  const entries = [...backup.entries, ...backups.filter(({ updateId }) => !known.has(updateId))];
  const record: AppliedCorrections = { version: 2, appliedUpdateIds: [...applied, ...handled], updatedAt };
  return {
    changedCount: backups.length,
    writes: [
      { key: BACKUP_KEY, serializedValue: JSON.stringify({ ...backup, entries }) },
      planRecipeVaultWrite(recipes).write,
      { key: APPLIED_KEY, serializedValue: JSON.stringify(record) },
    ],
  };
}

const NONE_APPLIED: AppliedCorrections = { version: 2, appliedUpdateIds: [], updatedAt: "" };
const NO_BACKUP: CorrectionBackup = { version: 2, createdAt: "", entries: [] };

const isAppliedCorrections = (value: unknown) =>
  isRecord(value) && value.version === 2 && isListOf(value.appliedUpdateIds, isText);
const isBackup = (value: unknown) => isRecord(value) && isListOf(value.entries, isRecord);

function findRecipe(recipes: readonly SavedRecipe[], { recipeId, sourceUrl }: VerifiedRecipeTimingCorrection): number {
  const link = normalizeRecipeSourceUrlForDuplicates(sourceUrl);
  return recipes.findIndex(
    (recipe) =>
      recipe.id === recipeId ||
      normalizeRecipeSourceUrlForDuplicates(recipe.sourceUrl.trim() || recipe.videoUrl) === link,
  );
}

const FIELDS = ["prepMinutes", "cookMinutes", "totalMinutes"] as const;

function correct(
  own: RecipeTiming | undefined,
  { timing, replaceFields = [], clearFields = [] }: VerifiedRecipeTimingCorrection,
): RecipeTiming | undefined {
  const fields = FIELDS.filter((field) => !clearFields.includes(field)).map((field) => {
    const kept = replaceFields.includes(field) ? undefined : own?.[field];
    return [field, kept || timing[field]] as const;
  });
  return normalizeRecipeTiming(Object.fromEntries(fields));
}

function isSameTiming(a: RecipeTiming | undefined, b: RecipeTiming | undefined): boolean {
  return FIELDS.every((field) => a?.[field] === b?.[field]);
}

function backUp({ id, title, sourceUrl, videoUrl, timing, timingSource }: SavedRecipe, updateId: string): BackupEntry {
  return { updateId, recipeId: id, title, sourceUrl: sourceUrl || videoUrl, timing, timingSource };
}
