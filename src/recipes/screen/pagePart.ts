/*
 * Registers the recipes screen with the shell and gathers what that screen shows from the page:
 * its stores, its kept values and the actions of other parts. A call of openRecipes writes its
 * wishes into kept values and then navigates; useRecipesScreen reads them back and hands the
 * one-time ones over only while the screen is active. The screen reports when it has dealt with
 * such a wish, and the callback sets the kept value to null. Choices such as the book, chapter and
 * layout go down as pairs of value and setter.
 */
import { useCallback } from "react";
import { useStore } from "zustand";
import { cookSessions } from "../../cook/cookSession";
import { useHouseholdDay } from "../../plans/screen/useHouseholdDay";
import { useCosting } from "../../prices/costing";
import { type KeptValue, useKept } from "../../shell/kept";
import { type Page, type PagePart, screenPart } from "../../shell/pagePart";
import type { ListLayout } from "../../shell/ui";
import type { UnfinishedForm } from "../../storage/unfinishedForms";
import { withStoredData } from "../../storage/withStoredData";
import { contextRecipeIds, recipeAvailability } from "../availability/availabilityState";
import type { UnfinishedRecipe } from "./editor/unfinishedRecipe";
import type { RecipeReadinessFilter } from "./recipeList";
import type { ArrivedRecipe, RecipesScreenProps } from "./recipesScreenProps";

/** What Recipes can be opened for. */
interface RecipesAim {
  /** Shows the recipes that are this far from being cooked, and nothing of what was open before. */
  readonly availability?: RecipeReadinessFilter;
  /** "choose" shows the ways of adding a recipe, "scan-recipe" photographs one, "exclusions" is what isn't eaten. */
  readonly action?: "choose" | "scan-recipe" | "exclusions";
  /** Shows the recipes, or the meal plan of today. */
  readonly workspace?: "recipes" | "meal-plan";
  /** Shows a recipe that was just saved, in its book. */
  readonly recipeId?: string;
  /** It is only its photos or a link: there is nothing in it to open yet. */
  readonly isPlain?: boolean;
  /** Opens the editor with what was typed before the browser ended. */
  readonly unfinished?: UnfinishedForm<UnfinishedRecipe>;
}

/**
 * Merges the action into the shell's interface, so that page.actions.openRecipes type-checks for
 * its callers; the function itself is supplied by the actions of the part below.
 */
declare module "../../shell/pagePart" {
  interface PageActions {
    openRecipes(aim: RecipesAim): void;
  }
}

/**
 * These constants are the handles of their values: openRecipes and the hook meet at the same value
 * because both pass the same constant.
 */
const viewedBook: KeptValue<string | null> = { initial: null };
const viewedChapter: KeptValue<string | null> = { initial: null };
const organizerOpen: KeptValue<boolean> = { initial: false };
/** The key of the place that recipes are put into. */
const destinationKey: KeptValue<string> = { initial: "" };
const layout: KeptValue<ListLayout | null> = { initial: null, resetBySetting: "recipeViewMode" };
const action: KeptValue<"choose" | "exclusions" | null> = { initial: null, resetBy: "any" };
const workspace: KeptValue<NonNullable<RecipesAim["workspace"]> | null> = { initial: null, resetBy: "any" };
const arrivedRecipe: KeptValue<ArrivedRecipe | null> = { initial: null, resetBy: "any" };
const unfinishedRecipe: KeptValue<UnfinishedForm<UnfinishedRecipe> | null> = { initial: null };
/** Every opening on a filter draws the screen afresh. */
const filtered: KeptValue<{ readonly times: number; readonly availability: RecipeReadinessFilter }> = {
  initial: { times: 0, availability: "all" },
};

