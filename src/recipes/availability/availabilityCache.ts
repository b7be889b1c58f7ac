import { isListOf, isRecord, isText } from "../../base/guards";
import { runWhenIdle } from "../../base/whenIdle";
import { RECIPE_AVAILABILITY_DATA_VERSION } from "../../catalogue/catalogueData";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { readStoredValue } from "../../storage/storedValues";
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
  getDeviceStore()?.removeItem(KEY);
  return new Map();
}

/** Packing the results of a large kitchen at once would hold up the page. */
const ENTRIES_A_TURN = 50;

/**
 * Keeps these results in place of all earlier ones, some of them whenever the page has a moment, and says when it is
 * done. Returns the function that calls off the rest. Without room for them the next start works them out again.
 */
export function saveRecipeAvailabilityCache(entries: readonly CachedAvailability[], onSaved: () => void): () => void {
  const updatedAt = new Date().toISOString();
  const texts: string[] = [];
  const saveSome = () => {
    texts.push(...entries.slice(texts.length, texts.length + ENTRIES_A_TURN).map((entry) => JSON.stringify(entry)));
    try {
      // Past the usual door: no other window or device needs to hear of it.
      getDeviceStore()?.setItem(KEY, `{"schemaVersion":2,"updatedAt":"${updatedAt}","entries":[${texts.join()}]}`);
    } catch {
      // The earlier results stay, and their signatures tell that they are old.
      return;
    }
    if (texts.length < entries.length) callOff = runWhenIdle(saveSome);
    else onSaved();
  };
  let callOff = runWhenIdle(saveSome);
  return () => callOff();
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
