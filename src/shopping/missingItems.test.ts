import { expect, test } from "vitest";
import { pantryItem, recipeOf } from "../recipes/testing";
import { listMissingShoppingItems } from "./missingItems";

test("what AI read with an earlier version brings no second amount to the list", () => {
  const bread = recipeOf(["200 g flour, sifted"], { servings: 4 });
  const ingredients = bread.ingredients.map((row) => ({ ...row, notes: row.sourceIngredientLine ?? "" }));
  expect(listMissingShoppingItems({ ...bread, ingredients }, [], 2)).toMatchObject([
    { quantity: 100, notes: "sifted" },
  ]);
});

test.each([
  [0, 2000],
  [500, 1500],
])("beside a bowl of rice that nobody can weigh, two kilos are bought as far as %i g don't do", (held, quantity) => {
  const stock = held > 0 ? [pantryItem("Rice", held)] : [];
  expect(listMissingShoppingItems(recipeOf(["1 bowl of rice", "2 kg rice"]), stock, 4)).toMatchObject([
    { name: "Rice", quantity, unit: "g" },
  ]);
});
