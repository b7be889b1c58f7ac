import { buildRecipeBookStructure, readStoredRecipeBooks } from "../../recipes/books/recipeBookStructure";
import type { RecipeBook, RecipeBookChapter, RecipeBookStructure, SavedRecipe } from "../../recipes/recipeRecords";
import { readRecipeVault } from "../../recipes/vault/vaultStore";
import type { StorageReadResult } from "../../storage/storedValues";

/** The library as it is stored, and the books and chapters that this makes. */
export interface RecipeLibraryState {
  readonly recipes: readonly SavedRecipe[];
  readonly recipeBooks: readonly RecipeBook[];
  readonly recipeBookChapters: readonly RecipeBookChapter[];
  readonly structure: RecipeBookStructure;
}

export function readRecipeLibraryState(): RecipeLibraryState {
  const recipes = readRecipeVault();
  const { books, chapters } = readStoredRecipeBooks();
  assertReadable(recipes, "Provendi stopped because the saved recipe library is unreadable.");
  assertReadable(books, "Provendi stopped because the saved recipe-book structure is unreadable.");
  assertReadable(chapters, "Provendi stopped because the saved recipe-book chapter structure is unreadable.");
  return {
    recipes: recipes.value,
    recipeBooks: books.value,
    recipeBookChapters: chapters.value,
    structure: buildRecipeBookStructure(books.value, chapters.value),
  };
}

function assertReadable({ status, error }: StorageReadResult<unknown>, refusal: string): void {
  if (status === "malformed") throw new Error(refusal, { cause: error });
}

/** Whether nothing was written in between. An unchanged store gives the very same list; an empty one needn't. */
export function isSameLibrary(a: RecipeLibraryState, b: RecipeLibraryState): boolean {
  return (["recipes", "recipeBooks", "recipeBookChapters"] as const).every(
    (name) => a[name] === b[name] || a[name].length + b[name].length === 0,
  );
}
