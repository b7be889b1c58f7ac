/**
 * Every key that household and device records are stored under, and the ids of what is built in. This module
 * imports nothing, so that any room of the house may read it.
 */
export const STORAGE_KEYS = {
  pantryState: "provendi-ai.pantry-state.v3",
  pantryStockLedger: "provendi-ai.pantry-stock-ledger.v1",
  shoppingItems: "provendi-ai-cook-vault-shopping",
  shoppingHistory: "provendi-ai.shopping-history",
  ingredientPriceLedger: "provendi-ai.ingredient-price-ledger.v1",
  productCatalogue: "provendi-ai.product-catalogue.v1",
  scannedItemsInbox: "provendi-ai.scanned-items-inbox.v1",
  nativeScans: "provendi-ai.native-scans.v1",
  kitchenConsumables: "provendi-ai.household-supplies.v1",
  retailProductClassifications: "provendi-ai.barcode-classification-memory.v1",
  savedShops: "provendi-ai.saved-shops",
  activeShopId: "provendi-ai.active-shop-id",
  householdSettings: "provendi-ai.household-settings.v1",
  deviceSettings: "provendi-ai.device-settings.v1",
  recipes: "provendi-ai.recipes",
  recipeBooks: "provendi-ai.recipe-books",
  recipeBookChapters: "provendi-ai.recipe-book-chapters",
  loadedRecipeBookIds: "provendi-ai.loaded-recipe-book-ids",
  recipeOccasions: "provendi-ai.recipe-occasions",
  recipeAvailabilityCache: "provendi-ai.recipe-availability-cache.v2",
  storageManifest: "provendi-ai.storage-manifest",
  deviceProfile: "provendi-ai.device-profile.v1",
  syncOutbox: "provendi-ai.sync-outbox.v2",
  syncRecordIndex: "provendi-ai.sync-record-index.v1",
  syncClientState: "provendi-ai.sync-client-state.v1",
  syncConflicts: "provendi-ai.sync-conflicts.v1",
  syncServiceCredentials: "provendi-ai.sync-service-credentials.v1",
  nativeScanMediaCleanupQueue: "provendi-ai.native-scan-media-cleanup.v1",
  detachedMediaCleanupQueue: "provendi-ai.detached-media-cleanup.v1",
  pendingShoppingPurchase: "provendi-ai.pending-shopping-purchase.v1",
  scanHistoryVisibility: "provendi-ai.scan-history-visibility.v1",
} as const;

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

/** The AI shopping trips and the capture preferences keep keys of their own, and other windows hear of both. */
export const AUTOMATIC_SHOPPING_KEY = "provendi-ai.automatic-shopping.v1";
export const CAPTURE_PREFERENCES_KEY = "provendi-ai.capture-preferences.v1";

/** Where this device's own data waits while the device joins a household. */
export const HOUSEHOLD_JOIN_BACKUP_KEY = "provendi.household-join-backup.v1";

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
