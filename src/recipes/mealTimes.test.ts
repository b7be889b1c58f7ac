import { expect, test } from "vitest";
import {
  MEAL_TIMES,
  type MealTime,
  recipeMatchesMealTime,
  scoreRecipeForMealTime,
  sortRecipesByMealTime,
} from "./mealTimes";
import { recipeIngredient, savedRecipe } from "./testing";

const recipe = (title: string, ...names: string[]) =>
  savedRecipe({ id: title, title, ingredients: names.map((name) => recipeIngredient({ name })) });

test.each<[ReturnType<typeof recipe>, Partial<Record<MealTime, number>>]>([
  [recipe("Chicken Curry", "chicken thighs", "rice", "tomato"), { dinner: 25 }],
  [recipe("Chicken Wrap", "chicken", "tortilla"), { lunch: 12, dinner: 10 }],
  [recipe("Eggs on Toast", "eggs", "bread"), { breakfast: 7, supper: 2 }],
  [recipe("Scones", "flour", "butter"), { dinner: 1 }],
  [recipe("Main course of tofu"), { dinner: 16 }],
  [recipe("Stir-fry"), { dinner: 6 }],
  [recipe("Granola bowl"), { breakfast: 8, lunch: 4, brunch: 3 }],
  [recipe("Carrot cake", "bread"), { "afternoon-tea": 9, snacktime: 2 }],
])("$0.title", (scored, expected) => {
  const scores = MEAL_TIMES.map((meal) => [meal, scoreRecipeForMealTime(scored, meal)] as const);
  expect(Object.fromEntries(scores.filter(([, score]) => score > 0))).toEqual(expected);
  expect(recipeMatchesMealTime(scored, "dinner")).toBe("dinner" in expected);
  expect(recipeMatchesMealTime(scored, "all")).toBe(true);
});

test("recipes stand by how well they suit the meal, then dinner, then as they came", () => {
  const recipes = ["Toast", "Scones", "Lemonade", "Curry", "Soup"].map((title) => recipe(title));
  const sort = (meal: MealTime | "all") => sortRecipesByMealTime(recipes, meal).map(({ title }) => title);
  expect(sort("lunch")).toEqual(["Soup", "Curry", "Scones", "Lemonade", "Toast"]);
  expect(sort("all")).toEqual(["Curry", "Scones", "Lemonade", "Toast", "Soup"]);
});
