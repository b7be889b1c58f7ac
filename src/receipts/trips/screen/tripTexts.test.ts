import { expect, test } from "vitest";
import type { ShoppingListItem } from "../../../shopping/shoppingRecords";
import type { ShoppingTrip } from "../../../shopping/tripRecords";
import type { AutomaticShoppingTrip } from "../../receiptRecords";
import { viewTrip } from "../tripLines";
import { describeTripRecipes, nameTrip } from "./tripTexts";

const beans = { itemName: "Baked Beans", ingredientId: "ING-1", capture: { originalProductName: "Koo Baked Beans" } };
const asked = { recipeRef: "#001", neededQuantity: 1, neededUnit: "g" };
const row = (recipeId: string, recipeTitle: string) => ({
  ...{ id: recipeId, name: "Beans", ingredientId: "ING-1", quantity: 1, unit: "g", checked: true, notes: "" },
  sources: [{ ...asked, recipeId, recipeTitle }],
});

test.each<[Partial<ShoppingTrip>, ShoppingListItem[], string, string]>([
  [{ shopName: "Spar" }, [row("chilli", "Chilli")], "Spar", "Recipes: #001 Chilli"],
  [{}, [row("low-stock", "Low Stock")], "Koo Baked Beans", "Manual items"],
  [{ items: [beans, beans] }, [], "Shop not selected", "Manual items"],
])(
  "a trip is known by its shop or its only product, and by recipes alone: %#",
  (fields, shoppingItems, name, recipes) => {
    const trip = { id: "trip", purchaseDateTime: "2027-01-02T10:00:00.000Z", items: [beans], ...fields };
    const task = { items: [], captures: [], shoppingItems } as unknown as AutomaticShoppingTrip;
    const viewed = viewTrip(trip, task, []);
    expect([nameTrip(viewed), describeTripRecipes(viewed.lines)]).toEqual([name, recipes]);
  },
);
