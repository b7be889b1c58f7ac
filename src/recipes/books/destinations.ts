import { getPantryIngredientOrganizerMode } from "../../pantry/selection";
import { findRecipeBook, getRecipeBookChapters, getRecipeBookPlacements } from "../recipeBooks";
import type { RecipeBookPlacement, RecipeBookStructure, SavedRecipe } from "../recipeRecords";

/** A place at which recipes can be filed: a chapter, or a book without any. */
export interface RecipeBookDestination extends RecipeBookPlacement {
  readonly key: string;
  readonly label: string;
}

export function listRecipeBookDestinations(structure: RecipeBookStructure): RecipeBookDestination[] {
  return structure.books.flatMap(({ id: bookId, name }): RecipeBookDestination[] => {
    const chapters = getRecipeBookChapters(bookId, structure);
    if (chapters.length === 0) return [{ key: toDestinationKey(bookId), bookId, label: name }];
    return chapters.map((chapter) => ({
      key: toDestinationKey(bookId, chapter.id),
      bookId,
      chapterId: chapter.id,
      label: `${name} / ${chapter.name}`,
    }));
  });
}

export function toDestinationKey(bookId: string, chapterId = ""): string {
  return `${bookId}\u001f${chapterId}`;
}

export function isRecipeAtDestination(recipe: SavedRecipe, { bookId, chapterId }: RecipeBookPlacement): boolean {
  const key = toDestinationKey(bookId, chapterId);
  return getRecipeBookPlacements(recipe).some((place) => toDestinationKey(place.bookId, place.chapterId) === key);
}

/** A place in words: "Sunday / Roasts". */
export function describeRecipeBookPlace(
  { bookId, chapterId }: RecipeBookPlacement,
  structure: RecipeBookStructure,
): string {
  const book = findRecipeBook(bookId, structure)?.name ?? "recipe book";
  const chapter = structure.chapters.find(({ id }) => id === chapterId)?.name;
  return chapter ? `${book} / ${chapter}` : book;
}

export type RecipeOrganizerMode = ReturnType<typeof getPantryIngredientOrganizerMode> | "delete";

/** What a recipe's card offers while recipes are filed. */
export function getRecipeOrganizerMode(
  hasDestination: boolean,
  destinationIsViewed: boolean,
  isAtDestination: boolean,
  mayDelete = false,
): RecipeOrganizerMode {
  const mode = getPantryIngredientOrganizerMode(hasDestination, destinationIsViewed, isAtDestination);
  return mode === "remove" && mayDelete ? "delete" : mode;
}

export type RecipeQuickViewMode = "remove" | "view" | "add" | "neutral";

/** What the tab of a loaded book stands for. Of a book with chapters only one is the destination. */
export function getRecipeQuickViewMode(
  bookId: string,
  viewedBookId: string | undefined,
  destinationBookId: string | undefined,
  destinationIsViewed: boolean,
): RecipeQuickViewMode {
  const isDestination = bookId === destinationBookId;
  if (bookId === viewedBookId) return isDestination && destinationIsViewed ? "remove" : "view";
  return isDestination ? "add" : "neutral";
}
