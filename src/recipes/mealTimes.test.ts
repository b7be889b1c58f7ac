import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  MEAL_TIMES,
  type MealTime,
  recipeMatchesMealTime,
  scoreRecipeForMealTime,
  sortRecipesByMealTime,
} from "./mealTimes";
import { recipeIngredient, savedRecipe } from "./testing";
import { followToday } from "./today";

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

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

test("the date turns at midnight, also after a day of 23 or 25 hours, and when the page is seen again", () => {
  vi.stubEnv("TZ", "Europe/London");
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", Object.assign(new EventTarget(), { visibilityState: "visible" }));
  for (const [morning, days] of [
    ["2027-03-28T08:00:00", ["2027-03-28", "2027-03-29", "2027-03-30"]],
    ["2027-10-31T00:30:00", ["2027-10-31", "2027-11-01", "2027-11-02"]],
  ] as const) {
    vi.setSystemTime(new Date(morning));
    const told: string[] = [];
    const stop = followToday((day) => told.push(day));
    const untilMidnight = new Date(`${days[1]}T00:00:00`).getTime() - Date.now();
    vi.advanceTimersByTime(untilMidnight);
    expect(told).toEqual([days[0]]);
    vi.advanceTimersByTime(50);
    expect(told).toEqual(days.slice(0, 2));
    // The device slept over the next midnight.
    vi.setSystemTime(new Date(`${days[2]}T07:00:00`));
    document.dispatchEvent(new Event("visibilitychange"));
    expect(told).toEqual(days);
    stop();
    expect(vi.getTimerCount()).toBe(0);
  }
});
