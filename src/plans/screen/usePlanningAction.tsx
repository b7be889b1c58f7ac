import { useState } from "react";
import { messageOf } from "../../base/errors";
import type { Exclusions } from "../../recipes/exclusions";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { useSaving } from "../../shell/ui";
import type { PlanPlace } from "../placeRecipe";
import type { RecipeOccasion } from "../planRecords";

/** How a recipe on show gets into a plan. */
export interface RecipePlanning {
  readonly plans: readonly RecipeOccasion[];
  /** What the household doesn't eat, beside what each plan excludes. */
  readonly exclusions?: Exclusions | undefined;
  /** The plan and meal from which the recipe was opened. */
  readonly place?: PlanPlace | undefined;
  /** Answers with what to say, and throws why the recipe didn't go there. */
  readonly onAdd: (place: PlanPlace, recipe: SavedRecipe, servings: number) => Promise<string>;
}

type Notify = (notice: { readonly message: string; readonly tone: "success" | "danger" } | undefined) => void;

/** The button that plans a recipe: at once where it was opened from a plan, else after a choice. */
export function usePlanningAction(
  planning: RecipePlanning | undefined,
  recipe: SavedRecipe,
  servings: number,
  notify: Notify,
  onChoose: () => void,
) {
  const [isBusy, save] = useSaving();
  const place = planning?.place;
  const placeKey = JSON.stringify([recipe.id, place?.occasionId, place?.mealId]);
  const [addedTo, setAddedTo] = useState("");
  if (!planning) return undefined;
  const plan = planning.plans.find(({ id }) => id === place?.occasionId);
  const label = plan?.kind === "meal-plan" ? "Add to Meal plan" : "Add to Occasion";

  const add = async (target: PlanPlace) => {
    notify(undefined);
    const message = await planning.onAdd(target, recipe, servings);
    setAddedTo(placeKey);
    notify({ message, tone: "success" });
  };
  return {
    label: plan ? label : "Add to Meal Plan or Occasion",
    shortLabel: label,
    isBusy,
    run: () => {
      if (!place) return onChoose();
      // Each place receives the recipe once.
      if (addedTo === placeKey) return;
      void save(
        () => add(place),
        (error) => notify({ message: messageOf(error, "The recipe could not be saved. Try again."), tone: "danger" }),
      );
    },
  };
}
