import { detachMedia } from "../storage/media/detachedMedia";
import { isEmbeddedImageUrl } from "./pictures/displayImage";
import {
  type FilePictures,
  filePagePhoto,
  hasOriginalRecipePhotos,
  RECIPE_DISPLAY_MEDIA_OPERATIONS,
  RECIPE_SOURCE_MEDIA_OPERATIONS,
  type RecipeDisplayOperations,
  type RecipeSourceOperations,
  withNewMedia,
} from "./pictures/recipeMedia";
import type { SavedRecipe } from "./recipeRecords";
import { applyRecipeEdits } from "./vault/recipeEdits";
import { type RecipeSaveResult, saveNewRecipeToVault, saveRecipeToVault } from "./vault/vaultSaves";
import { readRecipeVault } from "./vault/vaultStore";

export interface SaveRecipeOptions {
  /** Refuses anything but a new recipe. */
  readonly createOnly?: boolean;
  /** What the recipe was made from. Only what differs is saved, so that changes from elsewhere stay. */
  readonly madeFrom?: SavedRecipe | undefined;
  /** The caller's last check, just before the recipe is stored. What it throws ends the save. */
  readonly beforeSave?: () => void;
  readonly sourceOperations?: RecipeSourceOperations;
}

/** Saves a recipe and files its picture. After a duplicate or a failure, recipes and pictures are as before. */
export async function saveReviewedRecipeWithDisplayMediaToVault(
  recipe: SavedRecipe,
  display: RecipeDisplayOperations = RECIPE_DISPLAY_MEDIA_OPERATIONS,
  { createOnly, madeFrom, beforeSave, sourceOperations = RECIPE_SOURCE_MEDIA_OPERATIONS }: SaveRecipeOptions = {},
): Promise<RecipeSaveResult> {
  const save = createOnly ? saveNewRecipeToVault : saveRecipeToVault;
  const before = findStoredRecipe(recipe.id);
  return withNewMedia(async (file, store) => {
    const displayImageMediaId = await fileDisplayPicture(recipe, before, display, file);
    const lacksPhotos = recipe.sourceType === "book-photo" && !hasOriginalRecipePhotos(recipe);
    const pagePhotoId = lacksPhotos && before ? await filePagePhoto(before, sourceOperations, file) : undefined;
    return store(() => {
      beforeSave?.();
      const stored = findStoredRecipe(recipe.id);
      const filed = {
        ...recipe,
        thumbnailUrl: displayImageMediaId ? "" : recipe.thumbnailUrl,
        displayImageMediaId,
        ...(lacksPhotos ? readPagePhotos(recipe.id, pagePhotoId) : {}),
      };
      const result = save(stored && madeFrom ? applyRecipeEdits(stored, filed, madeFrom) : filed);
      const pictureBefore = stored?.displayImageMediaId;
      const isReplaced = result.status !== "duplicate" && result.recipe.displayImageMediaId !== pictureBefore;
      if (pictureBefore && isReplaced) detachMedia([{ kind: "recipe-display-media", id: pictureBefore }]);
      return result;
    });
  });
}

function findStoredRecipe(id: string): SavedRecipe | undefined {
  return readRecipeVault().value.find((recipe) => recipe.id === id);
}

/** The record of the picture that the recipe shows; none where the picture is a link, or there is none. */
async function fileDisplayPicture(
  { thumbnailUrl, displayImageMediaId }: SavedRecipe,
  before: SavedRecipe | undefined,
  display: RecipeDisplayOperations,
  file: FilePictures,
): Promise<string | undefined> {
  if (thumbnailUrl === "") return displayImageMediaId;
  if (!isEmbeddedImageUrl(thumbnailUrl)) return undefined;
  const currentId = before?.displayImageMediaId ?? displayImageMediaId;
  // A damaged picture can't be read, but it can be replaced.
  const current = currentId ? await display.read(currentId).catch(() => undefined) : undefined;
  return current?.imageDataUrl === thumbnailUrl ? currentId : file("recipe-display", display, thumbnailUrl);
}

/** The page photos that the stored recipe has by now, else the record made of its picture. */
function readPagePhotos(recipeId: string, pagePhotoId: string | undefined): Partial<SavedRecipe> {
  const stored = findStoredRecipe(recipeId);
  if (!stored || !hasOriginalRecipePhotos(stored)) return { originalRecipeMediaId: pagePhotoId };
  const { originalRecipeMediaId, originalRecipeImageUrl, originalRecipeImageUrls } = stored;
  return { originalRecipeMediaId, originalRecipeImageUrl, originalRecipeImageUrls };
}
