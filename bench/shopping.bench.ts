import { getCatalogueItems } from "../src/pantry/catalogueItems";
import type { PantryItem } from "../src/pantry/pantryRecords";
import { mergeShoppingItems } from "../src/shopping/mergeShoppingItems";
import { groupShoppingItems } from "../src/shopping/presentation";
import type { ShoppingListItem } from "../src/shopping/shoppingRecords";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "a recipe added to 100 rows and the list drawn, against 2,200 pantry items",
    unit: "× the same against 220",
    atMost: 2,
    run() {
      const catalogue = [...getCatalogueItems().values()];
      const [few, many] = [catalogue.slice(0, 220), catalogue.slice(0, 2200)];
      const rows = createRows(few);
      const time = (pantry: readonly PantryItem[]) =>
        processorTime(() => {
          for (let round = 0; round < 20; round += 1) rebuild(rows, pantry);
        }, 15);
      time(many);
      return time(many) / time(few);
    },
  },
];

/** As after every change of the pantry, which comes as a new list each time. */
function rebuild(rows: readonly ShoppingListItem[], pantryItems: readonly PantryItem[]): void {
  const pantry = [...pantryItems];
  const added = rows.slice(0, 10).map((row) => ({ ...row, sources: [createSource("new")] }));
  groupShoppingItems(mergeShoppingItems(rows, added, pantry), pantry);
}

/** Nine of ten come from recipes. The others were typed in, and half of those are no food. */
function createRows(items: readonly PantryItem[]): ShoppingListItem[] {
  return items.slice(0, 100).map(({ id, name, unit }, at) => ({
    id: `shop-${at}`,
    name: at % 20 > 0 ? name : `Batteries ${at}`,
    quantity: 300,
    unit,
    checked: false,
    notes: "",
    ...(at % 10 > 0 && { ingredientId: id, sources: [createSource(`recipe-${at % 12}`)] }),
  }));
}

const createSource = (recipeId: string) => ({
  recipeId,
  recipeRef: "#001",
  recipeTitle: recipeId,
  neededQuantity: 300,
  neededUnit: "g",
});