export const recipeScreensPart: PagePart = {
  screens: [
    screenPart({
      id: "recipes",
      load: () => import("./RecipesScreen"),
      useProps: useRecipesScreen,
      // Another household has other recipes.
      useLastingKey(page) {
        // A device without a linked household counts as the empty text, so its key starts as ":0".
        // After one opening on a filter it is ":1", and once a household "h1" is linked it is
        // "h1:1".
        const householdId = useStore(page.device, ({ linkedHouseholdId = "" }) => linkedHouseholdId);
        return `${householdId}:${useKept(page, filtered)[0].times}`;
      },
    }),
  ],
  services: [{ from: "interactive", load: () => import("./editor/resumeRecipe") }],
  settings: () => import("./settings/settingRows"),
  actions: (page) => ({
    openRecipes(aim) {
      if (aim.availability) {
        const { times } = page.kept.get(filtered);
        // The count goes up even when the same filter is asked for again: two openings on "ready"
        // store 1 and then 2, so the lasting key differs each time. An opening without a filter
        // leaves the stored pair untouched.
        page.kept.set(filtered, { times: times + 1, availability: aim.availability });
      }
      // A scan isn't kept, because the screen takes only "choose" and "exclusions"; it is started
      // after the navigation below. An opening without an action stores null, which clears a wish
      // left from an earlier one.
      page.kept.set(action, aim.action && aim.action !== "scan-recipe" ? aim.action : null);
      page.kept.set(workspace, aim.workspace ?? null);
      // An opening without a recipe id stores null, so an earlier arrival isn't shown by a later
      // opening.
      page.kept.set(arrivedRecipe, aim.recipeId ? { recipeId: aim.recipeId, isPlain: aim.isPlain } : null);
      // Written only when given, unlike the three values above: an opening for something else
      // leaves a form that still waits in place.
      if (aim.unfinished) page.kept.set(unfinishedRecipe, aim.unfinished);
      // Comes after the values are set, so that the screen finds them when it becomes active.
      page.navigateToScreen("recipes");
      // Where no part supplies scanRecipe, the call does nothing and the recipes screen is simply
      // shown.
      if (aim.action === "scan-recipe") page.actions.scanRecipe?.();
    },
  }),
};

/**
 * Runs as a hook, so the calls of useStore, useKept and useCallback inside the returned object
 * must stay unconditional and in the same order. A value that depends on a condition is chosen
 * after its hook has run, as with arrived and isActive.
 */
