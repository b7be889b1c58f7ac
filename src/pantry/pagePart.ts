import { useStore } from "zustand";
import { useCosting } from "../prices/costing";
import { type KeptValue, useKept } from "../shell/kept";
import { layerPart, type Page, type PagePart, screenPart } from "../shell/pagePart";
import { STORAGE_KEYS } from "../storage/keys";
import { DEFAULT_USE_SOON_PANEL_STATE, type UseSoonPanelState, useSoonProps } from "../useSoon/useSoonProps";
import type { IngredientFilters } from "./ingredientList";
import { type KitchenManagerAim, openedManager } from "./kitchenManager";
import { findUnreadableOldData, OLD_LISTS } from "./oldData";
import type { StockPantryScreenProps } from "./screen/manager/stockPantryScreenProps";
import type { PantryEntryAction, PantryScreenProps } from "./screen/pantryScreenProps";
import type { UnfinishedIngredients } from "./unfinishedIngredient";

interface PantryAim {
  readonly availability?: IngredientFilters["availability"];
  readonly searchText?: string;
  readonly ingredientId?: string;
  readonly action?: PantryEntryAction;
  /** Opens a form with what was typed before the browser ended. */
  readonly unfinished?: UnfinishedIngredients;
}

declare module "../shell/pagePart" {
  interface PageActions {
    /** Opens Pantry: on a stock level, a search, one ingredient or a task. */
    openPantry(aim: PantryAim): void;
    /** Opens the Kitchen Manager over the screen in view. */
    openKitchenManager(aim: KitchenManagerAim): void;
  }
}

// What Pantry was opened for. A filter is found again on the way back, an ingredient or a task isn't.
const availability: KeptValue<IngredientFilters["availability"]> = { initial: "all", resetBy: "pantry" };
const searchText: KeptValue<string> = { initial: "", resetBy: "pantry" };
const ingredientId: KeptValue<string> = { initial: "", resetBy: "any" };
const action: KeptValue<PantryEntryAction | null> = { initial: null, resetBy: "any" };

const unfinishedForms: KeptValue<UnfinishedIngredients | null> = { initial: null };

const useSoonPanel: KeptValue<UseSoonPanelState> = { initial: DEFAULT_USE_SOON_PANEL_STATE };
const focusedPantry: KeptValue<string | null> = { initial: null };
const organizerOpen: KeptValue<boolean> = { initial: false };
/** The pantry that ingredients are put into. */
const destinationId: KeptValue<string> = { initial: "" };
const layout: KeptValue<"cards" | "list" | null> = { initial: null, resetBySetting: "pantryViewMode" };

const OLD_DATA = { title: "Data of an older release could not be read.", message: "It is kept as it is." };
const UNREADABLE = {
  title: "Your pantry could not be read",
  message: "It is kept as it is. Until it can be read, Provendi can't tell what is in the house, and changes nothing.",
};

const STOCK_UNREADABLE = {
  title: "Your stock record could not be read",
  message:
    "It is kept as it is. Until it can be read, you see the amounts last saved with your pantry, and none can be changed.",
};

export const pantryPart: PagePart = {
  records: [
    {
      empty: {
        pantryItems: [],
        pantryProfiles: [],
        activePantryId: "",
        loadedPantryIds: [],
        stockedIngredients: [],
        recipePantryItems: [],
        packageDateReminders: [],
        pantryUnreadable: false,
        stockUnreadable: false,
      },
      // The household's settings say whether dates count.
      keys: [
        STORAGE_KEYS.pantryState,
        STORAGE_KEYS.pantryStockLedger,
        STORAGE_KEYS.stockPurchases,
        STORAGE_KEYS.householdSettings,
      ],
      // The catalogue comes with them, and the first screen takes input without it.
      when: "idle",
      load: () => import("./startupPantry"),
      readAhead: () => import("./readPantriesAhead"),
    },
    {
      empty: { oldDataUnreadable: false },
      keys: OLD_LISTS,
      when: "idle",
      load: async () => ({ default: findUnreadableOldData }),
    },
  ],
  notices: [
    layerPart({
      id: "old-data-unreadable",
      load: () => import("../shell/ui/UnreadableRecords"),
      useProps: (page) => (useStore(page.data, (data) => data.oldDataUnreadable) ? OLD_DATA : null),
    }),
    layerPart({
      id: "pantry-unreadable",
      load: () => import("../shell/ui/UnreadableRecords"),
      useProps: (page) =>
        useStore(page.data, ({ pantryUnreadable, stockUnreadable }) =>
          pantryUnreadable ? UNREADABLE : stockUnreadable ? STOCK_UNREADABLE : null,
        ),
    }),
  ],
  screens: [
    screenPart({
      id: "pantry",
      load: () => import("./screen/PantryScreen"),
      useProps: usePantryScreen,
      needs: ["pantryProfiles"],
    }),
  ],
  overlays: [
    layerPart({
      id: "kitchen-manager",
      load: () => import("./screen/manager/StockPantryScreen"),
      loading: "Opening kitchen tools…",
      useProps: useKitchenManager,
    }),
  ],
  services: [
    { from: "interactive", load: () => import("./screen/resumeIngredient") },
    { from: "interactive", load: () => import("./screen/manager/resumeRecipeSearch") },
  ],
  settings: () => import("./screen/settings/settingRows"),
  actions: (page) => ({
    openKitchenManager: (aim) => page.kept.set(openedManager, { aim, over: page.route.getState().activeScreen }),
    openPantry(aim) {
      page.kept.set(availability, aim.availability ?? "all");
      page.kept.set(searchText, aim.searchText ?? "");
      page.kept.set(ingredientId, aim.ingredientId ?? "");
      page.kept.set(action, aim.action ?? null);
      // Whoever asks for a stock level has seen it counted for the household, not for the whole catalogue.
      if (aim.availability) page.kept.set(focusedPantry, null);
      if (aim.unfinished) page.kept.set(unfinishedForms, aim.unfinished);
      page.navigateToScreen("pantry");
    },
  }),
  upkeep: [{ stage: "repair", run: async () => (await import("./upkeep/repairs")).repairPantries() }],
  backup: () => import("./backup"),
  dataTool: () => import("./screen/stockSpreadsheetTool"),
};

