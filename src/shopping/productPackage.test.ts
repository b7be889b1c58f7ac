import { expect, test } from "vitest";
import { savedProduct } from "../products/testing";
import { pantryItem } from "../recipes/testing";
import { STORAGE_KEYS } from "../storage/keys";
import { writeStoredValue } from "../storage/storedValues";
import { installDeviceStore } from "../testing/deviceStore";
import { groupShoppingItems } from "./presentation";
import { readShoppingItems } from "./shoppingList";
import { sendPantryPackageToShop } from "./shoppingOperations";

test("one brand's bag sent twice is one row of two bags, and another brand's is a row of its own", () => {
  installDeviceStore();
  const flour = pantryItem("Flour", 0);
  const products = ["Bakpro", "Snowflake"].map((name) => savedProduct(name, { ingredientId: flour.id }));
  writeStoredValue(STORAGE_KEYS.productCatalogue, products);
  const send = (productGroupId: string) =>
    sendPantryPackageToShop(flour, { size: 500, unit: "g", label: "bag" }, [flour], { productGroupId });
  for (const brand of ["Bakpro", "Bakpro", "Snowflake"]) send(brand);
  const rows = [
    { quantity: 1000, packageCount: 2, shoppingNeededLabel: "Needed: 2 bags / 1 kg", capture: { packageCount: 2 } },
    { quantity: 500, packageCount: 1, shoppingNeededLabel: "Needed: 1 bag / 500 g" },
  ];
  expect(readShoppingItems().value).toMatchObject(rows);
  const [group] = groupShoppingItems(readShoppingItems().value, [flour]);
  expect(group?.items.map(({ note }) => note)).toEqual(["Bakpro", "Snowflake"]);
  // Whatever else joins the list leaves them as they are.
  sendPantryPackageToShop(flour, { size: 250, unit: "g", label: "" }, [flour]);
  expect(readShoppingItems().value).toMatchObject([...rows, { quantity: 250 }]);
  expect(() => send("Unknown")).toThrow("Save this product before adding its package to Shop.");
});
