import { expect, test } from "vitest";
import {
  buildDisplayCategorySearchText,
  formatDisplayCategoryLabel,
  getDisplayCategory,
  listDisplayCategories,
  listDisplayCategoryPlacements,
  listDisplaySubcategories,
  matchesDisplayCategoryFilter,
  sortDisplayCategoryNames,
} from "./categories";

const almondMilk = { name: "Almond Milk", category: "Dairy & Eggs", subCategory: "Milk & Dairy" };
const soyMilk = { name: "Soy Milk" };

test.each([
  ["Almond Milk", "Dairy & Eggs", "Milk & Dairy", "Dairy, Eggs & Alternatives / Plant-Based Milk & Dairy Alternatives"],
  ["Full Cream Milk", "Dairy & Eggs", "Milk & Dairy", "Dairy, Eggs & Alternatives / Milk"],
  ["Milk Chocolate", "Dairy & Eggs", "Milk & Dairy", "Baking & Bakery / Chocolate & Cocoa"],
  ["Chilli Oil", "Oils, Sauces & Condiments", "Flavoured Oils", "Oils & Fats / Flavoured & Finishing Oils"],
  ["Ranch", "Oils, Sauces & Condiments", "Salad Dressings", "Sauces, Condiments & Spreads / Dressings & Vinaigrettes"],
  [
    "Achiote Paste",
    "Oils, Sauces & Condiments",
    "Pastes",
    "Sauces, Condiments & Spreads / Curry, Chilli & Cooking Pastes",
  ],
  [
    "Tahini",
    "Oils, Sauces & Condiments",
    "Nut & Seed Pastes",
    "Sauces, Condiments & Spreads / Nut & Seed Butters & Pastes",
  ],
  ["Penne", "Pasta", "Pasta & Noodles", "Pasta & Noodles / Pasta Shapes"],
  ["Penne", "Pasta", "pasta & noodles", "Pasta & Noodles / pasta & noodles"],
  ["Lasagne Sheets", "Pasta", "Pasta & Noodles", "Pasta & Noodles / Sheets, Tubes & Wrappers"],
  ["Basmati Rice", "Rice", "Rice", "Rice / Specialty & Aromatic Rice"],
  ["White Rice", "Rice", "Rice", "Rice / Everyday Rice"],
  ["Golden Delicious", "Fresh Produce", "Apples", "Fruit / Apples & Pears"],
  ["Basil", "Fresh Produce", "Herbs & Aromatics", "Herbs / Fresh & Dried Herbs"],
  ["Jalapeño", "Fresh Produce", "Chillies", "Vegetables / Peppers & Chillies"],
  ["Stock Cube", "Spices & Seasonings", "Stock & Bouillon", "Stocks, Broths & Soup Bases / Stocks & Broths"],
  ["Gravy Powder", "Spices & Seasonings", "Gravy & Sauce Mixes", "Stocks, Broths & Soup Bases / Gravy & Sauce Mixes"],
  ["Muffin", "Baking & Bakery", "Bakery Items", "Baking & Bakery / Bakery Items"],
  ["Rye Loaf", "Bakery", "Bread & Flatbread", "Baking & Bakery / Breads, Rolls & Buns"],
  ["Peas", "Frozen Foods", undefined, "Frozen Foods"],
  ["Bin Bags", " Household Extras ", "Misc", "Household Extras / Misc"],
  ["Fond", "stocks, broths & soup bases", "Gravy", "stocks, broths & soup bases / Gravy"],
  ["Soy Milk", "", "Milk & Dairy", ""],
])("%s of %s, %s stands in %s", (name, category, subCategory, label) => {
  expect(formatDisplayCategoryLabel({ name, category, subCategory })).toBe(label);
});

test("an item is listed at home first and then wherever people look for it, each place once", () => {
  const places = (item: Parameters<typeof listDisplayCategoryPlacements>[0]) =>
    listDisplayCategoryPlacements(item).map(({ category, subCategory }) => `${category} / ${subCategory}`);
  expect(places({ name: "Ramen Broth", category: "Prepared Foods" })).toEqual([
    "Stocks, Broths & Soup Bases / Stocks & Broths",
    "Asian Ingredients / Noodles & Ramen",
    "Asian Ingredients / Stocks, Broths & Cooking Wines",
    "Pasta & Noodles / Noodles & Ramen",
  ]);
  expect(places({ name: "Udon Noodles", category: "Pasta", subCategory: "Noodles" })).toEqual([
    "Pasta & Noodles / Noodles & Ramen",
    "Asian Ingredients / Noodles & Ramen",
  ]);
  expect(getDisplayCategory(soyMilk)).toBeUndefined();
  expect(places(soyMilk)).toEqual(["Asian Ingredients / Soy Products & Tofu", "Beverages / Plant-Based Drinks"]);
});

test("listings name every category once, All first", () => {
  const items = [almondMilk, soyMilk, { name: "Éclairs", category: "écume" }, { name: "Zest", category: "Eden" }];
  expect(listDisplayCategories(items)).toEqual([
    "All",
    "Asian Ingredients",
    "Beverages",
    "Dairy, Eggs & Alternatives",
    "écume",
    "Eden",
  ]);
  expect(listDisplayCategories([soyMilk], false)).toEqual(["Asian Ingredients", "Beverages"]);
  expect(listDisplaySubcategories(items, " Beverages ")).toEqual(["Plant-Based Drinks"]);
  expect(listDisplaySubcategories(items, "All")).toEqual([
    "Plant-Based Drinks",
    "Plant-Based Milk & Dairy Alternatives",
    "Soy Products & Tofu",
  ]);
  expect(sortDisplayCategoryNames(["Aal", "beta", " ALL ", "Álpha"])).toEqual([" ALL ", "Aal", "Álpha", "beta"]);
});

test.each([
  ["All", "", true],
  ["", " ", true],
  ["Beverages", "", true],
  ["Beverages", "Plant-Based Drinks", true],
  ["All", "Plant-Based Drinks", true],
  ["Beverages", "Plant-Based Milk & Dairy Alternatives", false],
  ["beverages", "", false],
])("almond milk passes the filter %j, %j: %s", (category, subCategory, passes) => {
  expect(matchesDisplayCategoryFilter(almondMilk, category, subCategory)).toBe(passes);
});

test("searches find an item by the names of all its places", () => {
  expect(buildDisplayCategorySearchText(almondMilk)).toBe(
    "dairy, eggs & alternatives plant-based milk & dairy alternatives beverages plant-based drinks",
  );
  expect(matchesDisplayCategoryFilter({ name: "Salt" }, "All", "")).toBe(true);
});
