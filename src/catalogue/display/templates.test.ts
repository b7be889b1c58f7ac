/*
 * Checks how catalogue templates become pantry items, how much test stock an item gets and which
 * items count as the household's own. Single items are built from an id, which is resolved to a
 * template before the template is copied into an item. The whole-catalogue builders map the table
 * instead, and the stocked one adds quantities to the empty items. The tests read the real
 * catalogue tables, so a change to a row named here can fail them without any change to the code.
 */
import { expect, test } from "vitest";
import { compareCodeUnits } from "../../base/order";
import { CONNECTED_MIL_PANTRY_CATALOG } from "../catalogueTables";
import {
  connectedMilTemplateToPantryItem,
  createConnectedMilPantryItem,
  createReasonablyStockedConnectedMilPantryCatalog,
  createZeroQuantityConnectedMilPantryCatalog,
  findPantryTemplate,
  getReasonableConnectedMilTestStock,
  isCustomPantryIngredient,
} from "./templates";

/**
 * Passed in as the clock, since the builders otherwise stamp createdAt and updatedAt with the
 * current time.
 */
const NOW = "2027-01-01T08:00:00.000Z";

test("an ingredient becomes an empty pantry item with its packages", () => {
  // toEqual skips undefined properties, so purchaseRule and alwaysInStock may be undefined here
  // although they are not listed.
  expect(createConnectedMilPantryItem("ING-000332", NOW)).toEqual({
    id: "ING-000332",
    name: "Coconut Milk",
    category: "Oils, Sauces & Condiments",
    subCategory: "Coconut Products",
    quantity: 0,
    unit: "ml",
    unitSystem: "metric",
    package: "can",
    size: 400,
    storageLocation: "pantry",
    state: "packaged",
    defaultPantryUnit: "ml",
    defaultPurchaseUnit: "ml",
    preferredDisplayUnit: "ml",
    unitType: "volume",
    commonPurchaseSize: 400,
    commonPurchaseUnit: "ml",
    packageLabel: "can",
    packageSizes: [
      { id: "ING-000332-pkg-1", size: 400, unit: "ml", label: "can", active: true },
      { id: "ING-000332-pkg-2", size: 1, unit: "litre", label: "carton", active: true },
    ],
    roundShoppingToPackageSize: true,
    notes: "",
    createdAt: NOW,
    updatedAt: NOW,
  });
});

// Rounding needs both a missing purchase rule and at least one package. Chicken Nuggets have a
// rule, so their 500 is not rounded to; Beef Broth has no rule but no packages either, and its
// size falls back to 0.
test.each([
  ["ING-000035", "Apple", "loose-by-weight", false, 1],
  ["ING-000057", "Baby Gem Lettuce", "loose-by-weight", false, 0],
  ["ING-002104", "Chicken Nuggets", "variable-weight-pack", false, 500],
  ["ING-000001", "00 Flour", undefined, true, 500],
  ["ING-000087", "Beef Broth", undefined, false, 0],
])("%s, %s, is bought by the rule %s and rounded to packages: %s", (id, name, method, isRounded, size) => {
  const item = createConnectedMilPantryItem(id)!;
  expect(item).toMatchObject({ name, size, roundShoppingToPackageSize: isRounded });
  expect(item.purchaseRule).toEqual(method && { method, retailUnit: "g", priceBasisUnit: "kg" });
});

test("a flag that the template leaves open stays open", () => {
  const template = findPantryTemplate("ING-000035")!;
  const flags = [undefined, false, true];
  // Undefined must not turn into false, because an absent flag leaves the decision to the
  // ingredient's own default.
  expect(
    flags.map(
      (flag) => connectedMilTemplateToPantryItem({ ...template, defaultAlwaysInStock: flag }, NOW).alwaysInStock,
    ),
  ).toEqual(flags);
});

