import { useCallback, useState } from "react";
import type { OccasionRecipeItem } from "../../../plans/planRecords";
import type { Say } from "../../../shell/ui";
import type { RecipesScreenProps } from "../recipesScreenProps";

/** The recipe that is open over the list or over a plan. */
export function useOpenedRecipe({ recipes, onActiveRecipeChange }: RecipesScreenProps, say: Say) {
  const [openId, setOpenId] = useState<string>();
  const [item, setItem] = useState<OccasionRecipeItem>();
  const open = useCallback(
    (id: string) => {
      say("");
      setOpenId(id);
      setItem(undefined);
      onActiveRecipeChange(id);
    },
    [say, onActiveRecipeChange],
  );
  const openPlanned = useCallback(
    (planned: OccasionRecipeItem) => {
      open(planned.recipeId);
      setItem(planned);
    },
    [open],
  );
  return {
    recipe: recipes.find(({ id }) => id === openId),
    /** Where it is planned, if it was opened there. */
    item,
    open,
    openPlanned,
    close: useCallback(() => setOpenId(undefined), []),
  };
}
