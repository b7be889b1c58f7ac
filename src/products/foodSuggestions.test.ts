import { expect, test } from "vitest";
import { suggestFoodsOfProduct } from "./foodSuggestions";

test.each([
  ["Sunny Bay Sardines", ["Sardine", "Canned Sardines"]],
  ["Apple Tree Butter", ["Butter", "Apple Butter"]],
  ["Pilchards in Tomato Sauce", ["Pilchards"]],
  ["Mint Toothpaste", []],
  ["Tastic", []],
  ["Original Taste", []],
  ["English Breakfast", []],
  ["Butterkeks", []],
  ["Iceberg", ["Iceberg Lettuce"]],
  ["Haribo Cherries", []],
  ["SEMI SKIMMED 4PT", ["Milk", "Almond Milk"]],
  ["CHKN BRST", ["Chicken Breast", "Crumbed Chicken Breast"]],
  ["HACKFLEISCH GEM.", []],
])("foods that are offered for %s", (name, offered) => {
  expect(suggestFoodsOfProduct(name, 2).map(({ ingredientName }) => ingredientName)).toEqual(offered);
});
