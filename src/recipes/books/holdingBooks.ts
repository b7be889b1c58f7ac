import { isMoment } from "../../base/guards";
import { MASTER_RECIPE_BOOK_ID } from "../../storage/keys";
import type { RecipeBook, RecipeBookPlacement, SavedRecipe } from "../recipeRecords";
import { readBookMembers } from "../vault/recipeGuards";
import {
  BUILT_IN_RECIPE_BOOKS,
  getVideoRecipeBookId,
  IMPORTED_RECIPES_BOOK_ID,
  PHOTO_ONLY_RECIPES_BOOK_ID,
  SCANNED_RECIPES_BOOK_ID,
  VIDEO_ONLY_RECIPES_BOOK_ID,
  VIDEO_RECIPES_BOOK_ID,
} from "./builtInRecipeBooks";

/** The places that the recipe's record names: none for a recipe that never was placed. Older ones only list books. */
export function getExplicitPlacements(recipe: SavedRecipe): readonly RecipeBookPlacement[] {
  const { placements, bookIds, chapterId } = readBookMembers(recipe);
  const named = placements.filter(({ bookId }) => bookId);
  if (named.length > 0) return named;
  return bookIds.filter(Boolean).map((bookId) => placeIn(bookId, chapterId));
}

/** Only the Master Recipe Book's chapter ever stood beside the list of books. */
function placeIn(bookId: string, chapterId: string | undefined): RecipeBookPlacement {
  return bookId === MASTER_RECIPE_BOOK_ID && chapterId ? { bookId, chapterId } : { bookId };
}

/** Where a recipe stands that names no place. */
export function inferPlacement(recipe: SavedRecipe): RecipeBookPlacement {
  return placeIn(inferRecipeBookId(recipe), recipe.recipeBookChapterId);
}

function inferRecipeBookId(recipe: SavedRecipe): string {
  if (isPhotoOnly(recipe)) return PHOTO_ONLY_RECIPES_BOOK_ID;
  if (isScanned(recipe)) return SCANNED_RECIPES_BOOK_ID;
  if (recipe.importMode === "videoOnly" || isMarked(recipe, "video only recipe", "video-only")) {
    return VIDEO_ONLY_RECIPES_BOOK_ID;
  }
  if (isVideo(recipe)) return VIDEO_RECIPES_BOOK_ID;
  return isMarked(recipe, "master recipe", "master-recipe-book") ? MASTER_RECIPE_BOOK_ID : IMPORTED_RECIPES_BOOK_ID;
}

/** Photographed and video recipes go from the general import book to the book of their kind, unless the user chose. */
export function applyDefaultRecipeBookPlacement(recipe: SavedRecipe): SavedRecipe {
  const target = findHoldingBook(recipe);
  const bookIds = getExplicitPlacements(recipe).map(({ bookId }) => bookId);
  const allIn = (book: string) => bookIds.every((id) => id === book);
  const isMisplaced =
    allIn(IMPORTED_RECIPES_BOOK_ID) || (recipe.importMode === "videoOnly" && allIn(VIDEO_RECIPES_BOOK_ID));
  if (!target || !isMisplaced || (bookIds.length > 0 && isDestinationConfirmed(recipe))) return recipe;
  return {
    ...recipe,
    recipeBookPlacements: [{ bookId: target.id }],
    recipeBookIds: [target.id],
    recipeBookChapterId: undefined,
    userFolder: target.name,
  };
}

function findHoldingBook(recipe: SavedRecipe): RecipeBook | undefined {
  const id =
    (isPhotoOnly(recipe) && PHOTO_ONLY_RECIPES_BOOK_ID) ||
    (isScanned(recipe) && SCANNED_RECIPES_BOOK_ID) ||
    (isVideo(recipe) && getVideoRecipeBookId(recipe.importMode));
  return BUILT_IN_RECIPE_BOOKS.find((book) => book.id === id);
}

function isDestinationConfirmed({ importDebug }: SavedRecipe): boolean {
  return isMoment(importDebug.automaticRecipeDestinationConfirmedAt);
}

/**
 * Whether the recipe is only its photos or a link to its video, with nothing to compare or to buy. Once somebody has typed
 * its ingredients, it is a recipe like any other.
 */
export function isPhotoOrVideoOnlyRecipe(recipe: SavedRecipe): boolean {
  if (recipe.ingredients.length > 0) return false;
  const bookIds = getExplicitPlacements(recipe).map(({ bookId }) => bookId);
  return (
    isPhotoOnly(recipe) ||
    isMarked(recipe, "video only recipe", "video-only") ||
    recipe.importMode === "videoOnly" ||
    [PHOTO_ONLY_RECIPES_BOOK_ID, VIDEO_ONLY_RECIPES_BOOK_ID].some((id) => bookIds.includes(id))
  );
}

const isPhotoOnly = (recipe: SavedRecipe) => isMarked(recipe, "photo only recipe", "photo-only");
const isScanned = (recipe: SavedRecipe) =>
  recipe.sourceType === "book-photo" || isMarked(recipe, "scanned recipe", "photo-ocr");
const isVideo = (recipe: SavedRecipe) => recipe.sourceType === "youtube" || isMarked(recipe, "video recipe", "youtube");

function isMarked({ userFolder, tags }: SavedRecipe, folder: string, tag: string): boolean {
  return userFolder.toLowerCase().includes(folder) || tags.some((own) => own.trim().toLowerCase() === tag);
}
