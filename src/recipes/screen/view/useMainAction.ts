import { messageOf } from "../../../base/errors";
import { useStateOf } from "../../../shell/ui";
import { isPhotoOrVideoOnlyRecipe } from "../../books/holdingBooks";
import type { MainAction } from "./MissingIngredientsBar";
import type { RecipeOutcome } from "./RecipeActionFeedback";
import type { UniversalRecipeViewProps } from "./universalRecipeViewProps";
import type { RecipeReading } from "./useReading";

type Actions = Pick<
  UniversalRecipeViewProps,
  "isStockUnknown" | "onCook" | "onAddMissingToShopping" | "shoppingDisabledReason"
>;

interface NextActions {
  /** Buys what is missing, where that can be done, else cooks, unless somebody doesn't eat it. */
  readonly main: MainAction | undefined;
  /** Every recipe can be cooked, also with something missing. */
  readonly quiet?: MainAction | undefined;
  /** The action for what is missing by itself. */
  readonly shopping: MainAction | undefined;
}

/** What to do with a recipe next. Nothing is offered while its subject is absent. */
export function useMainAction(
  { isStockUnknown, onCook, onAddMissingToShopping, shoppingDisabledReason }: Actions,
  { recipe, scaled, missingCount }: RecipeReading,
  isExcluded: boolean,
  onNotice: (notice: RecipeOutcome | undefined) => void,
): NextActions {
  const [isBusy, setBusy] = useStateOf(recipe.id, false);

  const addToShopping = async (add: NonNullable<typeof onAddMissingToShopping>) => {
    setBusy(true);
    onNotice(undefined);
    try {
      const message = await add(recipe, scaled.desiredServings);
      if (message) onNotice({ message, tone: "success" });
    } catch (error) {
      onNotice({ message: messageOf(error, "Shopping could not be updated. Try again."), tone: "danger" });
    }
    setBusy(false);
  };

  const cook = onCook && { label: "Cook", run: onCook };
  const shopping = onAddMissingToShopping && {
    label: "To Shopping List",
    run: () => void addToShopping(onAddMissingToShopping),
    isBusy,
    disabled: missingCount === 0 || shoppingDisabledReason !== undefined,
    disabledReason: shoppingDisabledReason,
  };
  const isIncomplete = !isStockUnknown && !isPhotoOrVideoOnlyRecipe(recipe) && missingCount > 0;
  const mayShop = isIncomplete && shopping && !shopping.disabled;
  if (mayShop) return { main: shopping, quiet: cook, shopping };
  return isExcluded ? { main: undefined, quiet: cook, shopping } : { main: cook, shopping };
}
