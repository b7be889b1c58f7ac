/*
 * Connects the planning workspace to the state of the recipes screen: records and settings come
 * from screen, actions from the opened recipe, the editor and work. It holds no state itself. Its
 * one piece of logic closes the opened recipe when that recipe leaves the plan.
 */
import { PlanningWorkspace } from "../../plans/screen/PlanningWorkspace";
import { NO_COSTING } from "../../prices/costing";
import type { ListLayout } from "../../shell/ui";
import type { RecipesWork } from "./useRecipesWork";

type PlanViewProps = { work: RecipesWork; layout: ListLayout; controlsShown: boolean };

/** The plan on show, or what leads to one. While recipes are chosen for it, only its controls are left, above them. */
export function PlanView({ work, layout, controlsShown }: PlanViewProps) {
  const { screen, planner, opened, editor, say } = work;
  return (
    <PlanningWorkspace
      planner={planner}
      recipes={screen.recipes}
      recipesReady={screen.recipesReady}
      cards={screen.frameworkRecipes}
      pantryItems={screen.pantryItems}
      exclusions={{ stockedIngredients: screen.stockedIngredients, householdIds: screen.excludedIngredientIds }}
      excludedNames={work.excludedNames}
      excluding={work.planExcluding}
      cardDisplay={screen.cardDisplay}
      layout={layout}
      controlsShown={controlsShown}
      onOpenRecipe={opened.openPlanned}
      onReviewRecipe={(id) => editor.edit(id, true)}
      onRecipeRemoved={({ id, recipeId }) => {
        // An opened plan entry is matched by its own id, and a recipe opened without one by its
        // recipe id. If a recipe is planned twice, as entries 1 and 2, removing 2 leaves the
        // opened entry 1 alone.
        if (opened.item ? opened.item.id === id : opened.recipe?.id === recipeId) opened.close();
      }}
      onOpenPantryIngredient={screen.onOpenPantryIngredient}
      costing={screen.costing ?? NO_COSTING}
      today={screen.householdDay}
      onCookPlanned={work.cookPlanned}
      onShop={screen.onAddOccasionMissingToShopping}
      onSetIngredientUsed={screen.onSetPlanningIngredientUsed}
      say={say}
    />
  );
}
