import { createPrefixedId } from "../../base/ids";
import { toNameKey } from "../../recipes/books/recipeBookStructure";
import { findRecipeBook, isOpenRecipeBook, withRecipeBookPlacements } from "../../recipes/recipeBooks";
import type { RecipeBook, RecipeBookChapter, RecipeBookPlacement, SavedRecipe } from "../../recipes/recipeRecords";
import { dedupeSavedRecipeIngredients } from "../../recipes/savedRecipe";
import { createDuplicateSearch, type DuplicateRecipeMatch } from "../../recipes/vault/duplicateRecipes";
import { completeSavedRecipe } from "../../recipes/vault/recipeGuards";
import { createFreeReferences } from "../../recipes/vault/recipeReferences";
import type { HeldPictures, RecipeCollectionData, RecipeCollectionTransfer } from "./recipeCollection";
import type { RecipeLibraryState } from "./recipeLibrary";

/** What an import adds. It changes nothing that is there. */
export interface RecipeCollectionImportPlan {
  /** The library that the plan was made for. */
  readonly current: RecipeLibraryState;
  readonly recipes: readonly SavedRecipe[];
  readonly recipeBooks: readonly RecipeBook[];
  readonly recipeBookChapters: readonly RecipeBookChapter[];
  /** New pictures by their new ids. */
  readonly sourceMedia: ReadonlyMap<string, HeldPictures>;
  readonly displayMedia: ReadonlyMap<string, HeldPictures>;
  readonly duplicateConflicts: readonly DuplicateRecipeConflict[];
  readonly summary: RecipeCollectionImportSummary;
}

interface DuplicateRecipeConflict {
  readonly importedRecipeId: string;
  readonly importedTitle: string;
  readonly existingTitle: string;
  readonly reason: DuplicateRecipeMatch["reason"];
  readonly action: DuplicateChoice;
}

export type DuplicateChoice = "skip" | "add-copy";

export interface RecipeCollectionImportSummary {
  readonly recipesInFile: number;
  readonly recipesToAdd: number;
  readonly duplicatesSkipped: number;
  readonly booksToCreate: number;
  readonly booksToMerge: number;
  readonly chaptersToCreate: number;
  readonly imagesToAdd: number;
}

interface ImportOptions {
  /** What becomes of recipes that the library has already. */
  readonly duplicates?: DuplicateChoice;
  /** All recipes go into this book. Without one they keep the books and chapters of the file. */
  readonly destinationRecipeBookId?: string;
}

/** Duplicates are looked for in the library as it is: two recipes of the file with one address are both wanted. */
export function planRecipeCollectionImport(
  { data }: RecipeCollectionTransfer,
  current: RecipeLibraryState,
  { duplicates = "skip", destinationRecipeBookId = "" }: ImportOptions = {},
): RecipeCollectionImportPlan {
  const organization = destinationRecipeBookId
    ? placeInOneBook(current, destinationRecipeBookId)
    : mergeBooks(data, current);
  const findDuplicate = createDuplicateSearch(current.recipes);
  const nextReference = createFreeReferences(current.recipes);
  const sources = takePictures(data.sourceMedia, "recipe-source");
  const displays = takePictures(data.displayMedia, "recipe-display");
  const duplicateConflicts: DuplicateRecipeConflict[] = [];
  const recipes: SavedRecipe[] = [];
  for (const recipe of data.recipes) {
    const duplicate = findDuplicate(recipe);
    if (duplicate) {
      duplicateConflicts.push({
        importedRecipeId: recipe.id,
        importedTitle: recipe.title,
        existingTitle: duplicate.recipe.title,
        reason: duplicate.reason,
        action: duplicates,
      });
      if (duplicates === "skip") continue;
    }
    const added = {
      ...dedupeSavedRecipeIngredients(completeSavedRecipe(recipe)),
      id: createPrefixedId("recipe"),
      recipeRef: nextReference(),
      occasionIds: [],
      originalRecipeMediaId: sources.take(recipe.originalRecipeMediaId),
      displayImageMediaId: displays.take(recipe.displayImageMediaId),
    };
    recipes.push(withRecipeBookPlacements(added, organization.placesOf(recipe)));
  }
  const { recipeBooks, recipeBookChapters } = organization;
  return {
    current,
    recipes,
    recipeBooks,
    recipeBookChapters,
    sourceMedia: sources.taken,
    displayMedia: displays.taken,
    duplicateConflicts,
    summary: {
      recipesInFile: data.recipes.length,
      recipesToAdd: recipes.length,
      duplicatesSkipped: data.recipes.length - recipes.length,
      booksToCreate: recipeBooks.length,
      booksToMerge: organization.booksToMerge,
      chaptersToCreate: recipeBookChapters.length,
      imagesToAdd: [...sources.taken.values(), ...displays.taken.values()].reduce((sum, { count }) => sum + count, 0),
    },
  };
}

