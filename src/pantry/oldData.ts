import type { LocalRecords } from "../shell/pagePart";
import { LEGACY_STORAGE_KEYS } from "../storage/keys";
import { readStoredValue } from "../storage/storedValues";

declare module "../shell/pagePart" {
  interface LocalRecords {
    /** A list of an older release can't be read at all. It waits as it is. */
    readonly oldDataUnreadable: boolean;
  }
}

/** The lists of older layouts. They go once they have been taken over. */
export const OLD_LISTS = [
  LEGACY_STORAGE_KEYS.pantryItems,
  LEGACY_STORAGE_KEYS.pantryProfiles,
  ...LEGACY_STORAGE_KEYS.recipes,
];

export function findUnreadableOldData(): Pick<LocalRecords, "oldDataUnreadable"> {
  const isUnreadable = (key: string) => readStoredValue(key, null, { validate: Array.isArray }).status === "malformed";
  return { oldDataUnreadable: OLD_LISTS.some(isUnreadable) };
}
