import type { SavedRecipe } from "../recipes/recipeRecords";
import type { PagePart } from "../shell/pagePart";
import { STORAGE_KEYS } from "../storage/keys";
import { readShoppingItems } from "./shoppingList";
import type { ShoppingListItem } from "./shoppingRecords";

declare module "../shell/pagePart" {
  interface LocalRecords {
    readonly shoppingItems: readonly ShoppingListItem[];
    /** The stored list can't be read. It stays as it is, and nothing can be added. */
    readonly shoppingUnreadable: boolean;
  }
  interface PageActions {
    /**
     * Puts what the recipe lacks on the shopping list and opens Shop. Answers with what to tell the user: an empty text
     * once Shop is open. Throws when the list can't be changed.
     */
    addMissingToShopping(recipe: SavedRecipe, servings: number): Promise<string>;
  }
}

export const shoppingPart: PagePart = {
  records: [
    {
      empty: { shoppingItems: [], shoppingUnreadable: false },
      keys: [STORAGE_KEYS.shoppingItems],
      // Whoever opens the app in the shop sees the list at once.
      when: "start",
      load: async () => ({ default: readShoppingRecords }),
    },
  ],
};

function readShoppingRecords() {
  const { value, status } = readShoppingItems();
  return { shoppingItems: value, shoppingUnreadable: status === "malformed" };
}
