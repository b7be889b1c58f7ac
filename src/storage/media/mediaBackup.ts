/** The household's pictures as a whole: for backups, for the move into the vault and for the storage summary. */
export {
  type RecipeMediaBackupRecord,
  type RecipeMediaBackupScope,
  type RecipeMediaBackupSnapshot,
  readRecipeMediaVaultBackupSnapshot,
  recipeMediaVaultObjectsForLogicalRecord,
  recipeMediaVaultScopeIncludesKind,
} from "./backup/backupSnapshot";
export { beginRecipeMediaVaultMetadataRestore, type RecipeMediaMetadataRestore } from "./backup/metadataRestore";
export { readRecipeMediaStorageSummary } from "./backup/storageSummary";
export {
  readAllNativeScanMedia,
  readAllProductScanMedia,
  readAllRecipeDisplayMedia,
  readAllRecipeSourceMedia,
  replaceAllNativeScanMedia,
  replaceAllProductScanMedia,
  replaceAllRecipeDisplayMedia,
  replaceAllRecipeSourceMedia,
} from "./backup/wholeKinds";
export {
  legacyRecipeMediaMigrationStillCurrent,
  migrateLegacyRecipeMediaToVault,
  purgeRetiredShoppingCaptureMedia,
} from "./vault/moveIntoVault";
