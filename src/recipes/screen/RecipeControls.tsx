/*
 * Draws the toolbar over the recipes: search, the buttons for adding, excluding and reviewing, the
 * availability chips and the way into the organizer. What appears depends on the screen's show
 * flags and on a few conditions worked out from the view and the list's readiness filter.
 * Reviewing and organizing rule each other out, and both count only while the list itself is on
 * view. Search and review change the list and then close the panel, so that their result can be
 * seen.
 */
import { countOf } from "../../base/text";
import { ActionButtonPrimary, ActionButtonSecondary, FilterChipRow, SearchField } from "../../shell/ui";
import { ORGANIZER_TITLE, RecipeDestination } from "./organizer/RecipeDestination";
import { RECIPE_READINESS_CHIPS, type RecipeReadinessFilter } from "./recipeList";
import type { RecipesWork } from "./useRecipesWork";

/** Search, actions and filters over the recipes of a book, and over what is opened in their place. */
export function RecipeControls({ work }: { work: RecipesWork }) {
  const { screen, view, list, organizer, openPanel, closePanel } = work;
  const { showSearch, showAddRecipe, showExclude, showNeedsReview } = screen;
  const exclusionCount = screen.excludedIngredientIds.length;
  // False whenever a panel such as add or exclusions stands in the list's place. The conditions
  // below build on it, so the chips and the organizer vanish along with the list.
  const isListShown = view.kind === "list";
  const isReviewing = isListShown && list.readiness === "needs-review";
  // Review takes precedence: an organizer left open is hidden during it, and shows again
  // afterwards since isOpen isn't changed.
  const isOrganizing = isListShown && !isReviewing && organizer.isOpen;
  // While the list is loading its counts aren't final, so dots stand in for the numbers.
  const countIn = (filter: RecipeReadinessFilter) => (list.isLoading ? "..." : list.counts[filter]);
  // Needs Review has its own button in the toolbar, so the chips give way while it is active, and
  // also while the organizer is open.
  const hasFilters = screen.showReadinessStatus && isListShown && !isReviewing && !isOrganizing;
  // The title that opens the organizer. It is drawn in one of two places, after the chips where
  // there are any and otherwise alone, and not at all where the list's total is 0.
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
                  // The text is set first and the panel closed after it, so typing over an open
                  // panel leads back to the list with its matches.
                  list.setSearchText(text);
                  closePanel();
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
                  // Opens the picked suggestion by its id; the list behind it is no longer
                  // narrowed by the text.
                  work.opened.open(id);
                }}
              />
            )}
            <fieldset className="pv-cluster" aria-label="Recipe actions">
              {showAddRecipe && (
                <ActionButtonPrimary
                  ref={work.addButton}
                  className="pv-compact"
                  aria-pressed={view.kind === "add"}
                  aria-expanded={view.kind === "add"}
                  onClick={() => openPanel({ kind: "add", isAsked: false })}
                >
                  Add Recipe
                </ActionButtonPrimary>
              )}
              {showExclude && (
                <ActionButtonSecondary
                  className="pv-compact"
                  aria-pressed={view.kind === "exclusions"}
                  aria-expanded={view.kind === "exclusions"}
                  onClick={() => openPanel(view.kind === "exclusions" ? undefined : { kind: "exclusions" })}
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
                    // Setting the filter isn't enough while a panel is open: isReviewing also
                    // needs the list on view, which closing the panel brings about.
                    list.setReadiness("needs-review");
                    closePanel();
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
