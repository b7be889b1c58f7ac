import { messageOf } from "../../base/errors";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { Say } from "../../shell/ui";
import { findPlannedRecipe } from "../itemEditing";
import { describeMeal } from "./planTexts";
import type { Planner } from "./usePlanner";

/** The occasion, or the meal of a meal plan, that recipes are chosen for, and how they get there. */
export function usePlanPlace({ mode, plan, meal, addRecipe }: Planner, say: Say, onAdded: () => void) {
  const isChosen = mode !== "recipes" && plan && (plan.kind !== "meal-plan" || meal);
  const place = isChosen ? { occasionId: plan.id, mealId: meal?.id } : undefined;
  const put = async (recipe: SavedRecipe | undefined) => {
    if (!recipe || !place) return say("Choose an occasion or a dated meal first.", "danger");
    try {
      say(await addRecipe(place, recipe, Math.max(1, recipe.servings || 1)));
      onAdded();
    } catch (error) {
      say(messageOf(error, "The recipe could not be added. Please try again."), "danger");
    }
  };
  return {
    place,
    put,
    /** For the recipes of the list. */
    shortcuts: {
      destination: isChosen ? { label: [plan.name, ...(meal ? [describeMeal(meal)] : [])].join(" · ") } : undefined,
      modeOf({ id }: SavedRecipe) {
        if (!isChosen) return "choose-destination" as const;
        return findPlannedRecipe(plan, id, meal?.id) ? ("already-added" as const) : ("add" as const);
      },
      ask: put,
    },
  };
}
