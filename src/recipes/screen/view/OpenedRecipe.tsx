import { useMemo } from "react";
import { markExcludedItems } from "../../../pantry/excludedItems";
import { getPlanningManagedShoppingMessage } from "../../../plans/managedShopping";
import { isCooked } from "../../../plans/recipeOccasions";
import { deleteRecipe, findDeletionObstacle } from "../deleteRecipe";
import { getRecipeListNeighbours } from "../recipeList";
import type { RecipesWork } from "../useRecipesWork";
import { UniversalRecipeView } from "./UniversalRecipeView";

/** The open recipe. From it one goes on to its neighbours: in its plan, if it was opened there, or else in the list. */
export function OpenedRecipe({ work }: { work: RecipesWork }) {
  const { screen, opened, list, planner, say } = work;
  const { recipe, item } = opened;
  const { recipes, cookSessions, onCookRecipe, onAddMissingToShopping } = screen;
  const { plan } = planner;

  const { previousId, nextId } = getRecipeListNeighbours(list.listed, recipe?.id);
  const walked = item && plan?.items.filter(({ recipeId }) => recipes.some(({ id }) => id === recipeId));
  const openAt = walked?.findIndex(({ id }) => id === item?.id) ?? -1;
  const previous = walked ? walked[openAt - 1] : undefined;
  const next = walked ? walked[openAt + 1] : undefined;

  const session = cookSessions.find(({ recipeId, planning }) => recipeId === recipe?.id && !planning);
  const chosenServings = session?.sessionServings ?? screen.sessionServings;
  const sessionServings = plan?.items.find(({ id }) => id === item?.id)?.servings ?? chosenServings;
  const planning = item && plan ? { occasionId: plan.id, occasionItemId: item.id } : undefined;

  const { stockedIngredients, excludedIngredientIds } = screen;
  const { openExclusions: onOpen } = work;
  const occasion = item && plan;
  const exclusions = useMemo(
    () => ({ stockedIngredients, excludedIngredientIds, occasion, onOpen }),
    [stockedIngredients, excludedIngredientIds, occasion, onOpen],
  );

  const cook = () => {
    if (!recipe) return;
    if (!item || !plan) return onCookRecipe?.(recipe.id, { sessionServings });
    if (isCooked(plan, item.id)) return say("This planned recipe has already been cooked.", "danger");
    // Cook leads back to the plan.
    opened.close();
    work.cookPlanned?.({ ...item, servings: sessionServings });
  };

  /** Back to the list. A search that only found a recipe that is renamed or gone by now is over. */
  const close = (goneId?: string) => {
    opened.close();
    if (list.listed.every(({ id }) => id === goneId)) list.setSearchText("");
  };

  return (
    <UniversalRecipeView
      open={recipe !== undefined}
      recipe={recipe ?? null}
      pantryItems={markExcludedItems(screen.pantryItems, occasion?.excludedIngredientIds)}
      exclusions={exclusions}
      isStockUnknown={screen.pantryUnreadable}
      pantryProfiles={screen.pantryProfiles}
      activeServings={sessionServings}
      unitSystem={screen.unitSystem}
      canGoPrevious={(walked ? previous : previousId) !== undefined}
      canGoNext={(walked ? next : nextId) !== undefined}
      onBack={() => close()}
      onPrevious={() => (previous ? opened.openPlanned(previous) : previousId && opened.open(previousId))}
      onNext={() => (next ? opened.openPlanned(next) : nextId && opened.open(nextId))}
      planning={{
        plans: planner.plans,
        exclusions,
        place: item && plan ? { occasionId: plan.id, mealId: item.mealId } : work.planPlace.place,
        onAdd: async (...placement) => {
          const message = await planner.addRecipe(...placement);
          opened.close();
          say(message);
          return message;
        },
      }}
      onCook={onCookRecipe && cook}
      onSaveRecipe={work.saveRecipe}
      isDeleted={work.isDeleted}
      undeletableReason={recipe && findDeletionObstacle(recipe.id, planner.plans)}
      onDelete={async (deleted) => {
        const { isGone, message } = await deleteRecipe(deleted, screen.onDeleteRecipe);
        if (!isGone) return message;
        close(deleted.id);
        say(message);
      }}
      onAddMissingToShopping={
        onAddMissingToShopping && ((missing, servings) => onAddMissingToShopping(missing, servings, planning))
      }
      shoppingDisabledReason={item && getPlanningManagedShoppingMessage(plan, item.recipeId, item.id)}
      onAddMissingToPantry={screen.onAddMissingToPantry}
      onDeleteMissingIngredient={screen.onDeleteMissingIngredient}
      costing={screen.costing}
      onOpenKitchenManager={screen.onOpenKitchenManager}
    />
  );
}
