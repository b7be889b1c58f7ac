/*
 * Draws the plan's destination and, where the screen wants it, a search field that works on the
 * shared recipe list.
 */
import { countOf } from "../../base/text";
import { PlanDestination } from "../../plans/screen/PlanDestination";
import { SearchField } from "../../shell/ui";
import type { RecipesWork } from "./useRecipesWork";

/** Where the recipes go that are chosen for a plan, and the search for them. */
export function ChoiceControls({ work }: { work: RecipesWork }) {
  // A dropped id is looked up in screen.recipes, so put receives undefined for an unknown id.
  // Without planPlace.place there is no drop handler.
  const { screen, planner, planPlace, list } = work;
  return (
    <>
      <PlanDestination
        planner={planner}
        onDrop={planPlace.place && ((id) => planPlace.put(screen.recipes.find((recipe) => recipe.id === id)))}
      />
      {screen.showSearch && (
        <SearchField
          placeholder="Search recipes"
          value={list.search}
          onChange={list.setSearchText}
          countLabel={list.listed.length}
          found={countOf(list.listed.length, "recipe")}
        />
      )}
    </>
  );
}
