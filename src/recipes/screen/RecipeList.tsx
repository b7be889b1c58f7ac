/*
 * Draws the recipes of the current view as cards or rows, with the bars that tell how the list is
 * narrowed, the loading state, the messages for an empty list and the tools for ticked recipes.
 * Filtering and paging are done in list: listed holds all that match, shown the part drawn so far.
 * Exclusions and costs are worked out here for the shown recipes alone. Shortcuts on a recipe lead
 * to the plan while recipes are being chosen for one, and to the organizer otherwise.
 */
import { Pencil } from "lucide-react";
import { type MouseEvent, useCallback, useMemo, useRef } from "react";
import { flushSync } from "react-dom";
import { NO_COSTING } from "../../prices/costing";
import { useRecipeCostLabels } from "../../prices/screen/useRecipeCostLabels";
import {
  IconButton,
  joinClasses,
  type ListLayout,
  MessagePanel,
  PrimaryButton,
  SecondaryButton,
  useTicks,
} from "../../shell/ui";
import { findExcludedIngredientsInRecipe } from "../cookingExclusions";
import { EXCLUDED_INGREDIENTS_MESSAGE } from "../exclusions";
import type { FrameworkRecipe } from "../recipeCards";
import { LoadingRecipes } from "./LoadingRecipes";
import { OrganizedRecipe, type RecipeShortcuts } from "./organizer/OrganizedRecipe";
import { SelectedRecipes } from "./organizer/SelectedRecipes";
import { RecipeListCard } from "./RecipeListCard";
import { RecipeListStatusBox } from "./RecipeListStatusBox";
import { getReadinessLabel, getRecipeTitleWithoutReference } from "./recipeTexts";
import type { RecipeListView } from "./useRecipeList";
import type { RecipesWork } from "./useRecipesWork";

type RecipeListProps = { work: RecipesWork; layout: ListLayout };

