/**
 * The household's pictures. Records elsewhere keep only a media id; the pictures lie in a database of their own, and
 * the larger ones in the media vault. Callers give and get them as data URLs, wherever they lie.
 */
export {
  readRecipeDisplayMedia,
  readRecipeDisplayThumbnailMedia,
  recipeDisplayMediaHasCapacity,
  recipeDisplayMediaOrphanIsSafeToRemove,
  recipeDisplayStorageWarning,
  removeOrphanedRecipeDisplayMedia,
  removeRecipeDisplayMedia,
  saveRecipeDisplayMedia,
} from "./records/displayMedia";
export {
  isProductScanMedia,
  isRecipeDisplayMedia,
  isRecipeSourceMedia,
  type PendingRecipePhoto,
  type PendingRecipePhotoSet,
  type ProductScanMedia,
  type RecipeDisplayMedia,
  type RecipeMediaThumbnail,
  type RecipeSourceMedia,
} from "./records/mediaForms";
export { runRecipeMediaHousekeeping } from "./records/mediaHousekeeping";
export {
  readPendingRecipePhotoMedia,
  removePendingRecipePhotoMedia,
  savePendingRecipePhotoMedia,
} from "./records/pendingRecipePhotos";
export {
  compareAndReplaceProductScanMedia,
  mergeProductProfileMedia,
  mergeProductScanMediaForSave,
  type ProductPhotos,
  productProfileDisplayImageUrl,
  productScanMediaUpdate,
  readProductScanMedia,
  readProductScanMediaForProfiles,
  removeProductScanMedia,
  replaceProductScanMedia,
  saveProductScanMedia,
} from "./records/productPhotos";
export { readRecipeSourceMedia, removeRecipeSourceMedia, saveRecipeSourceMedia } from "./records/sourceMedia";
export { readRecipeSourceThumbnailMedia } from "./records/sourceThumbnails";
