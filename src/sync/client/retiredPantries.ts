import type { PantryState } from "../../pantry/pantryRecords";
import { migratePantryBuiltIns } from "../../pantry/upkeep/builtInMigration";
import type { HouseholdSettings } from "../../settings/householdSettings";
import { STORAGE_KEYS } from "../../storage/keys";
import type { SharedStore } from "../service/sharedStore";
import { findSharedStore } from "../service/sharedStores";

const PANTRIES = findSharedStore(STORAGE_KEYS.pantryState)!;
const SETTINGS = findSharedStore(STORAGE_KEYS.householdSettings)!;
const PRODUCTS = findSharedStore(STORAGE_KEYS.productCatalogue)!;

/** Whether what arrived may bring back, or name, a pantry that an earlier release made by itself. */
export function mayNamePantries(changed: ReadonlySet<SharedStore>): boolean {
  return [PANTRIES, SETTINGS, PRODUCTS].some((store) => changed.has(store));
}

/** The stores without such pantries. Where one can't be read, all stay as they are. */
export function withoutRetiredPantries(
  read: (store: SharedStore) => unknown,
  timestamp: string,
): readonly (readonly [store: SharedStore, value: unknown])[] {
  const pantryState = read(PANTRIES) as PantryState | undefined;
  const householdSettings = read(SETTINGS) as HouseholdSettings | undefined;
  const productProfiles = read(PRODUCTS) as readonly object[] | undefined;
  if (!pantryState || !householdSettings || !productProfiles) return [];
  const before = { pantryState, householdSettings, productProfiles, inboxRecords: [] };
  const { stores } = migratePantryBuiltIns(before, timestamp);
  return [
    [PANTRIES, stores.pantryState],
    [SETTINGS, stores.householdSettings],
    [PRODUCTS, stores.productProfiles],
  ];
}
