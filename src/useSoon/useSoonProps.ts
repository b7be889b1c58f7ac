import { useStore } from "zustand";
import type { UnitSystem } from "../catalogue/units/unitSystems";
import type { PantryItem, PantryProfile } from "../pantry/pantryRecords";
import type { ChangeableExclusions } from "../recipes/exclusions";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { useExclusions } from "../recipes/screen/useExclusions";
import type { UniversalRecipeViewProps } from "../recipes/screen/view/universalRecipeViewProps";
import { type KeptValue, useKept } from "../shell/kept";
import type { Page, PageActions } from "../shell/pagePart";
import { useTodayDateKey } from "../shell/today";
import type { PackageDateReminder } from "../stock/packageDateReminders";

/** What is open of "Use soon". */
export interface UseSoonPanelState {
  readonly open: boolean;
  /** "What can I cook?" in place of the dates. */
  readonly showRecipes: boolean;
  /** The recipe that was opened from there. */
  readonly recipeId: string | null;
}

export const DEFAULT_USE_SOON_PANEL_STATE: UseSoonPanelState = { open: false, showRecipes: false, recipeId: null };

export interface UseSoonDialogProps
  extends Pick<
    UniversalRecipeViewProps,
    "onSaveRecipe" | "onAddMissingToShopping" | "onAddMissingToPantry" | "onDeleteMissingIngredient"
  > {
  readonly onCookRecipe?: PageActions["openCookMode"] | undefined;
  /** The household tracks the dates of its packages. */
  readonly enabled: boolean;
  readonly allDateLots: readonly PackageDateReminder[];
  /** So many days ahead a date is due. */
  readonly warningDays: number;
  readonly today: string;
  /** The items as the pantries have them, with what has expired. */
  readonly pantryItems: readonly PantryItem[];
  readonly pantryProfiles: readonly PantryProfile[];
  readonly recipes: readonly SavedRecipe[];
  readonly recipesLoading: boolean;
  readonly loadedRecipeBookIds: readonly string[];
  readonly exclusions?: ChangeableExclusions | undefined;
  readonly unitSystem: UnitSystem;
  readonly servings: number;
  readonly state: UseSoonPanelState;
  readonly onStateChange: (state: UseSoonPanelState) => void;
  /** An ingredient lies over the dates. They are found again below it. */
  readonly isCovered?: boolean;
  readonly onOpenIngredient: (id: string, name: string) => void;
}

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
    exclusions: useExclusions(page),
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
