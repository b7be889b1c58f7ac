/*
 * Draws one tab for each loaded recipe book, marks the one on view and lets a book be viewed or
 * unloaded. The tab's state text is worked out from the viewed book and the organizer's
 * destination, so it follows both.
 */
import { LoadedTab } from "../../shell/ui";
import { getRecipeQuickViewMode, type RecipeQuickViewMode } from "../books/destinations";
import { KEEP_ONE_BOOK } from "./library/RecipeBookLibrary";
import type { RecipesWork } from "./useRecipesWork";

/**
 * The record type demands a text for every mode, so a new mode won't compile without one.
 */
const STATES: Readonly<Record<RecipeQuickViewMode, string>> = {
  remove: "Viewing and remove mode",
  view: "Viewing",
  add: "Add destination",
  neutral: "Loaded",
};

/** The loaded recipe books beside the screen's title. */
export function RecipeBookTabs({ work }: { work: RecipesWork }) {
  const { view, list, organizer } = work;
  const { books, unloadBook, viewedBook, readiness } = list;
  // No tab is marked as viewed while another panel covers the list or while the list shows recipes
  // that need review.
  const isBookShown = (view.kind === "list" || view.kind === "choice") && readiness !== "needs-review";
  const viewedId = isBookShown ? viewedBook?.id : undefined;
  // The last loaded book can't be unloaded: its button is disabled and the title says why.
  const isOnlyOne = books.length === 1;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways
    <div className="pv-loaded-tab-track" role="group" aria-label="Loaded recipe books">
      {books.map(({ id, name }) => (
        <LoadedTab
          key={id}
          name={name}
          isViewed={id === viewedId}
          hint="Click to view this recipe book."
          state={STATES[getRecipeQuickViewMode(id, viewedId, organizer.destination?.bookId, organizer.isViewed)]}
          onView={() => {
            // Where recipes go to a chapter of this book, that chapter is what one wants to see.
            const { bookId, chapterId } = organizer.destination ?? {};
            // With chapter 2 of book A as destination, tab A opens at chapter 2, while tab B gets
            // undefined and so no chapter.
            list.viewBook(id, { chapterId: bookId === id ? chapterId : undefined });
            work.closePanel();
          }}
          unload={{
            label: `Unload recipe book ${name}`,
            title: isOnlyOne ? KEEP_ONE_BOOK : "Unload only. Recipes stay saved.",
            disabled: isOnlyOne,
            onUnload: () => unloadBook(id),
          }}
        />
      ))}
    </div>
  );
}
