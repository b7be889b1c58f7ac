/*
 * Fills a test device store so that it needs no repair, then spoils one thing per row and asks
 * whether maintenance is required. The rows cover both grounds for it: a manifest from other
 * versions, and a store that is missing or can't be read.
 */
import { expect, test } from "vitest";
import { RECIPE_AVAILABILITY_DATA_VERSION } from "../../catalogue/catalogueData";
import { createEmptyPantryState } from "../../pantry/canonicalState";
import { migrateLegacySettings } from "../../settings/settings";
import { serializeStockLedger } from "../../stock/ledgerFormat";
import { stockLedger } from "../../stock/testing";
import { STORAGE_KEYS } from "../../storage/keys";
import { removeStoredValue, writeStoredString, writeStoredValue } from "../../storage/storedValues";
import { installDeviceStore } from "../../testing/deviceStore";
import { CURRENT_DATA_HYGIENE_VERSION, startupMaintenanceRequired } from "./storageManifest";

/**
 * The layout's number is written out here, so raising `STORAGE_SCHEMA_VERSION` fails the first row
 * until this follows. The dates and notes can be left out, since only these three fields are
 * compared.
 */
const manifest = {
  schemaVersion: 7,
  hygieneVersion: CURRENT_DATA_HYGIENE_VERSION,
  recipeAvailabilityDataVersion: RECIPE_AVAILABILITY_DATA_VERSION,
};

test.each([
  ["nothing is wrong", () => {}, false],
  ["the last repair was for an older layout", () => writeManifest({ schemaVersion: 6 }), true],
  ["the catalogue has new data", () => writeManifest({ recipeAvailabilityDataVersion: "older" }), true],
  ["the prices are missing", () => removeStoredValue(STORAGE_KEYS.ingredientPriceLedger), true],
  ["the stock can't be read", () => writeStoredValue(STORAGE_KEYS.pantryStockLedger, {}), true],
])("stores need repair when %s: %s", (_, change, required) => {
  installDeviceStore();
  migrateLegacySettings();
  writeStoredValue(STORAGE_KEYS.pantryState, createEmptyPantryState());
  writeStoredString(STORAGE_KEYS.pantryStockLedger, serializeStockLedger(stockLedger()));
  writeStoredValue(STORAGE_KEYS.recipes, []);
  writeStoredValue(STORAGE_KEYS.ingredientPriceLedger, []);
  writeManifest({});
  // Comes last, so that a required repair can only be due to this one change.
  change();
  expect(startupMaintenanceRequired()).toBe(required);
});

function writeManifest(changes: object): void {
  writeStoredValue(STORAGE_KEYS.storageManifest, { ...manifest, ...changes });
}