/** The recipes that match, in pages, or what to do where there are none. */
export function RecipeList({ work, layout }: RecipeListProps) {
  const { screen, view, list, organizer, excludedNames, openPanel, say } = work;
  const { cardDisplay, recipesReady } = screen;
  // Counts all recipes and not just those that match, which separates an empty library from a view
  // without matches.
  const hasRecipes = screen.recipes.length > 0;
  const onOpenRecipe = work.opened.open;
  /** Where the shortcuts of the recipes lead. */
  const shortcuts: RecipeShortcuts = view.kind === "choice" ? work.planPlace.shortcuts : organizer;
  const { bookOfSearch } = list;
  // Built from listed and not from shown, so a recipe that matches but waits on a later page still
  // counts as listed.
  const listedIds = useMemo(() => new Set(list.listed.map(({ id }) => id)), [list.listed]);
  const isListed = useCallback((id: string) => listedIds.has(id), [listedIds]);
  // The key joins layout and view, so that a switch of either gives the ticks another key.
  // isListed tells the hook which ids still match.
  const ticks = useTicks(`${layout} ${list.viewKey}`, isListed);
  const tick = (id: string, isTicked: boolean) => {
    say("");
    ticks.tick(id, isTicked);
  };
  // Every shown recipe gets an entry, with or without hits. The rows are drawn from the same
  // list.shown and rely on that when they read the length without a check.
  const excludedIn = useMemo(
    () => new Map(list.shown.map(({ id, source }) => [id, findExcludedIngredientsInRecipe(source, excludedNames)])),
    [list.shown, excludedNames],
  );
  // A hook has to run at every render, so hidden costs are expressed by passing NO_COSTING and not
  // by skipping the call. The same value serves where the screen has no costing.
  const costLabels = useRecipeCostLabels(
    list.shown,
    (cardDisplay.showEstimatedCost && screen.costing) || NO_COSTING,
    screen.sessionServings,
  );
  // Serves the card grid and the row list alike, of which one at most is mounted; the combined
  // type lets the same ref fit both elements.
  const frame = useRef<HTMLDivElement & HTMLUListElement>(null);

  // A click made by keyboard has a detail of 0, one made by mouse 1 or more. After a mouse click
  // the focus is left alone.
  const showMore = ({ detail }: MouseEvent) => {
    // The number drawn before is also the index of the first new recipe: with 20 on show,
    // children[20] is the 21st. This holds only while the frame has exactly one child element for
    // each recipe, so nothing else may be put in between.
    const { length } = list.shown;
    // The new recipes must be in the document before one of them can take the focus. Without
    // flushSync React could draw them only after this handler, and children[length] would find
    // nothing.
    flushSync(list.showMore);
    // From the keyboard, reading goes on with the first recipe that is new.
    if (detail === 0) frame.current?.children[length]?.querySelector("button")?.focus();
  };

  // The message for an empty list waits until loading is over, and stays away where
  // recipesUnreadable is set and there are no recipes, since nothing saved would be the wrong
  // thing to say then. With recipes at hand, it offers the books that have matches; bookOfSearch
  // is offered only if there are none of those.
  return (
    <>
      {list.chapter && (
        <ChapterBar list={list} onOpenLibrary={() => openPanel({ kind: "library", shown: { view: "list" } })} />
      )}
      {list.readiness !== "all" && (list.listed.length > 0 || list.isLoading) && <NarrowedList list={list} />}
      {list.isLoading && <LoadingRecipes recipesReady={recipesReady} progress={screen.recipeAvailabilityProgress} />}
      {list.shown.length > 0 &&
        (layout === "cards" ? (
          <div ref={frame} className="pv-card-grid">
            {list.shown.map((recipe) => (
              <OrganizedRecipe key={recipe.id} as="div" className="pv-card-frame" recipe={recipe} organizer={shortcuts}>
                <RecipeListCard
                  recipe={recipe}
                  onOpenRecipe={onOpenRecipe}
                  showAvailabilityLabel={cardDisplay.showAvailability}
                  showCookingTime={cardDisplay.showCookingTime}
                  showServings={false}
                  showFavouriteMarker={cardDisplay.showFavouriteMarker}
                  costLabel={costLabels.get(recipe.id)}
                  excludedIngredientNames={excludedIn.get(recipe.id)}
                />
              </OrganizedRecipe>
            ))}
          </div>
        ) : (
          <ul ref={frame} className="pv-section-card pv-list pv-list-split">
            {list.shown.map((recipe) => (
              <RecipeRow
                key={recipe.id}
                recipe={recipe}
                organizer={shortcuts}
                isTicked={ticks.has(recipe.id)}
                isExcluded={excludedIn.get(recipe.id)!.length > 0}
                onOpenRecipe={onOpenRecipe}
                onEditRecipe={work.editor.edit}
                onTick={tick}
              />
            ))}
          </ul>
        ))}
      {list.nextCount > 0 && <SecondaryButton onClick={showMore}>Show {list.nextCount} more</SecondaryButton>}
      {list.listed.length === 0 &&
        !list.isLoading &&
        !(screen.recipesUnreadable && !hasRecipes) &&
        (hasRecipes ? (
          <MessagePanel
            title={list.isBookEmpty ? `${list.viewedBook!.name} is empty` : "No recipes match this view"}
            message={
              list.chapter && list.total === 0
                ? "This chapter is empty for now. Move or copy a cleaned recipe into this chapter when you are ready."
                : list.isBookEmpty
                  ? "Your recipes are in other books."
                  : "Try a different search, availability filter, or recipe book."
            }
            action={
              <>
                {list.elsewhere.map(({ book, count }) => (
                  <PrimaryButton
                    key={book.id}
                    onClick={() => list.viewBook(book.id, { text: list.search, filter: list.readiness })}
                  >
                    {count} in {book.name}
                  </PrimaryButton>
                ))}
                {bookOfSearch && list.elsewhere.length === 0 && (
                  <PrimaryButton onClick={() => list.viewBook(bookOfSearch.id, { text: list.search })}>
                    Search in {bookOfSearch.name}
                  </PrimaryButton>
                )}
                <SecondaryButton onClick={list.viewAll}>Show all saved recipes</SecondaryButton>
              </>
            }
          />
        ) : (
          <MessagePanel
            title="No recipes saved yet"
            message="Type in a recipe your family loves, and Provendi shows whether you can cook it with what you have."
            action={<PrimaryButton onClick={work.editor.add}>Add recipe manually</PrimaryButton>}
          />
        ))}
      <SelectedRecipes
        ticks={ticks}
        destinations={organizer.destinations}
        destinationKey={organizer.destination?.key}
        onWork={list.stay}
        say={say}
      />
    </>
  );
}

