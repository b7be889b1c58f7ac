/*
 * Checks the order and the number of ingredients offered for typed text, against the real
 * catalogue. Suggestions are the same search cut to six.
 */
import { expect, test } from "vitest";
import { searchCatalogueIngredients, suggestCatalogueIngredients } from "./catalogueSuggestions";

const names = (suggestions: readonly { readonly ingredientName: string }[]) =>
  suggestions.map(({ ingredientName }) => ingredientName);

test.each([
  ["tomato", "Tomato"],
  ["a bit of the fresh tomatoes", "Tomato"],
  ["garbanzo beans", "Chickpeas"],
  ["cauliflo", "Cauliflower"],
  ["my own secret paprika mixture", "Paprika"],
  ["homemadepaprika", "Paprika"],
  ["ouma's mayonaise", "Mayonnaise"],
  ["raddishes", "Radish"],
])("%j is first taken for %s", (text, first) => {
  expect(names(suggestCatalogueIngredients(text))[0]).toBe(first);
});

// "Spice" as a whole word earns hundreds of points, less 50 for each other word of the name. "Ice"
// inside it earns only its word count, 1.
test("a name that a word only happens to hold, such as ice in spice, comes after all whole words", () => {
  expect(names(suggestCatalogueIngredients("Tannie's secret spice"))).toEqual(
    Array.from({ length: 6 }, () => expect.stringContaining("Spice")),
  );
});

test("a search lists every match, suggestions are six, and nothing is offered for no words", () => {
  const all = searchCatalogueIngredients("tomato");
  expect(all.length).toBeGreaterThan(6);
  expect(suggestCatalogueIngredients("tomato")).toEqual(all.slice(0, 6));
  // The limit is raised to at least 1, so 0 still gives the best match.
  expect(searchCatalogueIngredients("tomato", 0)).toEqual(all.slice(0, 1));
  // A lone dash leaves an empty key, which ends the search before any scoring.
  expect(searchCatalogueIngredients(" - ")).toEqual([]);
  expect(searchCatalogueIngredients("xqzzy")).toEqual([]);
});
