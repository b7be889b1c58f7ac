/*
 * Draws the recipe book library: the searchable list of books, or a card to create, view or edit
 * one book, with a dialog on top when a book is to be deleted. Which of these shows is decided by
 * the shown prop, and moving between them goes back through work.openPanel. The component itself
 * keeps the search text and the book that is up for deletion. Loading and unloading go to the list
 * view, deleting goes to discardRecipeBook, and listEntries turns books and recipes into the rows
 * of the list.
 */
import { useRef, useState } from "react";
import { countOf } from "../../../base/text";
import { useClosingOutside, WorkspaceLibraryList } from "../../../shell/ui";
import { discardRecipeBook } from "../../discardBook";
import { getRecipeBookPlacements, isEditableRecipeBook, isOpenRecipeBook } from "../../recipeBooks";
import type { RecipeBook, SavedRecipe } from "../../recipeRecords";
import type { LibraryView } from "../recipesView";
import type { RecipeListView } from "../useRecipeList";
import type { RecipesWork } from "../useRecipesWork";
import { BookCard } from "./BookCard";
import { DeleteDialog } from "./DeleteDialog";
import { EditBookCard } from "./EditBookCard";
import { NewBookCard } from "./NewBookCard";

type RecipeBookLibraryProps = { work: RecipesWork; shown: LibraryView };

/** The household's recipe books: what is loaded here, and all that can be done with a book. */
export function RecipeBookLibrary({ work, shown }: RecipeBookLibraryProps) {
  const { list, organizer, say, closePanel } = work;
  const { recipes } = work.screen;
  const onShow = (next: LibraryView) => work.openPanel({ kind: "library", shown: next });
  const panel = useRef<HTMLDivElement>(null);
  const [query, setQuery] = useState("");
  // Holds the book itself and not its id, so the dialog can still name it once it has gone from
  // the structure.
  const [deleted, setDeleted] = useState<RecipeBook>();
  // A handler is passed only while the plain list shows and no book is up for deletion. Otherwise
  // a click outside the panel could close it in the middle of a card or of the delete question.
  useClosingOutside(panel, shown.view === "list" && !deleted ? closePanel : undefined, ".pv-library-button");

  const { books } = list.structure;
  // Looks in the current structure at each render, so an id whose book is gone gives undefined.
  const find = (id: string) => books.find((book) => book.id === id);
  // Another window may have deleted it.
  const book = "bookId" in shown ? find(shown.bookId) : undefined;
  const showList = () => onShow({ view: "list" });
  const openBook = (bookId: string) => onShow({ view: "book", bookId });

  // Gives null for the list view and for a book that is not found, and the list is then drawn in
  // its place. The create view is tested first because it has no book and would otherwise end in
  // that null.
  const drawCard = () => {
    if (shown.view === "create-book")
      return <NewBookCard list={list} onCreated={openBook} onClose={showList} say={say} />;
    if (!book) return null;
    if (shown.view === "edit-book") {
      // The key mounts a fresh card for another book, so nothing typed for one book carries over
      // to the next.
      return <EditBookCard key={book.id} book={book} list={list} onClose={() => openBook(book.id)} say={say} />;
    }
    return (
      <BookCard
        key={book.id}
        book={book}
        list={list}
        recipes={recipes}
        onView={(chapterId) => {
          list.viewBook(book.id, { chapterId });
          closePanel();
        }}
        onEdit={() => onShow({ view: "edit-book", bookId: book.id })}
        onDelete={() => setDeleted(book)}
        onClose={showList}
        onAddRecipe={work.importRecipe}
        onFillBook={() => {
          work.leavePlans();
          closePanel();
          // The list has to show something other than this book, because RecipeDestination takes
          // no drops while its destination is the one being viewed.
          list.viewOtherThan(book.id);
          organizer.aim(book.id);
        }}
        say={say}
      />
    );
  };

  return (
    <div ref={panel}>
      {drawCard() ?? (
        <WorkspaceLibraryList
          title="Recipe Book Library"
          searchPlaceholder="Search recipe books"
          query={query}
          onQueryChange={setQuery}
          createLabel="Create new Recipe Book"
          onCreate={() => onShow({ view: "create-book" })}
          entries={listEntries(list, recipes)}
          onOpen={openBook}
          onEdit={(bookId) => onShow({ view: "edit-book", bookId })}
          onDelete={(id) => setDeleted(find(id))}
          onLoadedChange={(id, loaded) => (loaded ? list.loadBook(id) : list.unloadBook(id))}
        />
      )}
      {deleted && (
        <DeleteDialog
          title="Delete Recipe Book"
          message={`Are you sure you want to delete ${deleted.name}? Recipes will stay in the app, but this book and its chapters will be removed.`}
          failure="Recipe book could not be deleted."
          remove={() => discardRecipeBook(deleted.id)}
          onDeleted={showList}
          onClose={() => setDeleted(undefined)}
          say={say}
        />
      )}
    </div>
  );
}

/**
 * Counts placements in one pass over the recipes, then makes a row for each book. A recipe that
 * stands in two books adds one to each of them, and a book without recipes gets 0.
 */
function listEntries({ structure, books: loaded }: RecipeListView, recipes: readonly SavedRecipe[]) {
  const counts = new Map<string, number>();
  for (const recipe of recipes) {
    for (const { bookId } of getRecipeBookPlacements(recipe)) counts.set(bookId, (counts.get(bookId) ?? 0) + 1);
  }
  return structure.books.map((book) => {
    // Compares by identity, so the loaded books must be the same objects as those in the
    // structure.
    const isLoaded = loaded.includes(book);
    // With two books loaded either can be unloaded. Once one is left, its switch is disabled and
    // shows the reason.
    const isOnlyOne = isLoaded && loaded.length === 1;
    return {
      id: book.id,
      name: book.name,
      detail: `${isOpenRecipeBook(book) ? "" : "Read only · "}${countOf(counts.get(book.id) ?? 0, "recipe")}`,
      loaded: isLoaded,
      canEdit: isOpenRecipeBook(book),
      canDelete: isEditableRecipeBook(book),
      loadDisabled: isOnlyOne,
      loadDisabledReason: isOnlyOne ? KEEP_ONE_BOOK : undefined,
    };
  });
}

export const KEEP_ONE_BOOK = "Keep at least one recipe book loaded.";
