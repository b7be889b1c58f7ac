import { useStore } from "zustand";
import { memoizeByObject } from "../base/memo";
import type { PlannedRecipeLink } from "../plans/planRecords";
import { selectedRecipeId } from "../recipes/availability/availabilityState";
import type { FrameworkSettings } from "../settings/settings";
import type { CookCheck } from "../shell/cookOpening";
import { useKept } from "../shell/kept";
import { type Page, type PagePart, screenPart } from "../shell/pagePart";
import { cookSession } from "./cookSession";
import type { CookScreenProps } from "./screen/CookScreen";
import type { TimerAlarmOptions } from "./timerAlarmOptions";

declare module "../shell/pagePart" {
  interface PageActions {
    /** Makes a recipe the one that Cook shows, from its first step. Without servings, for as many as it prints. */
    activateRecipeSession(recipeId: string, servings?: number, planning?: PlannedRecipeLink): void;
    /** Opens Cook for a recipe at the servings shown, once it has been checked. Says by itself why it doesn't open. */
    openCookMode(recipeId: string, options?: CookOptions): void;
  }
}

interface CookOptions {
  readonly sessionServings?: number;
  /** Where the recipe is planned, when it is cooked from there. */
  readonly planning?: PlannedRecipeLink | undefined;
}

export const cookPart: PagePart = {
  screens: [
    screenPart({
      id: "cook",
      load: loadCookScreen,
      useProps: useCookScreen,
      needs: ["recipes", "pantryItems"],
      choose: openFromNavigation,
    }),
  ],
  settings: () => import("./screen/settings/settingRows"),
  actions: (page) => ({
    activateRecipeSession: (...recipe) => activateRecipeSession(page, ...recipe),
    openCookMode(recipeId, { sessionServings, planning } = {}) {
      const begin = () => activateRecipeSession(page, recipeId, sessionServings, planning);
      void page.openCooking(() => check(page, recipeId, planning, { begin }));
    },
  }),
  backup: () => import("./backup"),
};

/** With all that may be pressed while somebody cooks: after a release, a file fetched later may be gone. */
async function loadCookScreen() {
  const [screen] = await Promise.all([
    import("./screen/CookScreen"),
    import("../shopping/shoppingOperations"),
    import("../recipes/missingIngredients"),
  ]);
  return screen;
}

function activateRecipeSession(page: Page, recipeId: string, servings?: number, planning?: PlannedRecipeLink): void {
  const recipe = page.data.getState().recipes.find(({ id }) => id === recipeId);
  const sessionServings = Math.max(1, servings || recipe?.servings || 1);
  page.kept.set(selectedRecipeId, recipeId);
  page.kept.set(cookSession, { recipeId, sessionServings, currentStepIndex: 0, planning });
}

/** Whoever is cooking goes on: only from elsewhere does the tab open Cook, and what it opens is checked again. */
function openFromNavigation(page: Page): void {
  if (page.route.getState().activeScreen === "cook") return;
  const options = { mode: "destination" } as const;
  const session = page.kept.get(cookSession);
  const recipe = findCookedRecipe(session?.recipeId, page.data.getState().recipes);
  if (recipe) void page.openCooking(() => check(page, recipe.id, session?.planning, { options }));
  else page.navigateToScreen("cook", options);
}

async function check(
  page: Page,
  recipeId: string,
  planning: PlannedRecipeLink | undefined,
  opening: Omit<Extract<CookCheck, { outcome: "open" }>, "outcome">,
): Promise<CookCheck> {
  const [{ getRecipeCookingExclusionNotice }, { readRecipeOccasions }] = await Promise.all([
    import("../recipes/cookingExclusions"),
    import("../plans/recipeOccasions"),
  ]);
  const { recipes, stockedIngredients, settings } = page.data.getState();
  const recipe = findCookedRecipe(recipeId, recipes);
  if (!recipe) {
    const error = "This recipe is no longer available. Choose a saved recipe before cooking.";
    return { outcome: "refused", error };
  }
  const occasion = planning && readRecipeOccasions().find(({ id }) => id === planning.occasionId);
  if (planning && !occasion?.items.some((item) => item.id === planning.occasionItemId && item.recipeId === recipeId)) {
    return { outcome: "refused", error: "This planned recipe changed. Reopen it from the plan before cooking." };
  }
  const excludedIngredientIds = settings.recipeExcludedIngredientIds;
  const notice = getRecipeCookingExclusionNotice({ recipe, stockedIngredients, excludedIngredientIds, occasion });
  return notice ? { outcome: "excluded", notice } : { outcome: "open", ...opening };
}

function findCookedRecipe<Recipe extends { readonly id: string }>(
  recipeId: string | undefined,
  recipes: readonly Recipe[],
): Recipe | undefined {
  return recipes.find(({ id }) => id === recipeId);
}

function useCookScreen(page: Page): CookScreenProps {
  const [session, keepSession] = useKept(page, cookSession);
  const settings = useStore(page.data, (data) => data.settings);
  return {
    selectedRecipe: useStore(page.data, (data) => findCookedRecipe(session?.recipeId, data.recipes)),
    pantryItems: useStore(page.data, (data) => data.recipePantryItems),
    isStockUnknown: useStore(page.data, (data) => data.pantryUnreadable),
    pantryProfiles: useStore(page.data, (data) => data.pantryProfiles),
    sessionServings: session?.sessionServings ?? 1,
    currentStepIndex: session?.currentStepIndex ?? 0,
    planning: session?.planning,
    onSessionChange: (change) => session && keepSession({ ...session, ...change }),
    unitSystem: settings.unitSystem,
    timerAlarm: readTimerAlarm(settings),
    voice: {
      enabled: settings.cookVoiceCommandsEnabled,
      phrases: settings.cookVoiceCommandPhrases,
      voiceURI: settings.cookVoiceURI,
    },
    onAddMissingToShopping: page.actions.addMissingToShopping,
    onAddMissingToPantry: page.actions.addMissingToPantry,
    onDeleteMissingIngredient: page.actions.deleteMissingIngredient,
    onReturnToRecipes: () => page.returnFromCook(),
    onOpenRecipes: () => page.navigateToScreen("recipes"),
  };
}

/** The same options for the same settings, so that a timer under way isn't told of them again. */
const readTimerAlarm = memoizeByObject((settings: FrameworkSettings): TimerAlarmOptions | undefined =>
  settings.cookTimerAlarmEnabled
    ? {
        soundId: settings.cookTimerAlarmSound,
        useCustomAudio: settings.cookTimerUseCustomAlarm,
        repeatCount: settings.cookTimerAlarmRepeatCount,
        intervalSeconds: settings.cookTimerAlarmIntervalSeconds,
      }
    : undefined,
);
