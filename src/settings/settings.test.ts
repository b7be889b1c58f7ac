import { beforeEach, expect, test } from "vitest";
import { UNKNOWN_TIME } from "../base/unknownTime";
import { createDefaultDeviceProfile } from "../device/deviceProfile";
import { LEGACY_STORAGE_KEYS, STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { DEFAULT_DEVICE_SETTINGS, normalizeDeviceSettings } from "./deviceSettings";
import { clampRecipeServings, DEFAULT_HOUSEHOLD_SETTINGS, normalizeHouseholdSettings } from "./householdSettings";
import {
  DEFAULT_SETTINGS,
  migrateLegacySettings,
  readHouseholdSyncPreference,
  readSettingsRecords,
  saveHouseholdSyncPreference,
  saveSettingsRecords,
} from "./settings";

const { householdSettings, deviceSettings, pantryState } = STORAGE_KEYS;
const { combinedSettings } = LEGACY_STORAGE_KEYS;
const CLEANUP = {
  shoppingTripCleanupEnabled: true,
  shoppingTripCleanupDaysToKeep: 30,
  shoppingTripCleanupMaxCompletedTrips: null,
};

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const everything = () => Object.fromEntries(Object.keys(STORAGE_KEYS).map((name) => [name, read(name)]));
const read = (name: string) => store.getItem(STORAGE_KEYS[name as keyof typeof STORAGE_KEYS]);

test("a fresh device starts in the basic experience, one in use keeps the advanced one", () => {
  expect(readSettingsRecords()).toMatchObject({
    merged: DEFAULT_SETTINGS,
    household: { status: "missing" },
    device: { status: "missing" },
    usedLegacyFallback: false,
  });
  expect(readSettingsRecords().merged).toMatchObject({ experienceMode: "basic", schemaVersion: 7 });

  // Getting an identity doesn't make a device one in use, having a pantry does.
  store.setItem(STORAGE_KEYS.deviceProfile, JSON.stringify(createDefaultDeviceProfile()));
  expect(readSettingsRecords().merged.experienceMode).toBe("basic");
  store.setItem(pantryState, "{}");
  expect(readSettingsRecords().device.value).toEqual({ ...DEFAULT_DEVICE_SETTINGS, experienceMode: "advanced" });
});

test("household settings keep what is sound and put defaults in place of the rest", () => {
  const read = normalizeHouseholdSettings({
    unitSystem: "stone",
    pantryDateWarningDays: 21,
    shoppingHistoryLimit: "30",
    costingCurrency: " usd ",
    costingPantryIds: [" a ", "a", "", 4],
    defaultLoadedPantryIds: [" "],
    householdSupplySortModes: { other: "recently-updated", "kitchen-consumable": "upside-down", garage: "x" },
    householdSupplyCategories: [
      { id: "1", inventoryDomain: "other", name: " Pet  food ", createdAt: "2026-05-01", updatedAt: "2026-05-01" },
      { id: "2", inventoryDomain: "other", name: "pet food" },
      { id: "3", inventoryDomain: "garden", name: "Seeds" },
      { id: "4", inventoryDomain: "other", name: "Candles", createdAt: "once" },
    ],
    unknown: true,
  });
  const time = "2026-05-01T00:00:00.000Z";
  expect(read).toEqual({
    ...DEFAULT_HOUSEHOLD_SETTINGS,
    costingCurrency: "USD",
    costingPantryIds: ["a"],
    householdSupplySortModes: { other: "recently-updated", "kitchen-consumable": "name-ascending" },
    householdSupplyCategories: [
      { id: "1", inventoryDomain: "other", name: "Pet food", createdAt: time, updatedAt: time },
      // The same at every read and on every device.
      { id: "4", inventoryDomain: "other", name: "Candles", createdAt: UNKNOWN_TIME, updatedAt: UNKNOWN_TIME },
    ],
  });
  expect(normalizeHouseholdSettings({ costingCurrency: "N$" }).costingCurrency).toBe("NAD");
});

test.each([
  [0, 1],
  [1000.4, 1000],
  ["6", 6],
  [undefined, 4],
  [null, 1],
  [Number.POSITIVE_INFINITY, 4],
])("servings of %s count as %s", (given, servings) => {
  expect(clampRecipeServings(given)).toBe(servings);
});

test("device settings keep what is sound, switches that this release doesn't know included", () => {
  const read = normalizeDeviceSettings({
    experienceMode: "expert",
    appearanceTheme: "next-year's",
    deviceSetupVersion: 2.9,
    deviceSetupPromptedVersion: "2",
    cookTimerAlarmSound: "foghorn",
    cookTimerAlarmRepeatCount: 25,
    cookTimerUseCustomAlarm: "true",
    homeVisibility: { cookTonight: false, comingSoon: true },
    householdSyncPreference: { mode: "automatic", intervalSeconds: 5 },
  });
  expect(read).toMatchObject({
    experienceMode: "advanced",
    appearanceTheme: "next-year's",
    deviceSetupVersion: 2,
    deviceSetupPromptedVersion: 0,
    cookTimerAlarmSound: "classic-bell",
    cookTimerAlarmRepeatCount: 20,
    cookTimerUseCustomAlarm: false,
    homeVisibility: { cookTonight: false, comingSoon: true, readyNow: true },
    householdSyncPreference: { mode: "automatic", intervalSeconds: 20 },
  });
});

test("voice phrases that nobody edited move on with the defaults; edited and emptied ones stay", () => {
  const stored = {
    "stop-reading": ["Be quiet!", "stop speaking", "stop reading"],
    "timer-pause": ["hold it"],
    "next-step": [],
    "read-step": Array.from({ length: 14 }, (_, index) => `read ${index}`),
  };
  const phrases = (version: number) =>
    normalizeDeviceSettings({ cookVoiceCommandPhrases: stored, cookVoiceCommandPhraseVersion: version })
      .cookVoiceCommandPhrases;
  expect(phrases(1)["stop-reading"]).toContain("stop");
  expect(phrases(2)["stop-reading"]).toEqual(["be quiet", "stop speaking", "stop reading"]);
  expect(phrases(1)).toMatchObject({
    "timer-pause": ["hold it"],
    "next-step": [],
    "go-to-step": ["step", "go to step"],
  });
  expect(phrases(1)["read-step"]).toHaveLength(12);
});

test("saving writes only what changed, and never the sync preference", () => {
  saveSettingsRecords({ ...DEFAULT_SETTINGS, unitSystem: "imperial" });
  saveHouseholdSyncPreference({ mode: "manual" });
  store.setItem(combinedSettings, "{}");
  const before = everything();
  store.setItem = () => {
    throw new Error("Nothing changed, so nothing may be written.");
  };
  const { merged } = readSettingsRecords();
  const saved = saveSettingsRecords({ ...merged, householdSyncPreference: { mode: "automatic", intervalSeconds: 60 } });
  saveHouseholdSyncPreference({ mode: "manual" });
  expect(everything()).toEqual(before);
  expect(saved.merged).toMatchObject({ unitSystem: "imperial", householdSyncPreference: { mode: "manual" } });
  expect(store.getItem(combinedSettings)).toBeNull();
});

test("a setting of a newer release outlives changes made here", () => {
  saveSettingsRecords(DEFAULT_SETTINGS);
  const keys = [householdSettings, deviceSettings];
  const read = (key: string) => JSON.parse(store.getItem(key)!) as object;
  for (const key of keys) store.setItem(key, JSON.stringify({ ...read(key), lunarCalendar: true }));
  saveSettingsRecords({ ...readSettingsRecords().merged, unitSystem: "imperial", appearanceTheme: "dark-kitchen" });
  expect(keys.map(read)).toMatchObject([
    { unitSystem: "imperial", lunarCalendar: true },
    { appearanceTheme: "dark-kitchen", lunarCalendar: true },
  ]);
});

test("the combined record of older releases becomes the two of today", () => {
  store.setItem(combinedSettings, JSON.stringify({ unitSystem: "imperial", experienceMode: "basic" }));
  const chosen = { unitSystem: "imperial", experienceMode: "basic" };
  expect(readSettingsRecords()).toMatchObject({ merged: chosen, usedLegacyFallback: true });
  expect(migrateLegacySettings()).toMatchObject({ migrated: true, records: { merged: chosen } });
  expect(store.getItem(combinedSettings)).toBeNull();
  expect(readSettingsRecords()).toMatchObject({
    merged: chosen,
    usedLegacyFallback: false,
    household: { status: "available" },
    device: { status: "available" },
  });
  expect(migrateLegacySettings().migrated).toBe(false);
});

test.each(["imperial", '"imperial"'])("the unit system of the first releases, kept as %s, is taken over", (text) => {
  store.setItem(LEGACY_STORAGE_KEYS.unitSystem[1], text);
  expect(migrateLegacySettings().records.household.value.unitSystem).toBe("imperial");
});

test.each([
  { unitSystem: "cups" },
  { smartShoppingSuggestionsEnabled: null },
  { schemaVersion: "1" },
  { shoppingTripCleanupEnabled: true },
])("with %j in the stored settings, the exclusions hold, also after a change", (odd) => {
  const stored = { ...DEFAULT_HOUSEHOLD_SETTINGS, recipeExcludedIngredientIds: ["ING-000443"], ...odd };
  store.setItem(householdSettings, JSON.stringify(stored));
  store.setItem(deviceSettings, JSON.stringify({ ...DEFAULT_DEVICE_SETTINGS, appearanceTheme: 4 }));
  saveSettingsRecords({ ...readSettingsRecords().merged, costingEnabled: true });
  expect(readSettingsRecords().merged).toMatchObject({
    recipeExcludedIngredientIds: ["ING-000443"],
    costingEnabled: true,
    appearanceTheme: "fresh",
    experienceMode: "basic",
    exclusionsToCheck: false,
  });
});

test("settings that can't be read begin anew, without any clean-up, and the exclusions have to be looked at", () => {
  store.setItem(householdSettings, "{");
  expect(readSettingsRecords()).toMatchObject({
    household: { status: "malformed" },
    merged: { exclusionsToCheck: true },
  });
  const { household, merged } = saveSettingsRecords({ ...readSettingsRecords().merged, unitSystem: "imperial" });
  expect(household).toMatchObject({ status: "available", value: { unitSystem: "imperial" } });
  expect(merged.exclusionsToCheck).toBe(true);
  expect(merged.shoppingTripCleanupEnabled ?? false).toBe(false);
});

test("a save that says nothing about the clean-up keeps the stored one, and an unsound one removes nothing", () => {
  saveSettingsRecords({ ...DEFAULT_SETTINGS, ...CLEANUP });
  saveSettingsRecords({ ...DEFAULT_SETTINGS, unitSystem: "original" });
  expect(readSettingsRecords().merged).toMatchObject({ ...CLEANUP, unitSystem: "original" });
  const noLimit = { ...CLEANUP, shoppingTripCleanupDaysToKeep: null };
  expect(saveSettingsRecords({ ...DEFAULT_SETTINGS, ...noLimit }).merged.shoppingTripCleanupEnabled).toBe(false);
});

test("the sync preference of unreadable device settings is the default, and can't be saved over them", () => {
  store.setItem(deviceSettings, "[]");
  expect(readHouseholdSyncPreference()).toEqual({ mode: "automatic", intervalSeconds: 300 });
  expect(() => saveHouseholdSyncPreference({ mode: "manual" })).toThrow(
    "Provendi could not read this device's settings. Try again after reopening the app.",
  );
  expect(store.getItem(deviceSettings)).toBe("[]");
});
