import { expect, test } from "vitest";
import type { RecipeIngredient } from "../recipeRecords";
import { recipeIngredient } from "../testing";
import { typeIngredientName, typeIngredientQuantity } from "./typedAmounts";

const empty = recipeIngredient({ name: "" });
const fields = ({ quantity, unit, name }: RecipeIngredient) => [quantity, unit, name];

test.each([
  ["500g mince", [500, "g", "mince"]],
  ["2 eggs", [2, "", "eggs"]],
  ["1 1/2 cups of Ouma's flour", ["1 1/2", "cups", "Ouma's flour"]],
  ["½ cup sugar", ["1/2", "cup", "sugar"]],
  ["a pinch of salt", [1, "pinch", "salt"]],
  ["3-4 chillies", ["3-4", "", "chillies"]],
  ["a dozen eggs", [12, "", "eggs"]],
  ["some cheese", ["some", "", "cheese"]],
  ["2 T sugar", [2, "T", "sugar"]],
  ["2 t", [2, "", "t"]],
  ["500g", [500, "g", ""]],
  // Names with a number, and amounts that two fields can't say.
  ["00 flour", ["", "", "00 flour"]],
  ["2 minute noodles", ["", "", "2 minute noodles"]],
  ["7up", ["", "", "7up"]],
  ["a la king sauce", ["", "", "a la king sauce"]],
  ["2 x 400g tins beans", ["", "", "2 x 400g tins beans"]],
  ["salt", ["", "", "salt"]],
])("%j typed as a name", (text, row) => {
  expect(fields(typeIngredientName(empty, text))).toEqual(row);
});

test.each([
  ["500g", [500, "g", ""]],
  ["2 eggs", [2, "", "eggs"]],
  ["1 1/", ["1 1/", "", ""]],
  ["1/2", ["1/2", "", ""]],
  ["a little", ["a little", "", ""]],
  ["handful", ["handful", "", ""]],
  ["two eggs", [2, "", "eggs"]],
  ["five spice powder", ["", "", "five spice powder"]],
  ["salt and pepper to taste", ["", "", "salt and pepper to taste"]],
  ["handful of parsley", ["", "", "handful of parsley"]],
])("%j typed as a quantity", (text, row) => {
  expect(fields(typeIngredientQuantity(empty, text))).toEqual(row);
});

test("what the row has already stays: only empty fields take anything up", () => {
  const flour = recipeIngredient({ quantity: 2, unit: "cup" });
  expect(fields(typeIngredientName(flour, "2 rusks"))).toEqual([2, "cup", "2 rusks"]);
  expect(fields(typeIngredientQuantity(flour, "3 g"))).toEqual(["3 g", "cup", "Flour"]);
  expect(fields(typeIngredientQuantity({ ...flour, unit: "" }, "3 eggs"))).toEqual(["3 eggs", "", "Flour"]);
  expect(typeIngredientName(empty, "2 eggs")).toMatchObject({ canonicalName: "Egg", userEditedQuantity: true });
});
