import { expect, test } from "vitest";
import { findSeveralRecipes, takeRecipe } from "./severalRecipes";

const SOUP = "Tomato Soup\nServes 4\n800 g tomatoes\n1 onion\n500 ml stock\nFry the onion.\nAdd the rest and simmer.";
const SCONES = "Cheese Scones\nMakes 8\n225 g flour\n100 g cheddar\n150 ml milk\nMix the dough.\nBake for 12 minutes.";
const PIE = "Apple Pie\n\nIngredients\n6 apples\n2 tbsp sugar\n\nMethod\nPeel the apples.\nBake in the pastry.";

test.each<[string, string, readonly string[]]>([
  ["two recipes on one page", `${SOUP}\n\n${SCONES}`, ["Tomato Soup", "Cheese Scones"]],
  ["three with headings", `${PIE}\n\n${SOUP}\n\n${SCONES}`, ["Apple Pie", "Tomato Soup", "Cheese Scones"]],
  [
    "two below the name of their chapter",
    `Braai sides\n\nThree bean salad\n\n1 can green beans\n1 can butter beans\n1 onion\nMix the beans with the onion.\nServe the salad cold.\n\n${SCONES}`,
    ["Three bean salad", "Cheese Scones"],
  ],
  ["one", SOUP, []],
  ["a part with a list and a method", `${PIE}\n\nFor the filling\n200 g flour\n100 g butter\nRub them together.`, []],
  ["a part with a list alone", `${PIE.replace("\n\nMethod", "\n\nPastry\n200 g flour\n100 g butter\n\nMethod")}`, []],
  [
    "what the first recipe speaks of",
    `${SOUP}\nServe with herb croutons.\n\nHerb Croutons\n4 slices bread\n2 tbsp oil\nFry the bread.`,
    [],
  ],
  ["a title without a list", `${SOUP}\n\nMore About Soup\nSoup is good for you.`, []],
])("%s", (_name, text, titles) => {
  expect(findSeveralRecipes(text).map(({ title }) => title)).toEqual(titles);
});

test("one recipe is taken without anything of the other", () => {
  expect(takeRecipe(`${SOUP}\n\n${SCONES}`, "Cheese Scones")).toBe(SCONES);
  expect(takeRecipe(`${SOUP}\n\n${SCONES}`, "")).toBe(`${SOUP}\n\n${SCONES}`);
});