test("only ids of the catalogue have an item, retired ones that of their successor", () => {
  expect(createConnectedMilPantryItem("ING-001603")?.id).toBe("ING-001257");
  // Ids are case-sensitive, and "constructor" would be found if the templates were looked up in a
  // plain object instead of a Map.
  for (const id of ["ing-000035", "pantry-custom-1", "constructor", ""]) {
    expect(createConnectedMilPantryItem(id)).toBeUndefined();
  }
});

test("the whole catalogue stands in its table's order, and changing an item never changes the table", () => {
  const items = createZeroQuantityConnectedMilPantryCatalog(NOW);
  expect(items.map((item) => item.id)).toEqual(CONNECTED_MIL_PANTRY_CATALOG.map((template) => template.id));
  expect(items[0]!.name).toBe("00 Flour");
  const names = items.map((item) => item.name.normalize("NFD").replace(/\p{M}/gu, "").toLowerCase());
  // The copy matters: sort works in place, so sorting names itself would compare the array with
  // itself and pass in any order.
  expect(names).toEqual([...names].sort(compareCodeUnits));
  // Object.assign gets past the readonly types. The template keeps its 500 because each package
  // size is copied into the item.
  Object.assign(items[0]!.packageSizes[0]!, { size: 7 });
  expect(findPantryTemplate("ING-000001")!.packageSizes[0]!.size).toBe(500);

  const stocked = createReasonablyStockedConnectedMilPantryCatalog(NOW);
  expect(stocked.find((item) => item.id === "ING-000001")).toMatchObject({ quantity: 5000, minimumStock: 250 });
});

// Several rows fit more than one pattern and so pin the order of the stock table. "Fresh & Dried
// Herbs" gets 250 because herbs stand before fresh, and "Canned Vegetables" gets 1500 because
// vegetables stand before canned. A piece is neither "each" nor a volume, so meat in pieces takes
// 3000 from the mass rows.
test.each([
  ["g", "Herbs", "Fresh & Dried Herbs", 250],
  ["g", "Vegetables", "Squash & Gourds", 1500],
  ["g", "Canned, Jarred & Preserved", "Jams & Preserves", 1600],
  ["g", "Canned, Jarred & Preserved", "Canned Vegetables", 1500],
  ["g", "Pulses & Legumes", "Beans", 5000],
  ["g", "Dairy & Eggs", "Cheese", 1000],
  ["g", "Seafood", "Shellfish & Molluscs", 3000],
  ["g", "Prepared Foods", "Frozen Desserts", 2000],
  ["g", "Oils, Sauces & Condiments", "Pasta Sauces", 5000],
  ["g", "Spices & Seasonings", "Spices", 250],
  ["ml", "Dairy & Eggs", "Milk & Dairy", 2000],
  ["litre", "Oils, Sauces & Condiments", "Vinegars & Acids", 1000],
  ["ml", "Meat", "Beef", 1500],
  ["each", "Dairy & Eggs", "", 30],
  ["each", "Bakery", "", 12],
  ["piece", "Meat", "", 3000],
])("test stock in %s of %s, %s is %d", (unit, category, subCategory, quantity) => {
  // The default pantry unit wins over the unit: if "each" were used, herbs in grams would get 12
  // instead of 250.
  expect(getReasonableConnectedMilTestStock({ defaultPantryUnit: unit, unit: "each", category, subCategory })).toBe(
    quantity,
  );
  expect(getReasonableConnectedMilTestStock({ defaultPantryUnit: "", unit, category, subCategory })).toBe(quantity);
});

// The id prefix is case-sensitive and must stand at the start, while categories are trimmed,
// lower-cased and compared whole.
test.each([
  [{ id: "pantry-custom-1" }, true],
  [{ id: "ING-000001", category: " CUSTOM " }, true],
  [{ id: "x", category: "Custom Ingredients" }, true],
  [{ id: "x", subCategory: "User Added" }, true],
  [{ id: "x", category: "Custom Ingredient" }, false],
  [{ id: "Pantry-custom-1" }, false],
  [{ id: "my-pantry-custom-1" }, false],
])("%j was added by the household: %s", (item, isCustom) => {
  expect(isCustomPantryIngredient(item)).toBe(isCustom);
});
