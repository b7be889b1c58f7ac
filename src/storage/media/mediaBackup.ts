/** The household's pictures as a whole: for backups, for the move into the vault and for the storage summary. */
export {
  type RecipeMediaBackupRecord,
  type RecipeMediaBackupScope,
  type RecipeMediaBackupSnapshot,
  readRecipeMediaVaultBackupSnapshot,
  recipeMediaVaultObjectsForLogicalRecord,
  recipeMediaVaultScopeIncludesKind,
} from "./backupSnapshot";
export { beginRecipeMediaVaultMetadataRestore, type RecipeMediaMetadataRestore } from "./metadataRestore";
export {
  legacyRecipeMediaMigrationStillCurrent,
  migrateLegacyRecipeMediaToVault,
  purgeRetiredShoppingCaptureMedia,
} from "./moveIntoVault";
export { readRecipeMediaStorageSummary } from "./storageSummary";
export {
  readAllNativeScanMedia,
  readAllProductScanMedia,
  readAllRecipeDisplayMedia,
  readAllRecipeSourceMedia,
  replaceAllNativeScanMedia,
  replaceAllProductScanMedia,
  replaceAllRecipeDisplayMedia,
  replaceAllRecipeSourceMedia,
} from "./wholeKinds";
