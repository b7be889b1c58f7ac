import { useCallback, useEffect, useMemo, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { messageOf } from "../../base/errors";
import type { ImportWay } from "../../import/importWays";
import type { OccasionRecipeItem } from "../../plans/planRecords";
import { usePlanner } from "../../plans/screen/usePlanner";
import { usePlanPlace } from "../../plans/screen/usePlanPlace";
import { useScreenMessage } from "../../shell/ui";
import { buildExcludedIngredientNames } from "../cookingExclusions";
import { recipeIsInRecipeBooks } from "../recipeBooks";
import type { SavedRecipe } from "../recipeRecords";
import { useEditedRecipe } from "./editor/useEditedRecipe";
import { useRecipeOrganizer } from "./organizer/useRecipeOrganizer";
import type { RecipesScreenProps } from "./recipesScreenProps";
import { findRecipesView, type RecipesPanel } from "./recipesView";
import { useRecipeList } from "./useRecipeList";
import { useOpenedRecipe } from "./view/useOpenedRecipe";

export type RecipesWork = ReturnType<typeof useRecipesWork>;

/** What the views of the Recipes screen share, and the ways from one to another. */
export function useRecipesWork(screen: RecipesScreenProps) {
  const { recipes, onImportRecipe, onCookRecipe } = screen;
  const [outcome, say] = useScreenMessage();
  const list = useRecipeList(screen, (change) => {
    const failed = "The choice of recipe books could not be saved. Nothing was changed.";
    say("");
    screen.onLoadedRecipeBookIdsChange(change).catch((error) => say(messageOf(error, failed), "danger"));
  });
  const opened = useOpenedRecipe(screen, say);
  const { edited, ...editor } = useEditedRecipe(screen);
  const organizer = useRecipeOrganizer(list, recipes, screen.organizerSelection, say);
  const planner = usePlanner(say, screen);
  const { mode, plan } = planner;
  // The next meal is another dish: a search that led to this one is over.
  const planPlace = usePlanPlace(planner, say, () => list.setSearchText(""));
  const planExcluding = useState(false);
  const [panel, openPanel] = useState<RecipesPanel>();
  const closePanel = () => openPanel(undefined);
  const closeAddMenu = () => openPanel((latest) => (latest?.kind === "add" ? undefined : latest));
  const leavePlans = () => {
    if (mode !== "recipes") planner.switchWorkspace("recipes");
  };

  const addButton = useRef<HTMLButtonElement>(null);
  /** What led to a new recipe may be gone with what closes. The keyboard then goes on from "Add Recipe". */
  const closeKeepingFocus = (close: () => void) => {
    flushSync(close);
    if (document.activeElement === document.body) addButton.current?.focus({ preventScroll: true });
  };

  const saveRecipe: typeof screen.onSaveRecipe = async (...edit) => {
    const save = await screen.onSaveRecipe(...edit);
    if (!save.result || save.result.status === "duplicate") return save;
    const { recipe } = save.result;
    screen.onActiveRecipeChange(recipe.id);
    const isNew = edited?.mode === "create";
    // In a book that this device hasn't loaded, a new or moved recipe would seem lost.
    if (isNew || !recipeIsInRecipeBooks(recipe, screen.loadedRecipeBookIds)) list.viewBookOf(recipe);
    if (isNew) {
      closeAddMenu();
      // In a long list the new recipe may stand out of sight.
      say(save.message);
    }
    return save;
  };

  const { stockedIngredients, excludedIngredientIds } = screen;
  const planExclusions = mode === "recipes" ? undefined : plan?.excludedIngredientIds;
  const excludedNames = useMemo(
    () => buildExcludedIngredientNames(stockedIngredients, [...excludedIngredientIds, ...(planExclusions ?? [])]),
    [stockedIngredients, excludedIngredientIds, planExclusions],
  );

  const { onAvailabilityContextRecipeIdsChange } = screen;
  const plannedRecipes = plan?.items;
  useEffect(() => {
    onAvailabilityContextRecipeIdsChange([...new Set(plannedRecipes?.map(({ recipeId }) => recipeId))]);
  }, [plannedRecipes, onAvailabilityContextRecipeIdsChange]);

  const planId = plan?.id ?? "";
  const cookPlanned = useCallback(
    ({ id, recipeId, servings }: OccasionRecipeItem) => {
      const planning = { occasionId: planId, occasionItemId: id };
      onCookRecipe?.(recipeId, { sessionServings: servings, planning });
    },
    [onCookRecipe, planId],
  );

  const isDeleted = ({ id }: SavedRecipe) => !screen.recipesUnreadable && recipes.every((recipe) => recipe.id !== id);

  return {
    screen,
    view: findRecipesView(planner, panel),
    openPanel,
    closePanel,
    leavePlans,
    openExclusions(isOfPlan = false) {
      opened.close();
      if (isOfPlan) return planExcluding[1](true);
      leavePlans();
      openPanel({ kind: "exclusions" });
    },
    planExcluding,
    /** The recipes of the book in view. */
    list,
    organizer,
    planner,
    planPlace,
    /** The recipe that lies over all views. */
    opened,
    edited,
    editor,
    saveRecipe,
    isDeleted,
    importRecipe: onImportRecipe && ((way: ImportWay) => onImportRecipe(way, closeAddMenu)),
    cookPlanned: onCookRecipe && cookPlanned,
    /** What neither the household nor the plan on show eats. */
    excludedNames,
    addButton,
    closeKeepingFocus,
    outcome,
    say,
  };
}
