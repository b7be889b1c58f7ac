/*
 * Checks the sorting, searching, readiness filter and neighbours of a recipe list against the same
 * three cards. The cards differ in the places where the rules have edges: accents, letter case,
 * blank ingredients, a negative serving count, an unreadable time and an unknown readiness. The
 * shared list starts in none of the title orders expected below, so a sort that did nothing would
 * fail.
 */
import { expect, test } from "vitest";
import type { FrameworkRecipe } from "../recipeCards";
import { recipeCard, recipeIngredient } from "../testing";
import { filterByReadiness, getRecipeListNeighbours, searchRecipes } from "./recipeList";
import { sortFrameworkRecipes } from "./recipeSorting";

const [flour, milk, blank] = ["Flour", "Milk", " "].map((name) => recipeIngredient({ name }));

/**
 * The unreadable updatedAt is measured as 0, which puts this card last under "recently-updated".
 */
const crepes = recipeCard(
  {
    id: "crepes",
    recipeRef: "#003",
    title: "Crêpes",
    category: "Dessert",
    servings: 2,
    timing: { cookMinutes: 20 },
    ingredients: [flour!, milk!],
    createdAt: "2026-03-01T08:00:00.000Z",
    updatedAt: "not a time",
  },
  { availabilityFilter: "two-away", missingCount: 2 },
);
const apples = recipeCard({
  id: "apples",
  recipeRef: "#010",
  title: "baked apples",
  category: "dessert",
  servings: 6,
  timing: { cookMinutes: 45 },
  ingredients: [flour!],
  createdAt: "2026-01-01T08:00:00.000Z",
});
/**
 * Three blank ingredients count as 0 and -1 servings as 0, so this card leads both of those rising
 * orders. Its missingCount of 0 is ignored because its readiness is unknown.
 */
const unknown = recipeCard(
  {
    id: "unknown",
    recipeRef: "#001",
    title: "Crepes",
    category: "Breakfast",
    servings: -1,
    ingredients: [blank!, blank!, blank!],
    createdAt: "2026-02-01T08:00:00.000Z",
  },
  { availabilityFilter: "all", missingCount: 0 },
);
const cards = [unknown, crepes, apples];

test.each([
  ["alphabetical", [apples, crepes, unknown]],
  ["an order of another release", [apples, crepes, unknown]],
  ["category", [unknown, apples, crepes]],
  ["ready-first", [apples, crepes, unknown]],
  ["missing-low-to-high", [apples, crepes, unknown]],
  ["missing-high-to-low", [unknown, crepes, apples]],
  ["ingredients-low-to-high", [unknown, apples, crepes]],
  ["ingredients-high-to-low", [crepes, apples, unknown]],
  ["recently-added", [crepes, unknown, apples]],
  ["recently-updated", [apples, unknown, crepes]],
  ["servings-low-to-high", [unknown, crepes, apples]],
  ["servings-high-to-low", [apples, crepes, unknown]],
  ["cook-time-low-to-high", [crepes, apples, unknown]],
  ["cook-time-high-to-low", [apples, crepes, unknown]],
])("recipes in the order %s", (order, expected) => {
  expect(namesOf(sortFrameworkRecipes(cards, order))).toEqual(namesOf(expected));
});

// Matches keep the order of the cards. Accents are dropped on both sides, so "êpes" also finds the
// plain "Crepes".
test.each([
  ["", cards],
  [" DESSERT ", [crepes, apples]],
  ["#010", [apples]],
  ["êpes", [unknown, crepes]],
  ["crepes", [unknown, crepes]],
])("a search for %j", (text, found) => {
  expect(namesOf(searchRecipes(cards, text))).toEqual(namesOf(found));
});

// "all" has two meanings here: on a card it says that the readiness is unknown, as a wanted filter
// it lets every card through.
test("a recipe whose readiness isn't known is ready for nothing", () => {
  expect(filterByReadiness(cards, "ready")).toEqual([apples]);
  expect(filterByReadiness(cards, "needs-review")).toEqual([unknown]);
  expect(filterByReadiness(cards, "all")).toEqual(cards);
});

// toEqual skips undefined properties, so the missing neighbour at either end needn't be listed.
test("the neighbours of a recipe end with the list", () => {
  expect(getRecipeListNeighbours(cards, "unknown")).toEqual({ selectedIndex: 0, nextId: "crepes" });
  expect(getRecipeListNeighbours(cards, "apples")).toEqual({ selectedIndex: 2, previousId: "crepes" });
  expect(getRecipeListNeighbours(cards, "gone")).toEqual({ selectedIndex: -1 });
});

function namesOf(recipes: readonly FrameworkRecipe[]): string[] {
  return recipes.map(({ id }) => id);
}