/**
 * The bar is drawn only while list.chapter is set, and takes it for granted that a book is on view
 * then.
 */
type ChapterBarProps = { list: RecipeListView; onOpenLibrary: () => void };

/** The chapter to which the list is narrowed, and the way back to the whole book. */
function ChapterBar({ list: { viewedBook, chapter, viewBook }, onOpenLibrary }: ChapterBarProps) {
  // Viewing the book without naming a chapter is what lifts the narrowing. Both buttons use it,
  // and the link goes on to the library.
  const showBook = () => viewBook(viewedBook!.id);
  return (
    <div className="pv-toolbar">
      <button
        type="button"
        className="pv-link-button pv-grow"
        onClick={() => {
          // The chapter is left before the library opens, so the list isn't still narrowed to it
          // when the library is closed.
          showBook();
          onOpenLibrary();
        }}
      >
        {viewedBook?.name} / {chapter?.name}
      </button>
      <SecondaryButton className="pv-compact" onClick={showBook}>
        Clear
      </SecondaryButton>
    </div>
  );
}

/** How far the list is narrowed, and the way back. It stands with the list, also while the filters are hidden. */
function NarrowedList({ list }: { list: RecipeListView }) {
  // With 12 matches among 40 it reads 12 of 40 recipes. Show all names the book and chapter but no
  // text or filter, so the chapter stays. The links to other books pass both on, so that the
  // recipes counted there are the ones that come up.
  const { listed, total, viewedBook, chapter, viewBook, search, readiness } = list;
  return (
    <div className="pv-toolbar">
      <p>
        {listed.length} of {total} recipes
      </p>
      <button
        type="button"
        className="pv-link-button"
        onClick={() => viewBook(viewedBook!.id, { chapterId: chapter?.id })}
      >
        Show all recipes
      </button>
      {list.elsewhere.map(({ book, count }) => (
        <button
          key={book.id}
          type="button"
          className="pv-link-button"
          onClick={() => viewBook(book.id, { text: search, filter: readiness })}
        >
          {count} more in {book.name}
        </button>
      ))}
    </div>
  );
}

/**
 * What one row needs. It keeps no state, so ticks and exclusions are always those of the list
 * above it.
 */
type RecipeRowProps = {
  recipe: FrameworkRecipe;
  organizer: RecipeShortcuts;
  isTicked: boolean;
  /**
   * Greys the row through its class, adds the explaining title and takes the place of the
   * readiness text, even where the recipe could otherwise be cooked.
   */
  isExcluded: boolean;
  onTick: (id: string, isTicked: boolean) => void;
  onOpenRecipe: (id: string) => void;
  /**
   * The status box passes true to start at the review; the pencil leaves it out for plain editing.
   */
  onEditRecipe: (id: string, startsAtReview?: boolean) => void;
};

function RecipeRow({ recipe, organizer, isTicked, isExcluded, onTick, onOpenRecipe, onEditRecipe }: RecipeRowProps) {
  // Also goes into the labels of the tick box and the pencil, which would otherwise read the same
  // in every row.
  const title = getRecipeTitleWithoutReference(recipe);
  return (
    <OrganizedRecipe
      as="li"
      className={joinClasses("pv-row pv-row-tight", isExcluded && "pv-row-excluded")}
      title={isExcluded ? EXCLUDED_INGREDIENTS_MESSAGE : undefined}
      recipe={recipe}
      organizer={organizer}
    >
      <input
        type="checkbox"
        className="pv-check"
        aria-label={`Select ${title}`}
        checked={isTicked}
        onChange={(event) => onTick(recipe.id, event.target.checked)}
      />
      <button type="button" className="pv-row-text" onClick={() => onOpenRecipe(recipe.id)}>
        <strong>{title}</strong>
        <small>{isExcluded ? "Excluded ingredients" : getReadinessLabel(recipe)}</small>
      </button>
      <RecipeListStatusBox recipe={recipe} onReview={() => onEditRecipe(recipe.id, true)} />
      <IconButton aria-label={`Edit ${title}`} title={`Edit ${title}`} onClick={() => onEditRecipe(recipe.id)}>
        <Pencil />
      </IconButton>
    </OrganizedRecipe>
  );
}
