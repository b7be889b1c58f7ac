import { isRecord } from "../../base/guards";
import { RECIPE_AVAILABILITY_DATA_VERSION } from "../../catalogue/catalogueData";
import { isPantryState } from "../../pantry/pantryGuard";
import { readSettingsRecords } from "../../settings/settings";
import { planPantryStockLedgerRead } from "../../stock/stockLedger";
import { STORAGE_KEYS, STORAGE_SCHEMA_VERSION } from "../../storage/keys";
import { isObjectArray, readStoredValue } from "../../storage/storedValues";

/** Which layout and which catalogue data this device's stores were last brought up to. */
export interface StorageManifest {
  readonly schemaVersion: number;
  readonly hygieneVersion: string;
  readonly recipeAvailabilityDataVersion: string;
  readonly createdAt: string;
  readonly updatedAt: string;
  readonly notes: string;
}

/** A new text has every device repair its stores once more. */
export const CURRENT_DATA_HYGIENE_VERSION = "data-hygiene-2026-10-04-recipe-processing-v20";

/** Whether the stores need repair: they were last repaired for an older release, or one of them can't be read. */
export function startupMaintenanceRequired(): boolean {
  const { household, device } = readSettingsRecords();
  const reads = [
    readStoredValue(STORAGE_KEYS.storageManifest, null, { validate: isCurrentManifest }),
    readStoredValue(STORAGE_KEYS.pantryState, null, { validate: isPantryState }),
    planPantryStockLedgerRead().result,
    readStoredValue(STORAGE_KEYS.recipes, null, { validate: isObjectArray }),
    readStoredValue(STORAGE_KEYS.ingredientPriceLedger, null, { validate: isObjectArray }),
    household,
    device,
  ];
  return reads.some(({ status }) => status !== "available");
}

function isCurrentManifest(value: unknown): boolean {
  return (
    isRecord(value) &&
    value.schemaVersion === STORAGE_SCHEMA_VERSION &&
    value.hygieneVersion === CURRENT_DATA_HYGIENE_VERSION &&
    value.recipeAvailabilityDataVersion === RECIPE_AVAILABILITY_DATA_VERSION
  );
}
