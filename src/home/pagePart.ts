import { useStore } from "zustand";
import { resolveDeviceLayout } from "../device/deviceProfile";
import { isPantryItemAvailable } from "../pantry/stockLevel";
import { useCosting } from "../prices/costing";
import { recipeAvailability } from "../recipes/availability/availabilityState";
import { useExclusions } from "../recipes/screen/useExclusions";
import { type KeptValue, useKept } from "../shell/kept";
import { type Page, type PagePart, screenPart } from "../shell/pagePart";
import { useTodayDateKey } from "../shell/today";
import { MY_PANTRY_ID } from "../storage/keys";
import { hasHomeWifi } from "../sync/client/homeWifi/appBridge";
import { DEFAULT_USE_SOON_PANEL_STATE, type UseSoonPanelState, useSoonProps } from "../useSoon/useSoonProps";
import type { DashboardScreenProps } from "./DashboardScreen";

const searchText: KeptValue<string> = { initial: "" };
const useSoonPanel: KeptValue<UseSoonPanelState> = { initial: DEFAULT_USE_SOON_PANEL_STATE };

export const homePart: PagePart = {
  screens: [
    screenPart({
      id: "dashboard",
      load: () => import("./DashboardScreen"),
      useProps: useDashboardScreen,
      needs: ["recipes", "pantryItems"],
    }),
  ],
  settings: () => import("./settingRows"),
};

function useDashboardScreen(page: Page): DashboardScreenProps {
  const settings = useStore(page.data, (data) => data.settings);
  const [availability] = useKept(page, recipeAvailability);
  const [searchValue, onSearchChange] = useKept(page, searchText);
  const pantryProfiles = useStore(page.data, (data) => data.pantryProfiles);
  const pantryUnreadable = useStore(page.data, (data) => data.pantryUnreadable);
  const myPantry = pantryProfiles.find(({ id }) => id === MY_PANTRY_ID);
  return {
    pantryItems: useStore(page.data, (data) => data.pantryItems),
    recipePantryItems: useStore(page.data, (data) => data.recipePantryItems),
    pantryProfiles,
    loadedPantryIds: useStore(page.data, (data) => data.loadedPantryIds),
    hiddenPantryIds: settings.hiddenPantryIds,
    myPantryItemCount: myPantry?.items.filter(isPantryItemAvailable).length ?? 0,
    frameworkRecipes: availability.dashboardRecipes,
    readyForOtherMeals: availability.readyForOtherMeals,
    pantryUnreadable,
    recipesUnreadable: useStore(page.data, (data) => data.recipesUnreadable),
    savedRecipes: useStore(page.data, (data) => data.recipes),
    recipeAvailabilityLoading: availability.loading,
    recipeAvailabilityProgress: availability.progress,
    openShoppingItemCount: useStore(page.data, (data) => data.shoppingItems.filter(({ checked }) => !checked).length),
    unitSystem: settings.unitSystem,
    experienceMode: settings.experienceMode,
    // A search that can't be seen can't be cleared either.
    searchValue: settings.homeVisibility.searchBar ? searchValue : "",
    onSearchChange,
    homeServings: settings.defaultRecipeServings,
    onHomeServingsChange: (defaultRecipeServings) => page.updateSettings({ defaultRecipeServings }),
    homeVisibility: settings.homeVisibility,
    onChooseHome: () => page.navigateToScreen("settings", { settingsTarget: { sectionId: "home", itemId: null } }),
    deviceLayout: useStore(page.device, resolveDeviceLayout),
    useSoon: useSoonProps(page, useSoonPanel),
    plans: useStore(page.data, (data) => data.plans),
    plansUnreadable: useStore(page.data, (data) => data.plansUnreadable),
    today: useTodayDateKey(true),
    mayJoinByItself: hasHomeWifi(),
    isKitchenOnItsWay: useStore(page.data, (data) => data.syncStatus.baselinePending),
    onOpenKitchenManager: pantryUnreadable ? undefined : page.actions.openKitchenManager,
    onStockPantry: () => page.actions.openPantry?.({ action: "first-stock" }),
    onOpenPantryAvailability: (availability) => page.actions.openPantry?.({ availability }),
    onOpenPantrySearch: (text, ingredientId) => page.actions.openPantry?.({ searchText: text, ingredientId }),
    onOpenRecipeAvailability: (availability) => page.actions.openRecipes?.({ availability }),
    onOpenPlanner: () => page.actions.openRecipes?.({ workspace: "meal-plan" }),
    onImportRecipe: page.actions.importRecipe,
    onScanPackage: page.actions.scanProduct,
    onOpenRecipeAddOptions: () => page.actions.openRecipes?.({ action: "choose" }),
    onSaveRecipe: page.actions.saveRecipe!,
    onAddMissingToShopping: page.actions.addMissingToShopping,
    onCookRecipe: page.actions.openCookMode,
    costing: useCosting(page),
    exclusions: useExclusions(page),
  };
}
