import { useStore } from "zustand";
import { withoutSharedPage } from "../import/sharedPage";
import { markExcludedItems } from "../pantry/excludedItems";
import type { PlannedRecipeLink } from "../plans/planRecords";
import { useCosting } from "../prices/costing";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { useExclusions } from "../recipes/screen/useExclusions";
import { formatRecipeTitleWithReference } from "../recipes/vault/recipeReferences";
import { type KeptValue, useKept } from "../shell/kept";
import { isAndroidApp } from "../shell/native/installedApp";
import { type Page, type PagePart, screenPart } from "../shell/pagePart";
import { assertDataEpochCurrent, readDataEpoch } from "../storage/dataEpoch";
import { STORAGE_KEYS } from "../storage/keys";
import { withStoredData } from "../storage/withStoredData";
import type { ShopScreenProps } from "./screen/ShopScreen";
import { readSharedProduct, type SharedProduct } from "./sharedProduct";
import { readShoppingItems } from "./shoppingList";
import type { ShoppingListItem } from "./shoppingRecords";
import type { SavedShop } from "./shopRecords";

declare module "../shell/pagePart" {
  interface LocalRecords {
    readonly shoppingItems: readonly ShoppingListItem[];
    /** The stored list can't be read. It stays as it is, and nothing can be added. */
    readonly shoppingUnreadable: boolean;
    /** The shops by name. */
    readonly savedShops: readonly SavedShop[];
    /** The shop that this device has chosen; empty for none. */
    readonly activeShopId: string;
    /** The stored shops can't be read. They stay as they are, and none can be changed. */
    readonly shopsUnreadable: boolean;
  }
  interface PageActions {
    /**
     * Puts what the recipe lacks on the shopping list and opens Shop. Answers with what to tell the user: an empty text
     * once Shop is open. Throws when the list can't be changed.
     */
    addMissingToShopping(recipe: SavedRecipe, servings: number, planning?: PlannedRecipeLink): Promise<string>;
    /** Opens Shop with the form that links a shared product to an ingredient. The page's query names the product. */
    linkSharedProduct(query: string): void;
  }
}

const search: KeptValue<string> = { initial: "" };
const collapsedGroups: KeptValue<ReadonlySet<string>> = { initial: new Set() };
/** The heading under which Shop shows what was just sent to it. */
const sentGroup: KeptValue<string> = { initial: "", resetBy: "any" };
/** A product's page that was shared with the app, until it is linked or put away. */
const sharedProduct: KeptValue<SharedProduct | null> = { initial: null };

export const shoppingPart: PagePart = {
  records: [
    {
      empty: { shoppingItems: [], shoppingUnreadable: false },
      keys: [STORAGE_KEYS.shoppingItems],
      // Whoever opens the app in the shop sees the list at once.
      when: "start",
      load: async () => ({ default: readShoppingRecords }),
    },
    {
      empty: { savedShops: [], activeShopId: "", shopsUnreadable: false },
      keys: [STORAGE_KEYS.savedShops, STORAGE_KEYS.activeShopId],
      when: "idle",
      load: () => import("./startupShops"),
    },
  ],
  screens: [
    screenPart({
      id: "shop",
      load: () => import("./screen/ShopScreen"),
      useProps: useShopScreen,
      // Without the pantry nobody knows what to buy for a need.
      needs: ["pantryItems", "savedShops"],
    }),
  ],
  services: [{ from: "startup", load: async () => ({ default: takeUpSharedProduct }) }],
  settings: () => import("./screen/settings/settingRows"),
  actions: (page) => ({
    async addMissingToShopping(recipe, servings, planning) {
      const { recipePantryItems, settings, plans } = page.data.getState();
      const plan = planning && plans.find(({ id }) => id === planning.occasionId);
      const stock = markExcludedItems(recipePantryItems, plan?.excludedIngredientIds);
      const { activeScreen } = page.route.getState();
      const epoch = readDataEpoch();
      const { addMissingIngredientsToShoppingList, addPlannedRecipeMissingIngredientsToShoppingList } = await import(
        "./shoppingOperations"
      );
      const { addedCount, skippedDuplicateCount } = await withStoredData(() => {
        assertDataEpochCurrent(epoch);
        const request = [recipe, stock, servings, settings.unitSystem] as const;
        return planning
          ? addPlannedRecipeMissingIngredientsToShoppingList(...request, planning)
          : addMissingIngredientsToShoppingList(...request);
      });
      if (planning && addedCount === 0 && skippedDuplicateCount > 0) {
        return "The missing ingredients are already on your shopping list.";
      }
      if (addedCount + skippedDuplicateCount === 0) return "There are no missing ingredients to add.";
      // Whoever has moved on meanwhile stays there.
      if (page.route.getState().activeScreen !== activeScreen) return "";
      const heading = formatRecipeTitleWithReference(recipe);
      page.kept.set(sentGroup, heading);
      page.kept.set(search, "");
      page.kept.set(collapsedGroups, new Set([...page.kept.get(collapsedGroups)].filter((group) => group !== heading)));
      page.navigateToScreen("shop");
      return "";
    },
    linkSharedProduct(query) {
      page.navigateToScreen("shop", { mode: "destination" });
      // A reload finds the product there again.
      history.replaceState(history.state, "", location.pathname + query);
      takeUpSharedProduct(page);
    },
  }),
  backup: () => import("./backup"),
};

function readShoppingRecords() {
  const { value, status } = readShoppingItems();
  return { shoppingItems: value, shoppingUnreadable: status === "malformed" };
}

function takeUpSharedProduct(page: Page): undefined {
  const product = readSharedProduct(location.search);
  if (product) page.kept.set(sharedProduct, product);
}

function useShopScreen(page: Page): ShopScreenProps {
  const [product, keepProduct] = useKept(page, sharedProduct);
  const [sent, keepSent] = useKept(page, sentGroup);
  return {
    shoppingItems: useStore(page.data, (data) => data.shoppingItems),
    shoppingUnreadable: useStore(page.data, (data) => data.shoppingUnreadable),
    pantryItems: useStore(page.data, (data) => data.pantryItems),
    pantryProfiles: useStore(page.data, (data) => data.pantryProfiles),
    stockedIngredients: useStore(page.data, (data) => data.stockedIngredients),
    costing: useCosting(page),
    savedShops: useStore(page.data, (data) => data.savedShops),
    activeShopId: useStore(page.data, (data) => data.activeShopId),
    shopsUnreadable: useStore(page.data, (data) => data.shopsUnreadable),
    exclusions: useExclusions(page),
    plans: useStore(page.data, (data) => data.plans),
    showLowStock: useStore(page.data, (data) => data.settings.shopShowLowStock),
    showSupplies: useStore(page.data, (data) => data.settings.shopShowSupplies),
    showAddItem: useStore(page.data, (data) => data.settings.shopShowAddItem),
    showSearch: useStore(page.data, (data) => data.settings.shopShowSearch),
    viewSelection: { search: useKept(page, search), collapsedGroups: useKept(page, collapsedGroups) },
    sentGroup: sent,
    onSentGroupShown: () => keepSent(""),
    sharedProduct: product,
    onSharedProductClosed() {
      keepProduct(null);
      history.replaceState(history.state, "", withoutSharedPage(location));
    },
    onOpenRecipes: () => page.navigateToScreen("recipes"),
    onPurchased: page.actions.scanTillSlip,
    page,
    hasDelivery: isAndroidApp(),
    onReturn: () => page.navigateToScreen("shop"),
  };
}
