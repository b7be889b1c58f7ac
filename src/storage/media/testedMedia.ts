/** For tests alone, which import all of it anew for each window they open: the records and backups of pictures. */
export * from "./backup/backupSnapshot";
export * from "./backup/metadataRestore";
export * from "./backup/storageSummary";
export * from "./backup/wholeKinds";
export * from "./photoSets";
export * from "./records/displayMedia";
export * from "./records/mediaForms";
export * from "./records/mediaHousekeeping";
export * from "./records/pendingRecipePhotos";
export * from "./records/productPhotos";
export * from "./records/sourceMedia";
export * from "./records/sourceThumbnails";
export * from "./vault/moveIntoVault";
