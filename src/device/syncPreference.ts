import { membersOf } from "../base/guards";

/** When this device syncs with its household: by itself at an interval, when asked, or not until a given time. */
export type HouseholdSyncPreference =
  { mode: "automatic"; intervalSeconds: number } | { mode: "manual" } | { mode: "paused"; until: number };

export const HOUSEHOLD_SYNC_MIN_INTERVAL_SECONDS = 20;
export const HOUSEHOLD_SYNC_MAX_INTERVAL_SECONDS = 10_800;
export const DEFAULT_HOUSEHOLD_SYNC_INTERVAL_SECONDS = 300;
export const DEFAULT_HOUSEHOLD_SYNC_PREFERENCE: HouseholdSyncPreference = {
  mode: "automatic",
  intervalSeconds: DEFAULT_HOUSEHOLD_SYNC_INTERVAL_SECONDS,
};

/** The last millisecond that a date can hold. */
const LAST_TIME = 8_640_000_000_000_000;

export function normalizeHouseholdSyncPreference(value: unknown): HouseholdSyncPreference {
  const { mode, until, intervalSeconds } = membersOf(value);
  if (mode === "manual") return { mode };
  if (mode === "paused" && Number.isInteger(until) && (until as number) > 0 && (until as number) <= LAST_TIME) {
    return { mode, until: until as number };
  }
  if (mode === "automatic" && Number.isFinite(intervalSeconds)) {
    const seconds = Math.round(intervalSeconds as number);
    return {
      mode,
      intervalSeconds: Math.min(
        HOUSEHOLD_SYNC_MAX_INTERVAL_SECONDS,
        Math.max(HOUSEHOLD_SYNC_MIN_INTERVAL_SECONDS, seconds),
      ),
    };
  }
  return { ...DEFAULT_HOUSEHOLD_SYNC_PREFERENCE };
}
