import { expect, test } from "vitest";
import { recipeIngredient } from "../testing";
import { formatRecipeIngredientLine, formatRecipeIngredientRows } from "./ingredientLines";

const flour = recipeIngredient({ quantity: 200, unit: "gram", optional: true, notes: "sifted" });

test("a row reads as a line: its amount, its name, then what is to know", () => {
  expect(formatRecipeIngredientLine(flour, "metric")).toBe("200 gram Flour (optional; sifted)");
  expect(formatRecipeIngredientLine(flour, "metric", { quantity: 300, includeOptionalLabel: false })).toBe(
    "300 gram Flour (sifted)",
  );
  expect(formatRecipeIngredientLine({ ...flour, displayName: "Cake Flour", quantity: "" }, "metric")).toBe(
    "Cake Flour (optional; sifted)",
  );
});

test.each([
  [{ name: "eggs", quantity: 2, unit: "each" }, "2 eggs"],
  [{ name: "Onion", quantity: 2, unit: "" }, "220 gram Onion (2)"],
  [{ name: "Onion", quantity: 1.5, unit: "", notes: "sliced" }, "165 gram Onion (1½; sliced)"],
  [{ name: "Garlic", quantity: 0.5, unit: "clove" }, "2 gram Garlic (½ clove)"],
  [{ name: "Garlic", quantity: 2, unit: "clove" }, "6 gram Garlic (2 cloves)"],
])("what is counted in the recipe keeps its count beside the weight: %j", (row, line) => {
  expect(formatRecipeIngredientLine(recipeIngredient(row), "metric")).toBe(line);
});

test("a part of the recipe starts at its first row, and again after a row without one", () => {
  const rows = ["Sauce ", "Sauce", undefined, "Sauce"].map((component) => ({ ...flour, component, scaled: 5 }));
  const lines = formatRecipeIngredientRows(rows, "metric", ({ scaled }) => scaled);
  expect(lines.map(({ startsComponent }) => startsComponent)).toEqual([true, false, false, true]);
  expect(lines[1]).toMatchObject({ amount: "5 gram", text: "5 gram Flour (optional; sifted)", component: "Sauce" });
});
