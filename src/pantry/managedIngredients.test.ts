import { expect, test } from "vitest";
import { pantryItem } from "../recipes/testing";
import {
  listAllIngredientRows,
  narrowIngredients,
  searchManagedIngredients,
  searchPantries,
} from "./managedIngredients";

const rows = listAllIngredientRows([
  pantryItem("Flour", 300, { minimumStock: 500 }),
  pantryItem("Sugar", 300, { minimumStock: 100 }),
]);
const all = { view: "all", category: "All", subCategory: "" } as const;
const named = (name: string) => rows.filter((row) => row.name === name);

test("what runs low is below the minimum that the household set, or gone", () => {
  const low = narrowIngredients(rows, { ...all, view: "low" }, () => false);
  expect(low).toContain(named("All-Purpose Flour")[0]);
  expect(low).not.toContain(named("White Sugar")[0]);
  expect(low).toContain(named("Apple")[0]);
});

test.each([
  ["white sugar", ["White Sugar"]],
  ["deep freeze", ["All-Purpose Flour", "White Sugar"]],
  ["wine cellar", []],
])("a search for '%s' in the pantry Deep freeze lists %j", (text, names) => {
  const held = [...named("All-Purpose Flour"), ...named("White Sugar")];
  expect(searchManagedIngredients(held, text, "Deep freeze").map(({ name }) => name)).toEqual(names);
});

test("the pantries on offer are those that a search names, with the one in view, else all", () => {
  const pantries = ["Pantry", "Freezer", "Cellar"].map((name) => ({ id: name, name }));
  const find = (text: string) => searchPantries(pantries, text, "Pantry").map(({ id }) => id);
  expect(find(" CELL")).toEqual(["Pantry", "Cellar"]);
  expect(find("flour")).toEqual(["Pantry", "Freezer", "Cellar"]);
});
