import { isListOf, isRecord, isText, uniqueTrimmedStrings } from "../../base/guards";
import { readPantryState, saveLoadedPantryIds } from "../../pantry/pantryState";
import { type FrameworkSettings, readSettingsRecords, saveSettingsRecords } from "../../settings/settings";
import { MASTER_PANTRY_ID, MASTER_RECIPE_BOOK_ID, STORAGE_KEYS } from "../../storage/keys";
import { readStoredValue, writeStoredValue } from "../../storage/storedValues";

/** Which pantries and recipe books this device has loaded, and whether that had to change. */
export interface StartupSelection {
  readonly settings: FrameworkSettings;
  readonly pantryIds: readonly string[];
  readonly recipeBookIds: readonly string[];
  readonly pantrySelectionChanged: boolean;
  readonly recipeBookSelectionChanged: boolean;
  /** The household had no defaults yet: they were taken from what this device had loaded. */
  readonly migratedExistingSelection: boolean;
}

/** The wanted ids that exist; without any, the fallback, or else the first there is. */
export function resolveStartupSelection(
  preferred: readonly string[] | undefined,
  available: readonly string[],
  fallback: string,
): string[] {
  const existing = uniqueTrimmedStrings(available);
  const chosen = uniqueTrimmedStrings(preferred ?? []).filter((id) => existing.includes(id));
  if (chosen.length > 0) return chosen;
  return existing.includes(fallback) ? [fallback] : existing.slice(0, 1);
}

/** The books that this device had loaded last, whether they still exist or not. */
export function readStoredBookIds(): readonly string[] {
  const validate = (value: unknown) => isListOf(value, isText);
  return readStoredValue<readonly string[]>(STORAGE_KEYS.loadedRecipeBookIds, [], { validate }).value;
}

/** Loads the household's default pantries and books on this device. */
export function applyProvendiStartupEnvironment(
  settings: FrameworkSettings,
  bookIds: readonly string[],
): StartupSelection {
  return select(settings, bookIds, settings.defaultLoadedPantryIds, settings.defaultLoadedRecipeBookIds, false);
}

/**
 * Gives a household without defaults those that this device has loaded, and drops from both what no longer exists.
 * What the device has loaded stays loaded.
 */
export function initializeProvendiStartupEnvironment(
  settings: FrameworkSettings,
  bookIds: readonly string[],
): StartupSelection {
  const { pantryIds, loadedPantryIds, loadedBookIds } = readEnvironment(bookIds);
  const stored = readStoredValue<unknown>(STORAGE_KEYS.householdSettings, null).value;
  const hasDefault = (name: string) => isRecord(stored) && Array.isArray(stored[name]);
  const hasPantries = hasDefault("defaultLoadedPantryIds");
  const hasBooks = hasDefault("defaultLoadedRecipeBookIds");
  const updated = {
    ...settings,
    defaultLoadedPantryIds: hasPantries
      ? resolveStartupSelection(settings.defaultLoadedPantryIds, pantryIds, MASTER_PANTRY_ID)
      : loadedPantryIds,
    defaultLoadedRecipeBookIds: hasBooks
      ? resolveStartupSelection(settings.defaultLoadedRecipeBookIds, bookIds, MASTER_RECIPE_BOOK_ID)
      : loadedBookIds,
  };
  const migrated = !hasPantries || !hasBooks;
  const isKept =
    isSameList(updated.defaultLoadedPantryIds, settings.defaultLoadedPantryIds) &&
    isSameList(updated.defaultLoadedRecipeBookIds, settings.defaultLoadedRecipeBookIds);
  // What can't be read is written over by people alone: they are told what else was in it.
  if ((migrated || !isKept) && readSettingsRecords().household.status !== "malformed") saveSettingsRecords(updated);
  return select(updated, bookIds, loadedPantryIds, loadedBookIds, migrated);
}

function select(
  settings: FrameworkSettings,
  bookIds: readonly string[],
  wantedPantryIds: readonly string[],
  wantedBookIds: readonly string[],
  migratedExistingSelection: boolean,
): StartupSelection {
  const environment = readEnvironment(bookIds);
  const pantryIds = resolveStartupSelection(wantedPantryIds, environment.pantryIds, MASTER_PANTRY_ID);
  const recipeBookIds = resolveStartupSelection(wantedBookIds, bookIds, MASTER_RECIPE_BOOK_ID);
  const pantrySelectionChanged = !isSameList(pantryIds, environment.storedPantryIds);
  const recipeBookSelectionChanged = !isSameList(recipeBookIds, environment.loadedBookIds);
  if (pantrySelectionChanged && pantryIds.length > 0) saveLoadedPantryIds(pantryIds);
  if (recipeBookSelectionChanged && recipeBookIds.length > 0) {
    writeStoredValue(STORAGE_KEYS.loadedRecipeBookIds, recipeBookIds);
  }
  return {
    settings,
    pantryIds,
    recipeBookIds,
    pantrySelectionChanged,
    recipeBookSelectionChanged,
    migratedExistingSelection,
  };
}

function readEnvironment(bookIds: readonly string[]) {
  const { profiles, loadedPantryIds: storedPantryIds } = readPantryState().value;
  const pantryIds = profiles.map(({ id }) => id);
  return {
    pantryIds,
    storedPantryIds,
    loadedPantryIds: resolveStartupSelection(storedPantryIds, pantryIds, MASTER_PANTRY_ID),
    loadedBookIds: resolveStartupSelection(readStoredBookIds(), bookIds, MASTER_RECIPE_BOOK_ID),
  };
}

function isSameList(a: readonly string[], b: readonly string[]): boolean {
  return a.length === b.length && a.every((id, index) => id === b[index]);
}
