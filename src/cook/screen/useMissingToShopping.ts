import { useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import type { PlannedRecipeLink } from "../../plans/planRecords";
import type { MainAction } from "../../recipes/screen/view/MissingIngredientsBar";
import type { RecipeReading } from "../../recipes/screen/view/useReading";
import type { PageActions } from "../../shell/pagePart";

/** The way from what is missing to the shopping list. */
export function useMissingToShopping(
  { recipe, scaled, summary }: RecipeReading,
  onAdd: PageActions["addMissingToShopping"] | undefined,
  say: (text: string, tone?: "danger") => void,
  planning?: PlannedRecipeLink,
  /** Why the plan buys for itself. */
  disabledReason?: string,
): MainAction | undefined {
  const [isBusy, setBusy] = useState(false);
  const isRunning = useRef(false);
  if (!onAdd) return undefined;
  const run = async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    say("");
    try {
      say(await onAdd(recipe, scaled.desiredServings, planning));
    } catch (error) {
      say(messageOf(error, "Shopping could not be updated. Try again."), "danger");
    }
    isRunning.current = false;
    setBusy(false);
  };
  return {
    label: "To Shopping List",
    run: () => void run(),
    isBusy,
    disabled: !summary.hasStructuredIngredients || summary.canMakeNow || disabledReason !== undefined,
    disabledReason,
  };
}
