import { isRecord, isText } from "../../base/guards";
import { RECIPE_AVAILABILITY_DATA_VERSION } from "../../catalogue/catalogueData";
import { isPantryDocument } from "../../pantry/pantryGuard";
import { readSettingsRecords } from "../../settings/settings";
import { planPantryStockLedgerRead } from "../../stock/stockLedger";
import { getDeviceStore } from "../../storage/deviceStore";
import { LEGACY_STORAGE_KEYS, RETIRED_STORAGE_KEYS, STORAGE_KEYS, STORAGE_SCHEMA_VERSION } from "../../storage/keys";
import { readStoredValue, removeStoredValue, writeStoredValue } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";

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
export const CURRENT_DATA_HYGIENE_VERSION = "data-hygiene-2027-01-01-earlier-purchases-v21";

/** Whether the stores need repair: they were last repaired for an older release, or one of them can't be read. */
export function startupMaintenanceRequired(): boolean {
  return readManifest(isCurrentManifest) === null || !areStoresReadable();
}

/** A device that was repaired before has nothing left in older layouts. What an old release wrote there since is no news. */
export async function beginRepair(): Promise<readonly string[]> {
  const hadOldKeys = await withStoredData(() => readManifest(isManifest) !== null && removeObsoleteKeys());
  return hadOldKeys ? ["obsolete-keys-purged-before-recovery"] : [];
}

/** Notes that the stores are in order. Only then does the older layouts' data go. */
export async function finishRepair(actions: readonly string[]): Promise<void> {
  await withStoredData(() => {
    if (!areStoresReadable()) {
      throw new Error("Provendi data hygiene could not establish all canonical stores; manifest was not advanced.");
    }
    removeObsoleteKeys();
    const now = new Date().toISOString();
    const manifest: StorageManifest = {
      schemaVersion: STORAGE_SCHEMA_VERSION,
      hygieneVersion: CURRENT_DATA_HYGIENE_VERSION,
      recipeAvailabilityDataVersion: RECIPE_AVAILABILITY_DATA_VERSION,
      createdAt: readManifest(isManifest)?.createdAt || now,
      updatedAt: now,
      notes: `Provendi runtime data hygiene completed: ${actions.join(", ")}.`,
    };
    writeStoredValue(STORAGE_KEYS.storageManifest, manifest);
  });
}

function areStoresReadable(): boolean {
  const { household, device } = readSettingsRecords();
  const reads = [
    readStoredValue(STORAGE_KEYS.pantryState, null, { validate: isPantryDocument }),
    planPantryStockLedgerRead().result,
    readStoredValue(STORAGE_KEYS.recipes, null, { validate: Array.isArray }),
    readStoredValue(STORAGE_KEYS.ingredientPriceLedger, null, { validate: Array.isArray }),
  ];
  // Settings that can't be read begin anew with the next change of one.
  return (
    reads.every(({ status }) => status === "available") && household.status !== "missing" && device.status !== "missing"
  );
}

function readManifest(validate: (value: unknown) => boolean): StorageManifest | null {
  return readStoredValue<StorageManifest | null>(STORAGE_KEYS.storageManifest, null, { validate }).value;
}

function isManifest(value: unknown): boolean {
  return (
    isRecord(value) &&
    typeof value.schemaVersion === "number" &&
    [value.createdAt, value.updatedAt, value.notes].every(isText)
  );
}

function isCurrentManifest(value: unknown): boolean {
  return (
    isRecord(value) &&
    value.schemaVersion === STORAGE_SCHEMA_VERSION &&
    value.hygieneVersion === CURRENT_DATA_HYGIENE_VERSION &&
    value.recipeAvailabilityDataVersion === RECIPE_AVAILABILITY_DATA_VERSION
  );
}

const OBSOLETE_KEYS = [...Object.values(LEGACY_STORAGE_KEYS), ...Object.values(RETIRED_STORAGE_KEYS)].flat();

/** Whether there were any. */
function removeObsoleteKeys(): boolean {
  const store = getDeviceStore();
  const present = OBSOLETE_KEYS.filter((key) => store && store.getItem(key) !== null);
  for (const key of present) removeStoredValue(key);
  return present.length > 0;
}
