import { compareAge } from "../../base/order";
import { keepUnchanged } from "../../base/reuse";
import { collapseSpaces } from "../../base/text";
import { STORAGE_KEYS } from "../../storage/keys";
import { type StoredListRead, storedList } from "../../storage/storedList";
import type { RecipeBook, RecipeBookChapter, RecipeBookStructure } from "../recipeRecords";
import { isRecipeBook, isRecipeBookChapter } from "./bookGuards";
import {
  BUILT_IN_RECIPE_BOOK_CHAPTERS,
  BUILT_IN_RECIPE_BOOKS,
  DELETED_RECIPE_BOOK_CHAPTER_MARKER,
  DELETED_RECIPE_BOOK_MARKER,
} from "./builtInRecipeBooks";

// The stored lists hold what differs from the built-in books: the household's own ones, new names, and retired ones.

export const bookList = storedList<RecipeBook>({ key: STORAGE_KEYS.recipeBooks, isRow: isRecipeBook });
export const chapterList = storedList<RecipeBookChapter>({
  key: STORAGE_KEYS.recipeBookChapters,
  isRow: isRecipeBookChapter,
});

interface StoredRecipeBooks {
  readonly books: StoredListRead<RecipeBook>;
  readonly chapters: StoredListRead<RecipeBookChapter>;
}

export function readStoredRecipeBooks(): StoredRecipeBooks {
  return { books: bookList.read(), chapters: chapterList.read() };
}

let latest: { readonly of: readonly unknown[]; readonly structure: RecipeBookStructure } | undefined;

/** The books and chapters that the household has now. The same structure comes back while nothing in it changes. */
export function readRecipeBookStructure(): RecipeBookStructure {
  const { books, chapters } = readStoredRecipeBooks();
  const of = [books.value, chapters.value];
  if (!latest || of.some((list, at) => list !== latest?.of[at])) {
    latest = { of, structure: keepUnchanged(latest?.structure, buildRecipeBookStructure(books.value, chapters.value)) };
  }
  return latest.structure;
}

/** The built-in books and chapters under the household's changes, then its own by age. */
export function buildRecipeBookStructure(
  storedBooks: readonly RecipeBook[],
  storedChapters: readonly RecipeBookChapter[],
): RecipeBookStructure {
  const storedBookById = new Map(storedBooks.map((book) => [book.id, book]));
  const builtInBooks = BUILT_IN_RECIPE_BOOKS.flatMap((book) => {
    const stored = storedBookById.get(book.id);
    if (stored?.description === DELETED_RECIPE_BOOK_MARKER) return [];
    return [{ ...stored, ...book, name: nameOf(stored) || book.name, updatedAt: stored?.updatedAt || book.updatedAt }];
  });
  const ownBooks = storedBooks.filter(({ id, kind }) => kind === "custom" && !isBuiltInBook(id)).sort(compareAge);
  const books = [...builtInBooks, ...dedupePersonalRecipeBookNames(ownBooks, builtInBooks)];

  const storedChapterById = new Map(storedChapters.map((chapter) => [chapter.id, chapter]));
  const isPresent = ({ recipeBookId }: RecipeBookChapter) => books.some(({ id }) => id === recipeBookId);
  const builtInChapters = BUILT_IN_RECIPE_BOOK_CHAPTERS.filter(isPresent).flatMap((chapter) => {
    const stored = storedChapterById.get(chapter.id);
    if (stored?.description === DELETED_RECIPE_BOOK_CHAPTER_MARKER) return [];
    const name = stored?.recipeBookId === chapter.recipeBookId ? nameOf(stored) : "";
    return [{ ...stored, ...chapter, name: name || chapter.name }];
  });
  const ownChapters = storedChapters.filter(
    (chapter) =>
      isPresent(chapter) && !isBuiltInChapter(chapter.id) && chapter.description !== DELETED_RECIPE_BOOK_CHAPTER_MARKER,
  );
  return { books, chapters: [...builtInChapters, ...ownChapters] };
}

/** Gives every book a name that no other one has: "Soups (Personal)", "Soups (Personal 2)" and so on. */
function dedupePersonalRecipeBookNames(books: readonly RecipeBook[], existing: readonly RecipeBook[]): RecipeBook[] {
  const taken = new Set(existing.map(({ name }) => toNameKey(name)));
  return books.map((book) => {
    const base = nameOf(book) || "Recipe Book";
    let name = base;
    for (let copy = 1; taken.has(toNameKey(name)); copy += 1) name = `${base} (Personal${copy > 1 ? ` ${copy}` : ""})`;
    taken.add(toNameKey(name));
    return name === book.name ? book : { ...book, name };
  });
}

function isBuiltInBook(id: string): boolean {
  return BUILT_IN_RECIPE_BOOKS.some((book) => book.id === id);
}

function isBuiltInChapter(id: string): boolean {
  return BUILT_IN_RECIPE_BOOK_CHAPTERS.some((chapter) => chapter.id === id);
}

/** Names that differ only in blanks and letter case are taken for the same. */
export function isSameRecipeBookName(a: string, b: string): boolean {
  return toNameKey(a) === toNameKey(b);
}

/** The same for names that are taken for the same. */
export function toNameKey(name: string): string {
  return collapseSpaces(name).toLowerCase();
}

function nameOf(record: { readonly name: string } | undefined): string {
  return collapseSpaces(record?.name ?? "");
}
