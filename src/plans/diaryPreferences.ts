import { isListOf, isRecord, isText } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import { isSameValue } from "../base/sameValue";
import { STORAGE_KEYS } from "../storage/keys";
import { writePlanned } from "../storage/plannedWrite";
import { readStoredValue } from "../storage/storedValues";
import type { PlanKind } from "./planRecords";

/** Which plans this device has in use. */
export interface RecipeWorkspacePreferences {
  readonly loadedOccasionIds: readonly string[];
  readonly loadedMealPlanIds: readonly string[];
  readonly viewedOccasionId?: string;
  readonly viewedMealPlanId?: string;
}

const NAMES = {
  occasion: { loaded: "loadedOccasionIds", viewed: "viewedOccasionId" },
  "meal-plan": { loaded: "loadedMealPlanIds", viewed: "viewedMealPlanId" },
} as const;

const DEFAULT: RecipeWorkspacePreferences = { loadedOccasionIds: [], loadedMealPlanIds: [] };

/** The device's choices, or none where there are none or they make no sense. */
export function readRecipeWorkspacePreferences(): RecipeWorkspacePreferences {
  return normalize(readStored().value);
}

export function isPlanLoaded(preferences: RecipeWorkspacePreferences, kind: PlanKind, id: string): boolean {
  return preferences[NAMES[kind].loaded].includes(id);
}

/** Ticks a plan as in use, or no longer. Choices that can't be read begin anew: they are this device's alone. */
export function setPlanLoaded(kind: PlanKind, id: string, isLoaded: boolean, isViewed = false): void {
  const { loaded, viewed } = NAMES[kind];
  saveDiaryPreferences((before) => {
    const others = before[loaded].filter((other) => other !== id);
    const { [viewed]: lastViewed, ...rest } = before;
    const nextViewed = isViewed ? id : lastViewed === id && !isLoaded ? undefined : lastViewed;
    return {
      ...rest,
      [loaded]: !isLoaded ? others : before[loaded].includes(id) ? before[loaded] : [...others, id],
      ...(nextViewed && { [viewed]: nextViewed }),
    };
  });
}

function saveDiaryPreferences(change: (before: RecipeWorkspacePreferences) => RecipeWorkspacePreferences): void {
  writePlanned([STORAGE_KEYS.recipeWorkspacePreferences], () => {
    const { value, status, key } = readStored();
    const before = normalize(value);
    const next = change(before);
    if (status === "available" && isSameValue(before, next)) return { writes: [] };
    return { writes: [{ key, serializedValue: JSON.stringify({ schemaVersion: 1, ...next }) }] };
  });
}

function readStored() {
  return readStoredValue<RecipeWorkspacePreferences>(STORAGE_KEYS.recipeWorkspacePreferences, DEFAULT, {
    validate: isStoredPreferences,
  });
}

const normalize = memoizeByObject(
  ({
    loadedOccasionIds,
    loadedMealPlanIds,
    viewedOccasionId,
    viewedMealPlanId,
  }: RecipeWorkspacePreferences): RecipeWorkspacePreferences => ({
    loadedOccasionIds: [...new Set(loadedOccasionIds)],
    loadedMealPlanIds: [...new Set(loadedMealPlanIds)],
    ...(viewedOccasionId && { viewedOccasionId }),
    ...(viewedMealPlanId && { viewedMealPlanId }),
  }),
);

const MEMBERS = ["schemaVersion", ...Object.values(NAMES).flatMap(({ loaded, viewed }) => [loaded, viewed])];

function isStoredPreferences(value: unknown): boolean {
  return (
    isRecord(value) &&
    value.schemaVersion === 1 &&
    Object.keys(value).every((name) => MEMBERS.includes(name)) &&
    [value.loadedOccasionIds, value.loadedMealPlanIds].every((ids) => isListOf(ids, isValidWorkspacePreferenceId)) &&
    [value.viewedOccasionId, value.viewedMealPlanId].every(
      (id) => id === undefined || id === "" || isValidWorkspacePreferenceId(id),
    )
  );
}

function isValidWorkspacePreferenceId(value: unknown): value is string {
  return isText(value) && value !== "" && value === value.trim() && !/[\u0000-\u001F\u007F]/.test(value);
}