interface Organization extends Pick<RecipeCollectionImportPlan, "recipeBooks" | "recipeBookChapters"> {
  readonly booksToMerge: number;
  readonly placesOf: (recipe: SavedRecipe) => readonly RecipeBookPlacement[];
}

function placeInOneBook({ structure }: RecipeLibraryState, bookId: string): Organization {
  const book = findRecipeBook(bookId, structure);
  if (!book) throw new Error("The selected destination recipe book does not exist.");
  if (!isOpenRecipeBook(book)) throw new Error("The selected destination recipe book cannot receive imported recipes.");
  return { recipeBooks: [], recipeBookChapters: [], booksToMerge: 0, placesOf: () => [{ bookId }] };
}

/** Books and chapters of the same name are taken for the same, whatever their ids; others are created. */
function mergeBooks(data: RecipeCollectionData, { structure }: RecipeLibraryState): Organization {
  const bookByName = new Map(structure.books.toReversed().map(({ id, name }) => [toNameKey(name), id]));
  const recipeBooks: RecipeBook[] = [];
  const bookIds = new Map<string, string>();
  for (const book of data.recipeBooks) {
    let id = bookByName.get(toNameKey(book.name));
    if (!id) {
      id = createPrefixedId("recipe-book");
      recipeBooks.push({ ...book, id, kind: "custom", isProtected: false, isEditable: true });
    }
    bookIds.set(book.id, id);
  }
  const chapterKey = (bookId: string, name: string) => `${bookId}\n${toNameKey(name)}`;
  const chapterByName = new Map(
    structure.chapters.toReversed().map(({ id, recipeBookId, name }) => [chapterKey(recipeBookId, name), id]),
  );
  const recipeBookChapters: RecipeBookChapter[] = [];
  const chapterIds = new Map<string, string>();
  for (const chapter of data.recipeBookChapters) {
    const recipeBookId = bookIds.get(chapter.recipeBookId)!;
    let id = chapterByName.get(chapterKey(recipeBookId, chapter.name));
    if (!id) {
      id = createPrefixedId("recipe-chapter");
      recipeBookChapters.push({ ...chapter, id, recipeBookId });
    }
    chapterIds.set(chapter.id, id);
  }
  return {
    recipeBooks,
    recipeBookChapters,
    booksToMerge: data.recipeBooks.length - recipeBooks.length,
    placesOf: ({ recipeBookPlacements = [] }) =>
      recipeBookPlacements.map((place) => {
        const chapterId = chapterIds.get(place.chapterId ?? "");
        return { bookId: bookIds.get(place.bookId)!, ...(chapterId && { chapterId }) };
      }),
  };
}

/** Collects the pictures of those recipes that are added. Recipes that share one go on sharing it. */
function takePictures(held: Readonly<Record<string, HeldPictures>>, prefix: string) {
  const newIds = new Map<string, string>();
  const taken = new Map<string, HeldPictures>();
  const take = (id: string | undefined): string | undefined => {
    if (!id?.trim()) return undefined;
    const newId = newIds.get(id) ?? createPrefixedId(prefix);
    newIds.set(id, newId);
    taken.set(newId, held[id]!);
    return newId;
  };
  return { taken, take };
}
