// Every key that records of household and device are stored under, and the ids of what is built in. This module imports
// nothing, so that any room of the house may read it.

interface StoredKey {
  readonly key: string;
  /** This device's own bookkeeping. Who follows it hears of its changes, and nobody else does. */
  readonly silent?: true;
}

/** One row for each key. What else is to be said of a key for all to know becomes a column here. */
const ROWS = {
  pantryState: { key: "provendi-ai.pantry-state.v3" },
  pantryStockLedger: { key: "provendi-ai.pantry-stock-ledger.v1" },
  shoppingItems: { key: "provendi-ai-cook-vault-shopping" },
  shoppingHistory: { key: "provendi-ai.shopping-history" },
  ingredientPriceLedger: { key: "provendi-ai.ingredient-price-ledger.v1" },
  productCatalogue: { key: "provendi-ai.product-catalogue.v1" },
  scannedItemsInbox: { key: "provendi-ai.scanned-items-inbox.v1" },
  nativeScans: { key: "provendi-ai.native-scans.v1" },
  kitchenConsumables: { key: "provendi-ai.household-supplies.v1" },
  shopChecklist: { key: "provendi-ai.shopping-supply-checklist.v1" },
  retailProductClassifications: { key: "provendi-ai.barcode-classification-memory.v1" },
  savedShops: { key: "provendi-ai.saved-shops" },
  activeShopId: { key: "provendi-ai.active-shop-id" },
  householdSettings: { key: "provendi-ai.household-settings.v1" },
  deviceSettings: { key: "provendi-ai.device-settings.v1" },
  recipes: { key: "provendi-ai.recipes" },
  recipeBooks: { key: "provendi-ai.recipe-books" },
  recipeBookChapters: { key: "provendi-ai.recipe-book-chapters" },
  loadedRecipeBookIds: { key: "provendi-ai.loaded-recipe-book-ids" },
  recipeOccasions: { key: "provendi-ai.recipe-occasions" },
  automaticShopping: { key: "provendi-ai.automatic-shopping.v1" },
  capturePreferences: { key: "provendi-ai.capture-preferences.v1" },
  // Which plans this device has in use. Others in the household choose their own.
  recipeWorkspacePreferences: { key: "provendi-ai.recipe-workspace-preferences.v1", silent: true },
  recipeAvailabilityCache: { key: "provendi-ai.recipe-availability-cache.v2", silent: true },
  recipeTimingRefresh: { key: "provendi.recipe-source-timing-refresh.v1", silent: true },
  recipeTimingCorrections: { key: "provendi.verified-recipe-timing-backfill.v2", silent: true },
  recipeTimingBackup: { key: "provendi.verified-recipe-timing-backfill.backup.v2", silent: true },
  storageManifest: { key: "provendi-ai.storage-manifest", silent: true },
  deviceProfile: { key: "provendi-ai.device-profile.v1", silent: true },
  stockActionOrder: { key: "provendi-ai.stock-action-order.v1", silent: true },
  syncOutbox: { key: "provendi-ai.sync-outbox.v2", silent: true },
  syncRecordIndex: { key: "provendi-ai.sync-record-index.v1", silent: true },
  syncClientState: { key: "provendi-ai.sync-client-state.v1", silent: true },
  syncConflicts: { key: "provendi-ai.sync-conflicts.v1", silent: true },
  syncServiceCredentials: { key: "provendi-ai.sync-service-credentials.v1", silent: true },
  pendingHouseholdSetup: { key: "provendi.pending-household-setup.v1", silent: true },
  pendingHouseholdRemoval: { key: "provendi.pending-household-removal.v1", silent: true },
  // Where this device's own data waits while the device joins a household.
  householdJoinBackup: { key: "provendi.household-join-backup.v1", silent: true },
  nativeScanMediaCleanupQueue: { key: "provendi-ai.native-scan-media-cleanup.v1", silent: true },
  detachedMediaCleanupQueue: { key: "provendi-ai.detached-media-cleanup.v1", silent: true },
  pendingShoppingPurchase: { key: "provendi-ai.pending-shopping-purchase.v1", silent: true },
  scanHistoryVisibility: { key: "provendi-ai.scan-history-visibility.v1", silent: true },
  camera: { key: "provendi-ai.camera.v1", silent: true },
} as const satisfies Readonly<Record<string, StoredKey>>;

type Rows = typeof ROWS;

export const STORED_KEYS: readonly StoredKey[] = Object.values(ROWS);

/** The keys by name: `STORAGE_KEYS.recipes`. */
export const STORAGE_KEYS = Object.fromEntries(Object.entries(ROWS).map(([name, { key }]) => [name, key])) as {
  readonly [Name in keyof Rows]: Rows[Name]["key"];
};

/** Keys that nothing writes any more. A full store drops them to make room. */
export const RETIRED_STORAGE_KEYS = {
  unknownIngredients: "provendi-ai-cook-vault-unknown-ingredients",
  clientImportDrafts: "provendi-ai.import-drafts",
  recipeAvailabilityCacheV1: "provendi-ai.recipe-availability-cache.v1",
  syncOutboxV1: "provendi-ai.sync-outbox.v1",
  offlineShoppingCaptures: "provendi-ai.offline-shopping-captures.v1",
  pendingShoppingReceipts: "provendi-ai.pending-shopping-receipts.v1",
} as const;

/** Keys of older layouts, which only migrations read. Lists are read first to last. */
export const LEGACY_STORAGE_KEYS = {
  pantryItems: "provendi-ai-cook-vault-pantry",
  pantryProfiles: "provendi-ai-cook-vault-pantry-profiles",
  activePantryId: "provendi-ai-cook-vault-active-pantry-id",
  loadedPantryIds: "provendi-ai.loaded-pantry-ids",
  combinedSettings: "provendi-ai.settings",
  recipes: ["provendi-ai-cook-vault-recipes"],
  unitSystem: ["provendi-ai.unitSystem", "mirevo.unitSystem"],
} as const;

/** Schema of the merged settings and of the storage manifest. */
export const STORAGE_SCHEMA_VERSION = 7;
export const HOUSEHOLD_SETTINGS_SCHEMA_VERSION = 1;
export const DEVICE_SETTINGS_SCHEMA_VERSION = 1;
/** The setup wizard is offered to devices that have completed or been offered less than this. */
export const CURRENT_DEVICE_SETUP_VERSION = 2;

/** The pantry that always holds the whole ingredient catalogue. */
export const MASTER_PANTRY_ID = "master";
export const MASTER_PANTRY_NAME = "Master Pantry";
export const MASTER_PANTRY_DISPLAY_NAME = "All ingredients";
export const MY_PANTRY_ID = "my-pantry";
export const MY_PANTRY_NAME = "My Pantry";
export const MY_PANTRY_DISPLAY_NAME = "Pantry";
export const MASTER_RECIPE_BOOK_ID = "test-master-recipe-book";
export const DEFAULT_LOADED_PANTRY_IDS: readonly string[] = [MASTER_PANTRY_ID];
export const DEFAULT_LOADED_RECIPE_BOOK_IDS: readonly string[] = [MASTER_RECIPE_BOOK_ID];