function useRecipesScreen(page: Page): RecipesScreenProps {
  const settings = useStore(page.data, (data) => data.settings);
  const [availability] = useKept(page, recipeAvailability);
  const [initialCaptureAction, keepAction] = useKept(page, action);
  const [wantedWorkspace, keepWorkspace] = useKept(page, workspace);
  const [arrived, keepArrived] = useKept(page, arrivedRecipe);
  const [unfinished, keepUnfinished] = useKept(page, unfinishedRecipe);
  const pantryUnreadable = useStore(page.data, (data) => data.pantryUnreadable);
  // Both must hold: if the recipes are unreadable but some are still in the store, the readiness
  // status may be shown, while with an empty list it is hidden whatever the setting says.
  const nothingIsKnown = useStore(page.data, (data) => data.recipesUnreadable && data.recipes.length === 0);
  const isActive = useStore(page.route, ({ activeScreen }) => activeScreen === "recipes");
  return {
    recipes: useStore(page.data, (data) => data.recipes),
    recipesUnreadable: useStore(page.data, (data) => data.recipesUnreadable),
    recipesReady: useStore(page.data, (data) => data.arrived.has("recipes")),
    frameworkRecipes: availability.recipes,
    recipeAvailabilityLoading: availability.loading,
    recipeAvailabilityProgress: availability.progress,
    pantryItems: useStore(page.data, (data) => data.recipePantryItems),
    pantryUnreadable,
    pantryProfiles: useStore(page.data, (data) => data.pantryProfiles),
    loadedRecipeBookIds: useStore(page.data, (data) => data.loadedRecipeBookIds),
    onLoadedRecipeBookIdsChange: changeLoadedBooks,
    viewSelection: {
      book: useKept(page, viewedBook),
      chapter: useKept(page, viewedChapter),
      layout: useKept(page, layout),
    },
    organizerSelection: { isOpen: useKept(page, organizerOpen), destinationKey: useKept(page, destinationKey) },
    stockedIngredients: useStore(page.data, (data) => data.stockedIngredients),
    excludedIngredientIds: settings.recipeExcludedIngredientIds,
    exclusionsToCheck: settings.exclusionsToCheck,
    onExcludedIngredientIdsChange: useCallback(
      (change) =>
        page.updateSettings(({ recipeExcludedIngredientIds }) => ({
          recipeExcludedIngredientIds: [...change(recipeExcludedIngredientIds)],
          exclusionsToCheck: false,
        })),
      [page],
    ),
    recipesTabSelection: useStore(page.route, ({ destination }) =>
      destination?.screen === "recipes" ? destination : null,
    ),
    onAvailabilityContextRecipeIdsChange: useKept(page, contextRecipeIds)[1],
    initialAvailabilityFilter: useKept(page, filtered)[0].availability,
    // A hidden screen takes nothing up.
    initialCaptureAction: isActive ? initialCaptureAction : null,
    // The screen must call this once it has acted, or the same action can be handed over again.
    onInitialCaptureActionHandled: () => keepAction(null),
    // Only goes back: the kept action is cleared by the callback above, not here.
    onInitialCaptureCancelled: () => page.goBack(),
    initialWorkspace: isActive ? wantedWorkspace : null,
    onInitialWorkspaceShown: () => keepWorkspace(null),
    onImportRecipe: page.actions.importRecipe,
    onScanRecipe: page.actions.scanRecipe,
    arrivedRecipe: isActive ? arrived : null,
    onArrivedRecipeShown: () => keepArrived(null),
    unfinishedRecipe: isActive ? unfinished : null,
    // openRecipes only ever sets a form, so the clearing happens here.
    onUnfinishedRecipeOpened: () => keepUnfinished(null),
    viewMode: settings.recipeViewMode,
    sortMode: settings.recipeSortMode,
    showReadinessStatus: settings.recipeShowReadinessStatus && !pantryUnreadable && !nothingIsKnown,
    showSearch: settings.recipeShowSearch,
    showAddRecipe: settings.recipeShowAddRecipe,
    showExclude: settings.recipeShowExclude,
    showNeedsReview: settings.recipeShowNeedsReview,
    cardDisplay: pantryUnreadable
      ? { ...settings.recipeCardDisplay, showAvailability: false }
      : settings.recipeCardDisplay,
    sessionServings: settings.defaultRecipeServings,
    unitSystem: settings.unitSystem,
    onActiveRecipeChange: useCallback(
      (id: string) => page.actions.activateRecipeSession?.(id, page.data.getState().settings.defaultRecipeServings),
      [page],
    ),
    cookSessions: useKept(page, cookSessions)[0],
    onCookRecipe: page.actions.openCookMode,
    onSaveRecipe: page.actions.saveRecipe!,
    // The deletion code is loaded when a recipe is deleted. If that import fails, the promise
    // rejects just as it would for an error in the deletion itself.
    onDeleteRecipe: async (id) => (await import("../vault/deleteRecipe")).deleteSavedRecipe(id),
    // Without the pantry nobody knows what is missing.
    onAddMissingToShopping: pantryUnreadable ? undefined : page.actions.addMissingToShopping,
    onAddMissingToPantry: pantryUnreadable ? undefined : page.actions.addMissingToPantry,
    onDeleteMissingIngredient: page.actions.deleteMissingIngredient,
    onAddOccasionMissingToShopping: page.actions.addOccasionMissingToShopping,
    onSetPlanningIngredientUsed: page.actions.setPlanningIngredientUsed,
    onOpenPantryIngredient: page.actions.openPantry && ((searchText) => page.actions.openPantry?.({ searchText })),
    costing: useCosting(page),
    householdDay: useHouseholdDay(page),
    onOpenKitchenManager: pantryUnreadable ? undefined : page.actions.openKitchenManager,
  };
}

/**
 * Takes a function rather than a finished list, so that the change applies to the ids as they are
 * stored and not to those the screen was drawn with. Standing outside the hook, it keeps the same
 * identity across renders.
 */
async function changeLoadedBooks(change: (ids: readonly string[]) => readonly string[]): Promise<void> {
  const { default: readLoadedBooks, saveLoadedRecipeBookIds } = await import("../books/loadedBooks");
  // The ids are read inside the callback, right before the saving; read earlier, they could be out
  // of date by the time it runs.
  await withStoredData(() => saveLoadedRecipeBookIds(change(readLoadedBooks().loadedRecipeBookIds)));
}
