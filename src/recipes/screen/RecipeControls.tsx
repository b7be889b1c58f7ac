import { ActionButtonPrimary, ActionButtonSecondary, FilterChipRow, SearchField } from "../../shell/ui";
import { RECIPE_READINESS_CHIPS, type RecipeReadinessFilter } from "./recipeList";
import type { RecipeListView } from "./useRecipeList";

type RecipeControlsProps = {
  list: RecipeListView;
  menuOpen: boolean;
  showSearch: boolean;
  showAddRecipe: boolean;
  showNeedsReview: boolean;
  showReadinessStatus: boolean;
  onOpenMenu: () => void;
  onCloseMenu: () => void;
  onOpenRecipe: (id: string) => void;
};

/** Search, actions and filters over the list of recipes. */
export function RecipeControls({
  list,
  menuOpen,
  showSearch,
  showAddRecipe,
  showNeedsReview,
  showReadinessStatus,
  onOpenMenu,
  onCloseMenu,
  onOpenRecipe,
}: RecipeControlsProps) {
  const isReviewing = !menuOpen && list.readiness === "needs-review";
  const countOf = (filter: RecipeReadinessFilter) => (list.isLoading ? "..." : list.counts[filter]);
  return (
    <div className="pv-controls">
      {(showSearch || showAddRecipe || showNeedsReview) && (
        <div className="pv-toolbar">
          {showSearch && (
            <SearchField
              placeholder="Search recipes"
              value={list.search}
              onChange={(text) => {
                list.setSearchText(text);
                onCloseMenu();
              }}
              countLabel={list.listed.length}
              suggestions={list.suggestions.map(({ id, title, category, cookingTimeLabel, servingsLabel }) => ({
                id,
                label: title,
                detail: [category, cookingTimeLabel, servingsLabel].filter(Boolean).join(" / "),
              }))}
              onSuggestionSelect={({ id, label }) => {
                list.setSearchText(label);
                onOpenRecipe(id);
              }}
            />
          )}
          <fieldset className="pv-cluster" aria-label="Recipe actions">
            {showAddRecipe && (
              <ActionButtonPrimary className="pv-compact" aria-pressed={menuOpen} onClick={onOpenMenu}>
                Add Recipe
              </ActionButtonPrimary>
            )}
            {showNeedsReview && (
              <ActionButtonSecondary
                className="pv-compact"
                aria-pressed={isReviewing}
                onClick={() => {
                  list.setReadiness("needs-review");
                  onCloseMenu();
                }}
              >
                Needs Review ({countOf("needs-review")})
              </ActionButtonSecondary>
            )}
          </fieldset>
        </div>
      )}
      {showReadinessStatus && !menuOpen && !isReviewing && (
        <FilterChipRow
          label="Recipe availability"
          filters={RECIPE_READINESS_CHIPS}
          activeId={list.readiness}
          countOf={countOf}
          onChoose={list.setReadiness}
        />
      )}
    </div>
  );
}
