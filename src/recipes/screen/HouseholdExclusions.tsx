import { useCallback, useEffect } from "react";
import { messageOf } from "../../base/errors";
import { listExcludableIngredients } from "../cookingExclusions";
import { type ChangeExclusions, ExclusionsPanel } from "./ExclusionsPanel";
import type { RecipesWork } from "./useRecipesWork";

/** What the household doesn't eat, for all recipes. */
export function HouseholdExclusions({ work }: { work: RecipesWork }) {
  const { say, closePanel } = work;
  const { stockedIngredients, excludedIngredientIds, exclusionsToCheck, onExcludedIngredientIdsChange } = work.screen;
  /** Resolves in any case: a tick that couldn't be saved goes back by itself. */
  const change: ChangeExclusions = useCallback(
    (make) => {
      say("");
      return onExcludedIngredientIdsChange(make).catch((error) =>
        say(messageOf(error, "Exclusions could not be saved. Nothing was changed."), "danger"),
      );
    },
    [onExcludedIngredientIdsChange, say],
  );
  // Whoever sees them has checked them.
  useEffect(() => {
    if (exclusionsToCheck) void change((ids) => ids);
  }, [exclusionsToCheck, change]);

  return (
    <ExclusionsPanel
      ingredients={listExcludableIngredients(stockedIngredients)}
      excludedIds={excludedIngredientIds}
      onChange={change}
      onClose={closePanel}
    />
  );
}
