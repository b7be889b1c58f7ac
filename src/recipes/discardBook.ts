import { deleteRecipeBook } from "./bookEditing";
import readLoadedRecipeBooks, { saveLoadedRecipeBookIds } from "./books/loadedBooks";
import { getRecipeBookPlacements } from "./recipeBooks";
import { readRecipeVault } from "./vault/vaultStore";

/**
 * Deletes a book. This device then also shows the books into which its recipes fell, so that none seems lost, and all
 * books when it showed no other.
 */
export function discardRecipeBook(bookId: string): ReturnType<typeof deleteRecipeBook> {
  const { loadedRecipeBookIds } = readLoadedRecipeBooks();
  const stoodThereOnly = new Set(
    readRecipeVault()
      .value.filter((recipe) => getRecipeBookPlacements(recipe).every((place) => place.bookId === bookId))
      .map(({ id }) => id),
  );
  const result = deleteRecipeBook(bookId);
  if (result.status !== "deleted") return result;
  const fallen = readRecipeVault().value.filter(({ id }) => stoodThereOnly.has(id));
  const fellInto = fallen.flatMap((recipe) => getRecipeBookPlacements(recipe).map((place) => place.bookId));
  const others = loadedRecipeBookIds.filter((id) => id !== bookId);
  saveLoadedRecipeBookIds(others.length > 0 ? [...others, ...fellInto] : result.structure.books.map(({ id }) => id));
  return result;
}