function useKitchenManager(page: Page): StockPantryScreenProps | null {
  const [opened, setOpened] = useKept(page, openedManager);
  const isLeft = useStore(page.route, ({ activeScreen }) => opened !== null && activeScreen !== opened.over);
  const pantryItems = useStore(page.data, (data) => data.pantryItems);
  const pantryProfiles = useStore(page.data, (data) => data.pantryProfiles);
  const stockedIngredients = useStore(page.data, (data) => data.stockedIngredients);
  const activePantryId = useStore(page.data, (data) => data.activePantryId);
  const dateLots = useStore(page.data, (data) => data.packageDateReminders);
  const costing = useCosting(page);
  const recipe = useStore(page.data, (data) => data.recipes?.find(({ id }) => id === opened?.aim.recipe?.id));
  const isReady = useStore(page.data, (data) => data.arrived.has("pantryProfiles") && !data.pantryUnreadable);
  if (!opened || isLeft || !isReady) return null;
  return {
    aim: opened.aim,
    pantryItems,
    pantryProfiles,
    stockedIngredients,
    activePantryId,
    dateLots,
    costing,
    recipe,
    async onCostingEnabledChange(enabled) {
      const { switchCosting } = await import("../prices/costingPantries");
      await page.updateSettings((now) => switchCosting(enabled, now, pantryProfiles));
    },
    onImportPrices: page.actions.openDataTool && (() => page.actions.openDataTool?.("prices")),
    // Whoever opens it anew at once must not lose that to the end of the one before.
    onClose: () => page.kept.get(openedManager) === opened && setOpened(null),
  };
}

function usePantryScreen(page: Page): PantryScreenProps {
  const settings = useStore(page.data, (data) => data.settings);
  const [initialSearchText, keepSearchText] = useKept(page, searchText);
  const [initialSelectedIngredientId, keepIngredientId] = useKept(page, ingredientId);
  const [initialCaptureAction, keepAction] = useKept(page, action);
  const [unfinished, keepUnfinished] = useKept(page, unfinishedForms);
  return {
    pantryUnreadable: useStore(page.data, (data) => data.pantryUnreadable),
    pantryItems: useStore(page.data, (data) => data.pantryItems),
    pantryProfiles: useStore(page.data, (data) => data.pantryProfiles),
    stockedIngredients: useStore(page.data, (data) => data.stockedIngredients),
    activePantryId: useStore(page.data, (data) => data.activePantryId),
    initialAvailabilityFilter: useKept(page, availability)[0],
    initialSearchText,
    initialSelectedIngredientId,
    initialCaptureAction,
    unfinished,
    onUnfinishedOpened: () => keepUnfinished(null),
    viewSelection: { focusedPantry: useKept(page, focusedPantry), layout: useKept(page, layout) },
    organizerSelection: { isOpen: useKept(page, organizerOpen), destinationId: useKept(page, destinationId) },
    viewMode: settings.pantryViewMode,
    hiddenPantryIds: settings.hiddenPantryIds,
    defaultStockPantryId: settings.defaultStockPantryId,
    cardDisplay: settings.pantryCardDisplay,
    showReadinessStatus: settings.pantryShowReadinessStatus,
    showSearch: settings.pantryShowSearch,
    showEnough: settings.pantryShowEnough,
    showLowStock: settings.pantryShowLowStock,
    showEmpty: settings.pantryShowEmpty,
    showCategoryFilters: settings.pantryShowCategoryFilters,
    useSoon: useSoonProps(page, useSoonPanel),
    costing: useCosting(page),
    onOpenKitchenManager: page.actions.openKitchenManager!,
    onScan: page.actions.scanProduct,
    onOpenProducts: page.actions.openSavedProducts,
    async onCostingPantryChange(pantryId, included) {
      const { includeCostingPantry } = await import("../prices/costingPantries");
      const { pantryProfiles } = page.data.getState();
      await page.updateSettings((now) => includeCostingPantry(pantryId, included, now, pantryProfiles));
    },
    onClearSelectionContext() {
      keepIngredientId("");
      keepSearchText("");
    },
    onInitialCaptureActionHandled: () => keepAction(null),
    onInitialCaptureCancelled: () => page.goBack(),
  };
}
