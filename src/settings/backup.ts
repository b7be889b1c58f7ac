import { isRecord } from "../base/guards";
import { STORAGE_KEYS } from "../storage/keys";
import type { SubjectBackup } from "../storage/subjectBackup";
import { DEFAULT_HOUSEHOLD_SETTINGS, normalizeHouseholdSettings } from "./householdSettings";
import { readSettingsRecords } from "./settings";

const settingsBackup: SubjectBackup = {
  stores: [
    {
      key: STORAGE_KEYS.householdSettings,
      place: "householdSettings",
      label: "household settings data",
      isValid: isRecord,
      untouched: DEFAULT_HOUSEHOLD_SETTINGS,
      // Older files have all settings in one record.
      whenLeftOut: ({ settings }) => (isRecord(settings) ? normalizeHouseholdSettings(settings) : null),
      read: () => readSettingsRecords().household,
    },
  ],
};
export default settingsBackup;
