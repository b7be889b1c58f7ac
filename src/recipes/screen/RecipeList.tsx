import { Pencil } from "lucide-react";
import { type MouseEvent, memo, useRef } from "react";
import { flushSync } from "react-dom";
import type { RecipeCardDisplay } from "../../settings/deviceSettings";
import { IconButton, type ListLayout, MessagePanel, PrimaryButton, SecondaryButton } from "../../shell/ui";
import type { RecipeAvailabilityProgress } from "../availability/availabilityState";
import type { FrameworkRecipe } from "../recipeCards";
import { LoadingRecipes } from "./LoadingRecipes";
import { RecipeListCard } from "./RecipeListCard";
import { RecipeListStatusBox } from "./RecipeListStatusBox";
import { getReadinessLabel, getRecipeTitleWithoutReference } from "./recipeTexts";
import type { RecipeListView } from "./useRecipeList";

type RecipeListProps = {
  list: RecipeListView;
  layout: ListLayout;
  cardDisplay: RecipeCardDisplay;
  hasRecipes: boolean;
  recipesReady: boolean;
  progress: RecipeAvailabilityProgress;
  onOpenRecipe: (id: string) => void;
  onEditRecipe: (id: string, startsAtReview?: boolean) => void;
  onAddRecipe: () => void;
};

/** The recipes that match, in pages, or what to do where there are none. */
export function RecipeList({ list, layout, cardDisplay, onOpenRecipe, onEditRecipe, ...props }: RecipeListProps) {
  const { bookOfSearch } = list;
  const frame = useRef<HTMLDivElement & HTMLUListElement>(null);

  const showMore = ({ detail }: MouseEvent) => {
    const { length } = list.shown;
    flushSync(list.showMore);
    // From the keyboard, reading goes on with the first recipe that is new.
    if (detail === 0) frame.current?.children[length]?.querySelector("button")?.focus();
  };

  return (
    <>
      {list.readiness !== "all" && (list.listed.length > 0 || list.isLoading) && <NarrowedList list={list} />}
      {list.isLoading && <LoadingRecipes recipesReady={props.recipesReady} progress={props.progress} />}
      {list.shown.length > 0 &&
        (layout === "cards" ? (
          <div ref={frame} className="pv-card-grid">
            {list.shown.map((recipe) => (
              <RecipeListCard
                key={recipe.id}
                recipe={recipe}
                onOpenRecipe={onOpenRecipe}
                showAvailabilityLabel={cardDisplay.showAvailability}
                showCookingTime={cardDisplay.showCookingTime}
                showServings={false}
                showFavouriteMarker={cardDisplay.showFavouriteMarker}
              />
            ))}
          </div>
        ) : (
          <ul ref={frame} className="pv-section-card pv-list pv-list-split">
            {list.shown.map((recipe) => (
              <RecipeRow key={recipe.id} recipe={recipe} onOpenRecipe={onOpenRecipe} onEditRecipe={onEditRecipe} />
            ))}
          </ul>
        ))}
      {list.nextCount > 0 && <SecondaryButton onClick={showMore}>Show {list.nextCount} more</SecondaryButton>}
      {list.listed.length === 0 &&
        !list.isLoading &&
        (props.hasRecipes ? (
          <MessagePanel
            title="No recipes match this view"
            message="Try a different search, availability filter, or recipe book."
            action={
              <>
                {bookOfSearch && (
                  <PrimaryButton onClick={() => list.viewBook(bookOfSearch.id, list.search)}>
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
            action={<PrimaryButton onClick={props.onAddRecipe}>Add recipe manually</PrimaryButton>}
          />
        ))}
    </>
  );
}

/** How far the list is narrowed, and the way back. It stands with the list, also while the filters are hidden. */
function NarrowedList({ list: { listed, total, viewedBook, viewBook } }: { list: RecipeListView }) {
  return (
    <div className="pv-toolbar">
      <p>
        {listed.length} of {total} recipes
      </p>
      <button type="button" className="pv-link-button" onClick={() => viewBook(viewedBook?.id ?? "")}>
        Show all recipes
      </button>
    </div>
  );
}

type RecipeRowProps = {
  recipe: FrameworkRecipe;
  onOpenRecipe: (id: string) => void;
  onEditRecipe: (id: string, startsAtReview?: boolean) => void;
};

const RecipeRow = memo(function RecipeRow({ recipe, onOpenRecipe, onEditRecipe }: RecipeRowProps) {
  const title = getRecipeTitleWithoutReference(recipe);
  return (
    <li className="pv-row">
      <button type="button" className="pv-row-text" onClick={() => onOpenRecipe(recipe.id)}>
        <strong>{title}</strong>
        <small>{getReadinessLabel(recipe)}</small>
      </button>
      <RecipeListStatusBox recipe={recipe} onReview={() => onEditRecipe(recipe.id, true)} />
      <IconButton aria-label={`Edit ${title}`} title={`Edit ${title}`} onClick={() => onEditRecipe(recipe.id)}>
        <Pencil />
      </IconButton>
    </li>
  );
});
