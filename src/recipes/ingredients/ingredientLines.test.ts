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
  const eggs = recipeIngredient({ name: "eggs", quantity: 2, unit: "each" });
  expect(formatRecipeIngredientLine(eggs, "metric")).toBe("2 eggs");
});

test("a part of the recipe starts at its first row, and again after a row without one", () => {
  const rows = ["Sauce ", "Sauce", undefined, "Sauce"].map((component) => ({ ...flour, component, scaled: 5 }));
  const lines = formatRecipeIngredientRows(rows, "metric", ({ scaled }) => scaled);
  expect(lines.map(({ startsComponent }) => startsComponent)).toEqual([true, false, false, true]);
  expect(lines[1]).toMatchObject({ amount: "5 gram", text: "5 gram Flour (optional; sifted)", component: "Sauce" });
});
