import { useStore } from "zustand";
import { type KeptValue, useKept } from "../shell/kept";
import type { Page } from "../shell/pagePart";
import { useTodayDateKey } from "../shell/today";
import type { UseSoonDialogProps } from "./screen/UseSoonDialog";

/** What is open of "Use soon". */
export interface UseSoonPanelState {
  readonly open: boolean;
  /** "What can I cook?" in place of the dates. */
  readonly showRecipes: boolean;
  /** The recipe that was opened from there. */
  readonly recipeId: string | null;
}

export const DEFAULT_USE_SOON_PANEL_STATE: UseSoonPanelState = { open: false, showRecipes: false, recipeId: null };

/** The properties of "Use soon" on any screen, but for what that does with an ingredient. Each screen keeps a panel. */
export function useSoonProps(
  page: Page,
  panel: KeptValue<UseSoonPanelState>,
): Omit<UseSoonDialogProps, "onOpenIngredient"> {
  const settings = useStore(page.data, (data) => data.settings);
  const [state, onStateChange] = useKept(page, panel);
  return {
    enabled: settings.pantryDateTrackingEnabled,
    allDateLots: useStore(page.data, (data) => data.packageDateReminders),
    warningDays: settings.pantryDateWarningDays,
    today: useTodayDateKey(settings.pantryDateTrackingEnabled),
    pantryItems: useStore(page.data, (data) => data.pantryItems),
    pantryProfiles: useStore(page.data, (data) => data.pantryProfiles),
    recipes: useStore(page.data, (data) => data.recipes),
    recipesLoading: useStore(
      page.data,
      ({ arrived }) => !arrived.has("recipes") || !arrived.has("loadedRecipeBookIds"),
    ),
    loadedRecipeBookIds: useStore(page.data, (data) => data.loadedRecipeBookIds),
    unitSystem: settings.unitSystem,
    servings: settings.defaultRecipeServings,
    state,
    onStateChange,
    onSaveRecipe: page.actions.saveRecipe,
    onCookRecipe: page.actions.openCookMode,
    onAddMissingToShopping: page.actions.addMissingToShopping,
    onAddMissingToPantry: page.actions.addMissingToPantry,
    onDeleteMissingIngredient: page.actions.deleteMissingIngredient,
  };
}
