import { expect, test } from "vitest";
import { countAvailabilityFilters, matchesAvailabilityFilter } from "./availability/availabilityFilters";
import type { IngredientAvailability } from "./availability/availabilityRecords";
import { mergeMissingIngredientLines, toMissingIngredientLine } from "./availability/missingLines";
import { calculateRecipeMatchSummary } from "./readiness";
import { pantryItem, recipeIngredient, recipeOf, savedRecipe } from "./testing";

const LINES = ["100 g butter", "100 g white sugar", "100 g plain flour", "100 ml milk", "100 g rice"];
const PANTRY = ["Butter", "White Sugar", "Flour", "Milk", "Rice"].map((name) => pantryItem(name, 100));

test.each([
  [0, "available", "ready", "Ready Now"],
  [1, "partial", "one-away", "Needs 1 Ingredient"],
  [2, "partial", "two-away", "Needs 2 Ingredients"],
  [3, "partial", "three-away", "Needs 3 Ingredients"],
  [4, "missing", "four-plus", "Needs 4+ Ingredients"],
  [5, "missing", "four-plus", "Needs 4+ Ingredients"],
])("%i ingredients away", (missingCount, availability, availabilityFilter, statusLabel) => {
  // What is missing from the pantry counts like what is used up.
  const pantry = PANTRY.slice(Math.floor(missingCount / 2)).map((item, at, { length }) =>
    at < length - Math.ceil(missingCount / 2) ? item : { ...item, quantity: 0 },
  );
  const summary = calculateRecipeMatchSummary(recipeOf(LINES), pantry);
  expect(summary).toMatchObject({ missingCount, availability, availabilityFilter, statusLabel });
  expect(summary.canMakeNow).toBe(missingCount === 0);
  expect(summary.matchPercentage).toBe(100 - 20 * missingCount);
});

test("a row that nobody can place asks for review before anything else", () => {
  const recipe = recipeOf([...LINES, "2 cups zyxwort"]);
  expect(calculateRecipeMatchSummary(recipe, PANTRY.slice(2))).toMatchObject({
    availability: "unknown",
    availabilityFilter: "all",
    statusLabel: "Needs Review",
    missingCount: 2,
    canMakeNow: false,
  });
});

test("recipes without named or required ingredients", () => {
  expect(
    calculateRecipeMatchSummary(savedRecipe({ ingredients: [recipeIngredient({ name: " " })] }), PANTRY),
  ).toMatchObject({ statusLabel: "Needs recipe text", hasStructuredIngredients: false, availabilityFilter: "all" });
  expect(calculateRecipeMatchSummary(recipeOf(["chopped mint, optional"]), [])).toMatchObject({
    statusLabel: "Ready Now",
    matchPercentage: 0,
  });
});

test("shopping hears of each ingredient once, with what is short of it", () => {
  const eggs = ["Egg", "Large Egg", "Egg Yolk"].map((name) => pantryItem(name, 0));
  const recipe = recipeOf(["2 eggs", "1 large egg", "1 egg yolk", "250 g plain flour", "1 tsp vanilla extract"]);
  const summary = calculateRecipeMatchSummary(recipe, [...eggs, pantryItem("Flour", 100)]);
  expect(summary.missingCount).toBe(3);
  expect(summary.partialIngredients).toMatchObject([
    {
      quantity: 150,
      unit: "g",
      originalQuantity: 250,
      originalUnit: "g",
      originalText: "250 g All-Purpose Flour",
    },
  ]);
  expect(summary.missingIngredients).toMatchObject([
    { name: "Egg", ingredientId: eggs[0]!.id, quantity: 4, unit: "each" },
    { name: "Vanilla Extract", unit: "ml" },
  ]);
});

const garlic = (requiredQuantity: number | string, requiredUnit: string): IngredientAvailability => ({
  recipeIngredientName: "Garlic",
  requiredQuantity,
  requiredUnit,
  part: "",
  pantryQuantity: 0,
  pantryUnit: "g",
  optional: false,
  notes: "crushed",
  sourceIndexes: [0],
  sourceComponents: [],
  ingredientRole: "primary",
  ingredientImportance: "important",
  ingredientImportanceConfidence: "low",
  ingredientImportanceReasons: [],
  substitutionCandidates: [],
  status: "incompatible-unit",
  confidence: "exact",
  matchReason: "Why.",
});

test("an amount that can't be weighed is left to the shopper", () => {
  const line = toMissingIngredientLine(garlic(2, "clove"));
  expect(line).toMatchObject({
    quantity: "",
    unit: "",
    originalQuantity: 2,
    originalUnit: "clove",
    originalText: "2 clove Garlic",
    notes: "crushed Why. Amount needs review.",
  });
  const twice = mergeMissingIngredientLines([line, toMissingIngredientLine(garlic(3, "slice"))]);
  expect(twice).toMatchObject([{ quantity: "", originalText: "2 clove Garlic; 3 slice Garlic" }]);
});

test.each([
  [1.5, 0.25, 1.75],
  ["2-3", 1, "2-3 + 1"],
  ["", 2, 2],
])("%j and %j to buy are %j", (first, second, together) => {
  const line = (quantity: number | string) => ({ name: "Jalapeño", quantity, unit: "g", optional: false, notes: "" });
  expect(
    mergeMissingIngredientLines([line(first), { ...line(second), name: "jalapeno", unit: "grams" }]),
  ).toMatchObject([{ name: "Jalapeño", quantity: together }]);
});

test("filters show and count the groups they name", () => {
  const groups = ["all", "ready", "two-away", "three-away", "four-plus", "four-plus"] as const;
  expect(countAvailabilityFilters(groups.map((availabilityFilter) => ({ availabilityFilter })))).toEqual({
    all: 6,
    ready: 1,
    "one-away": 0,
    "two-away": 1,
    "three-away": 1,
    "four-plus": 2,
    "more-than-two": 3,
  });
  expect(matchesAvailabilityFilter("all", "ready")).toBe(false);
});
