import { isListOf, isRecord, isText } from "../base/guards";
import { RECIPE_AVAILABILITY_DATA_VERSION } from "../catalogue/catalogueData";
import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";
import { readStoredValue, removeStoredValue } from "../storage/storedValues";
import type { RecipeMatchSummary } from "./availabilityRecords";

// What was worked out last is kept on the device, so that a start with an unchanged kitchen has nothing to work out.

const KEY = STORAGE_KEYS.recipeAvailabilityCache;

export interface CachedAvailability {
  readonly recipeId: string;
  /** What the summary was worked out from. */
  readonly recipeSignature: string;
  readonly pantrySignature: string;
  readonly availabilityDataVersion: string;
  readonly matchSummary: RecipeMatchSummary;
}

interface RecipeAvailabilityCache {
  readonly schemaVersion: 2;
  readonly updatedAt: string;
  readonly entries: readonly CachedAvailability[];
}

const EMPTY: RecipeAvailabilityCache = { schemaVersion: 2, updatedAt: "", entries: [] };

/** The kept results by recipe. A cache that can't be read, or that another catalogue made, is dropped whole. */
export function readRecipeAvailabilityCache(): ReadonlyMap<string, CachedAvailability> {
  const { status, value } = readStoredValue(KEY, EMPTY, { validate: isRecipeAvailabilityCache });
  const isCurrent = value.entries.every(
    ({ availabilityDataVersion }) => availabilityDataVersion === RECIPE_AVAILABILITY_DATA_VERSION,
  );
  if (status !== "malformed" && isCurrent) return new Map(value.entries.map((entry) => [entry.recipeId, entry]));
  removeStoredValue(KEY);
  return new Map();
}

/** Keeps these results in place of all earlier ones. Without room for them the next start works them out again. */
export function writeRecipeAvailabilityCache(entries: readonly CachedAvailability[]): void {
  const cache: RecipeAvailabilityCache = { schemaVersion: 2, updatedAt: new Date().toISOString(), entries };
  try {
    // Past the usual door: no other window or device needs to hear of it.
    getDeviceStore()?.setItem(KEY, JSON.stringify(cache));
  } catch {
    // The earlier results stay, and their signatures tell that they are old.
  }
}

function isRecipeAvailabilityCache(value: unknown): boolean {
  return isRecord(value) && value.schemaVersion === 2 && isListOf(value.entries, isCachedAvailability);
}

function isCachedAvailability(value: unknown): value is CachedAvailability {
  return (
    isRecord(value) &&
    [value.recipeId, value.recipeSignature, value.pantrySignature, value.availabilityDataVersion].every(isText) &&
    isRecord(value.matchSummary)
  );
}
