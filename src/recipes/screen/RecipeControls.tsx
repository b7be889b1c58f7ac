import type { Ref } from "react";
import { countOf } from "../../base/text";
import { ActionButtonPrimary, ActionButtonSecondary, FilterChipRow, SearchField } from "../../shell/ui";
import { ORGANIZER_TITLE, RecipeDestination } from "./organizer/RecipeDestination";
import type { RecipeOrganizer } from "./organizer/useRecipeOrganizer";
import { RECIPE_READINESS_CHIPS, type RecipeReadinessFilter } from "./recipeList";
import type { RecipeListView } from "./useRecipeList";

type RecipeControlsProps = {
  list: RecipeListView;
  organizer: RecipeOrganizer;
  /** The list itself, and not what stands in its place. */
  isListShown: boolean;
  menuOpen: boolean;
  addButton: Ref<HTMLButtonElement>;
  exclusionsOpen: boolean;
  exclusionCount: number;
  showSearch: boolean;
  showAddRecipe: boolean;
  showExclude: boolean;
  showNeedsReview: boolean;
  showReadinessStatus: boolean;
  onOpenMenu: () => void;
  onShowList: () => void;
  onToggleExclusions: () => void;
  onOpenRecipe: (id: string) => void;
};

/** Search, actions and filters over the list of recipes. */
export function RecipeControls({ list, organizer, isListShown, menuOpen, onShowList, ...props }: RecipeControlsProps) {
  const { showSearch, showAddRecipe, showExclude, showNeedsReview, exclusionCount } = props;
  const isReviewing = isListShown && list.readiness === "needs-review";
  const isOrganizing = isListShown && !isReviewing && organizer.isOpen;
  const countIn = (filter: RecipeReadinessFilter) => (list.isLoading ? "..." : list.counts[filter]);
  const hasFilters = props.showReadinessStatus && isListShown && !isReviewing && !isOrganizing;
  const organizerButton = isListShown && !isReviewing && !isOrganizing && list.total > 0 && (
    <button type="button" className="pv-title-return" aria-expanded="false" onClick={() => organizer.setOpen(true)}>
      <h2 className="pv-group-title">{ORGANIZER_TITLE}</h2>
    </button>
  );
  return (
    <>
      <div className="pv-controls">
        {(showSearch || showAddRecipe || showExclude || showNeedsReview) && (
          <div className="pv-toolbar">
            {showSearch && (
              <SearchField
                placeholder="Search recipes"
                value={list.search}
                onChange={(text) => {
                  list.setSearchText(text);
                  onShowList();
                }}
                countLabel={list.listed.length}
                found={countOf(list.listed.length, "recipe")}
                suggestions={list.suggestions.map(({ id, title, category, cookingTimeLabel, servingsLabel }) => ({
                  id,
                  label: title,
                  detail: [category, cookingTimeLabel, servingsLabel].filter(Boolean).join(" / "),
                }))}
                onSuggestionSelect={({ id }) => {
                  // Whichever way leads on from the recipe, the search that led to it is over.
                  list.setSearchText("");
                  props.onOpenRecipe(id);
                }}
              />
            )}
            <fieldset className="pv-cluster" aria-label="Recipe actions">
              {showAddRecipe && (
                <ActionButtonPrimary
                  ref={props.addButton}
                  className="pv-compact"
                  aria-pressed={menuOpen}
                  aria-expanded={menuOpen}
                  onClick={props.onOpenMenu}
                >
                  Add Recipe
                </ActionButtonPrimary>
              )}
              {showExclude && (
                <ActionButtonSecondary
                  className="pv-compact"
                  aria-pressed={props.exclusionsOpen}
                  aria-expanded={props.exclusionsOpen}
                  onClick={props.onToggleExclusions}
                >
                  <span>
                    Exclude
                    {exclusionCount > 0 && (
                      <span role="img" aria-label={countOf(exclusionCount, "excluded ingredient")}>
                        {" "}
                        ({exclusionCount})
                      </span>
                    )}
                  </span>
                </ActionButtonSecondary>
              )}
              {showNeedsReview && (
                <ActionButtonSecondary
                  className="pv-compact"
                  aria-pressed={isReviewing}
                  onClick={() => {
                    list.setReadiness("needs-review");
                    onShowList();
                  }}
                >
                  Needs Review ({countIn("needs-review")})
                </ActionButtonSecondary>
              )}
            </fieldset>
          </div>
        )}
        {hasFilters && (
          <FilterChipRow
            after={organizerButton}
            label="Recipe availability"
            filters={RECIPE_READINESS_CHIPS}
            activeId={list.readiness}
            countOf={countIn}
            onChoose={list.setReadiness}
          />
        )}
        {!hasFilters && organizerButton}
      </div>
      {isOrganizing && <RecipeDestination organizer={organizer} list={list} />}
    </>
  );
}
