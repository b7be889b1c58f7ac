import { messageOf } from "../../base/errors";
import type { PlannedRecipeLink } from "../../plans/planRecords";
import type { MainAction } from "../../recipes/screen/view/MissingIngredientsBar";
import type { RecipeReading } from "../../recipes/screen/view/useReading";
import type { PageActions } from "../../shell/pagePart";
import { useSaving } from "../../shell/ui";

/** The way from what is missing to the shopping list. */
export function useMissingToShopping(
  { recipe, scaled, summary }: RecipeReading,
  onAdd: PageActions["addMissingToShopping"] | undefined,
  say: (text: string, tone?: "danger") => void,
  planning?: PlannedRecipeLink,
  /** Why the plan buys for itself. */
  disabledReason?: string,
): MainAction | undefined {
  const [isBusy, save] = useSaving();
  if (!onAdd) return undefined;
  const add = async () => {
    say("");
    say(await onAdd(recipe, scaled.desiredServings, planning));
  };
  return {
    label: "To Shopping List",
    run: () => void save(add, (error) => say(messageOf(error, "Shopping could not be updated. Try again."), "danger")),
    isBusy,
    disabled: !summary.hasStructuredIngredients || summary.canMakeNow || disabledReason !== undefined,
    disabledReason,
  };
}
