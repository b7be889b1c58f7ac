import { useCallback, useEffectEvent, useLayoutEffect, useMemo, useState } from "react";
import { countAvailabilityFilters } from "../availability/availabilityFilters";
import {
  findRecipeBook,
  getRecipeBookChapters,
  getRecipeBookPlacements,
  recipeHasBookPlacement,
  recipeIsInRecipeBooks,
} from "../recipeBooks";
import { isRecipeLibraryLoading } from "../recipeCards";
import type { RecipeBook, SavedRecipe } from "../recipeRecords";
import {
  countByBook,
  filterByReadiness,
  findFullestBook,
  needsReview,
  RECIPE_LIST_PAGE_SIZE,
  type RecipeReadinessFilter,
  searchRecipes,
} from "./recipeList";
import { sortFrameworkRecipes } from "./recipeSorting";
import type { RecipesScreenProps } from "./recipesScreenProps";
import { useRecipeBookStructure } from "./useRecipeBookStructure";

interface BookView {
  readonly chapterId?: string | undefined;
  readonly text?: string;
  readonly filter?: RecipeReadinessFilter;
}

/** The loaded books, and the recipes of the viewed one as search, readiness and order leave them. */
export function useRecipeList(
  props: RecipesScreenProps,
  changeLoadedBooks: (change: (ids: readonly string[]) => readonly string[]) => void,
) {
  const { recipes, frameworkRecipes, loadedRecipeBookIds, sortMode } = props;
  const structure = useRecipeBookStructure();
  const [chosenBookId, chooseBook] = props.viewSelection.book;
  const [chosenChapterId, chooseChapter] = props.viewSelection.chapter;
  const [searchText, setSearchText] = useState("");
  const [chosenReadiness, setReadiness] = useState<RecipeReadinessFilter>(props.initialAvailabilityFilter);

  const books = useMemo(
    () => loadedRecipeBookIds.map((id) => findRecipeBook(id, structure)).filter((book) => book !== null),
    [loadedRecipeBookIds, structure],
  );
  const viewedBook = useMemo(
    () => books.find(({ id }) => id === chosenBookId) ?? findFilledBook(books, recipes),
    [books, chosenBookId, recipes],
  );

  const chapter = useMemo(
    () => getRecipeBookChapters(viewedBook?.id ?? "", structure).find(({ id }) => id === chosenChapterId),
    [viewedBook, structure, chosenChapterId],
  );

  // Only what the user can see and change counts.
  const search = props.showSearch ? searchText : "";
  const readiness = chosenReadiness === "needs-review" && !props.showNeedsReview ? "all" : chosenReadiness;

  const isInView = useCallback(
    (recipe: SavedRecipe) =>
      viewedBook !== undefined &&
      recipeIsInRecipeBooks(recipe, [viewedBook.id]) &&
      recipeHasBookPlacement(recipe, { bookId: viewedBook.id, ...(chapter && { chapterId: chapter.id }) }),
    [viewedBook, chapter],
  );
  const inBook = useMemo(() => frameworkRecipes.filter(({ source }) => isInView(source)), [frameworkRecipes, isInView]);
  const sorted = useMemo(() => sortFrameworkRecipes(inBook, sortMode), [inBook, sortMode]);
  const listed = useMemo(
    () => filterByReadiness(searchRecipes(sorted, search), readiness),
    [sorted, search, readiness],
  );
  const suggestions = useMemo(() => (search.trim() ? searchRecipes(inBook, search).slice(0, 8) : []), [inBook, search]);
  const counts = useMemo(
    () => ({ ...countAvailabilityFilters(inBook), "needs-review": inBook.filter(needsReview).length }),
    [inBook],
  );

  // The cards follow the recipes by a moment. Until then the list isn't empty.
  const awaitsCards = useMemo(() => inBook.length === 0 && recipes.some(isInView), [inBook, isInView, recipes]);

  const isBookEmpty = useMemo(
    () => viewedBook !== undefined && !holdsRecipe(viewedBook, recipes),
    [viewedBook, recipes],
  );

  /** What the other loaded books have beside it, where the book is empty or the list narrowed by readiness. */
  const elsewhere = useMemo(() => {
    if (readiness === "needs-review" || (readiness === "all" && !isBookEmpty)) return [];
    const here = new Set(listed);
    const others = filterByReadiness(searchRecipes(frameworkRecipes, search), readiness).filter(
      (recipe) => !here.has(recipe),
    );
    return countByBook(books, others).filter(({ book, count }) => count > 0 && book.id !== viewedBook?.id);
  }, [listed, readiness, isBookEmpty, frameworkRecipes, search, books, viewedBook]);

  /** Another loaded book that holds what is searched for here in vain. */
  const bookOfSearch = useMemo(() => {
    const found = listed.length === 0 && search.trim() !== "" ? searchRecipes(frameworkRecipes, search) : [];
    return books.find(
      ({ id }) => id !== viewedBook?.id && found.some(({ source }) => recipeIsInRecipeBooks(source, [id])),
    );
  }, [listed, search, frameworkRecipes, books, viewedBook]);

  const isLoading = awaitsCards || isRecipeLibraryLoading(props.recipesReady, props.recipeAvailabilityLoading);
  // Home counts the recipes of all loaded books. Whoever comes from there sees the book that has most of them.
  const [isArriving, setArriving] = useState(props.initialAvailabilityFilter !== "all");
  const arrive = useEffectEvent(() => {
    setArriving(false);
    const inView = viewedBook ? [viewedBook, ...books] : books;
    const fullest = findFullestBook(inView, filterByReadiness(frameworkRecipes, readiness));
    if (!fullest || fullest.id === viewedBook?.id) return;
    chooseBook(fullest.id);
    chooseChapter(null);
  });
  useLayoutEffect(() => {
    if (isArriving && !isLoading) arrive();
  }, [isArriving, isLoading]);

  const viewKey = JSON.stringify([viewedBook?.id, chapter?.id, search, readiness]);
  const listKey = JSON.stringify([viewKey, loadedRecipeBookIds, sortMode]);
  const [shown, setShown] = useState({ listKey, count: RECIPE_LIST_PAGE_SIZE });
  const shownCount = shown.listKey === listKey ? shown.count : RECIPE_LIST_PAGE_SIZE;

  const loadBooks = (ids: readonly string[]) => {
    if (!ids.every((id) => loadedRecipeBookIds.includes(id))) changeLoadedBooks((loaded) => [...loaded, ...ids]);
  };

  /** Shows all recipes of a book or chapter, or those that a search or a filter leaves. */
  const viewBook = (id: string, { chapterId, text = "", filter = "all" }: BookView = {}) => {
    loadBooks([id]);
    chooseBook(id);
    chooseChapter(chapterId ?? null);
    setSearchText(text);
    setReadiness(filter);
    setArriving(false);
  };

  return {
    structure,
    /** The loaded books. */
    books,
    viewedBook,
    /** The chapter to which the list is narrowed. */
    chapter,
    viewBook,
    /** Keeps the book in view where it was only the first one that holds recipes. */
    stay: () => viewedBook && chooseBook(viewedBook.id),
    loadBook: (id: string) => loadBooks([id]),
    /** Its recipes stay saved. The last loaded book stays too. */
    unloadBook: (id: string) =>
      changeLoadedBooks((loaded) => (loaded.length > 1 ? loaded.filter((other) => other !== id) : loaded)),
    /** Another one for every other view of the list. */
    viewKey,
    /** Shows a book in which the recipe stands, whether it was loaded or not. */
    viewBookOf(recipe: SavedRecipe) {
      const bookIds = getRecipeBookPlacements(recipe).map(({ bookId }) => bookId);
      loadBooks(bookIds);
      viewBook(viewedBook && bookIds.includes(viewedBook.id) ? viewedBook.id : bookIds[0]!);
    },
    /** Shows a book from which recipes can be put into this one. */
    viewOtherThan(id: string) {
      const others = [...(viewedBook ? [viewedBook] : []), ...structure.books].filter((book) => book.id !== id);
      const other = findFilledBook(others, recipes);
      if (other) viewBook(other.id);
    },
    /** Loads every book that holds a recipe, and shows the first of them. */
    viewAll() {
      const filled = structure.books.filter((book) => holdsRecipe(book, recipes)).map(({ id }) => id);
      loadBooks(filled);
      viewBook(filled[0] ?? "");
    },
    search,
    setSearchText,
    suggestions,
    bookOfSearch,
    elsewhere,
    readiness,
    setReadiness,
    counts,
    isLoading,
    /** Every recipe that matches, whether it is drawn yet or not. */
    listed,
    /** The viewed book holds no recipe, in none of its chapters. */
    isBookEmpty,
    /** How many recipes the viewed book or chapter holds. */
    total: inBook.length,
    shown: useMemo(() => listed.slice(0, shownCount), [listed, shownCount]),
    nextCount: Math.min(RECIPE_LIST_PAGE_SIZE, Math.max(0, listed.length - shownCount)),
    showMore: () => setShown({ listKey, count: shownCount + RECIPE_LIST_PAGE_SIZE }),
  };
}

export type RecipeListView = ReturnType<typeof useRecipeList>;

/** The first of the books that holds a recipe, else the first one. */
function findFilledBook(books: readonly RecipeBook[], recipes: readonly SavedRecipe[]): RecipeBook | undefined {
  return books.find((book) => holdsRecipe(book, recipes)) ?? books[0];
}

function holdsRecipe({ id }: RecipeBook, recipes: readonly SavedRecipe[]): boolean {
  return recipes.some((recipe) => recipeIsInRecipeBooks(recipe, [id]));
}
