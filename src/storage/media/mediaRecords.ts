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
} from "./displayMedia";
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
} from "./mediaForms";
export { runRecipeMediaHousekeeping } from "./mediaHousekeeping";
export {
  readPendingRecipePhotoMedia,
  removePendingRecipePhotoMedia,
  savePendingRecipePhotoMedia,
} from "./pendingRecipePhotos";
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
} from "./productPhotos";
export { readRecipeSourceMedia, removeRecipeSourceMedia, saveRecipeSourceMedia } from "./sourceMedia";
export { readRecipeSourceThumbnailMedia } from "./sourceThumbnails";
