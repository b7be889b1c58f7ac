import { expect, test } from "vitest";
import { formatRecipeServingsLabel, scaleQuantityForServings, scaleRecipeForServings } from "./servings";
import { recipeIngredient, savedRecipe } from "./testing";

test.each([
  ["1/2", 0.5, 0.25],
  ["1 ½", 2, 3],
  ["1½", 1, 1.5],
  ["⅓", 1, 0.333],
  [2.5, 2, 5],
  ["2-3", 2, "2-3"],
  ["a pinch", 2, "a pinch"],
  ["", 2, ""],
  ["1/0", 2, "1/0"],
  [2, 0, 2],
])("%j times %j is %j", (amount, factor, scaled) => {
  expect(scaleQuantityForServings(amount, 1, factor)).toBe(scaled);
});

test("pieces stay whole, and none disappears", () => {
  const recipe = savedRecipe({
    servings: 4,
    ingredients: [
      recipeIngredient({ name: "Egg", quantity: 3, unit: "each" }),
      recipeIngredient({ name: "Lemon", quantity: 1 }),
      recipeIngredient({ name: "Flour", quantity: "1 1/2", unit: "cup", originalQuantity: 12, originalUnit: "ounce" }),
    ],
  });
  const scale = (servings?: number) =>
    scaleRecipeForServings(recipe, servings).scaledIngredients.map((row) => row.scaledQuantity);
  expect(scale(2)).toEqual([2, 1, 0.75]);
  expect(scale(0.4)).toEqual([1, 1, 0.15]);
  for (const unusable of [undefined, 0, -1, Number.NaN]) expect(scale(unusable)).toEqual([3, 1, 1.5]);
  expect(scaleRecipeForServings(recipe, 2).scaledIngredients[2]).toMatchObject({
    originalQuantity: 6,
    quantity: "1 1/2",
  });
});

test("a recipe without printed servings stays as it is and says what it yields", () => {
  const recipe = savedRecipe({ servings: 0, ingredients: [recipeIngredient({ quantity: 3 })] });
  expect(scaleRecipeForServings(recipe, 6)).toMatchObject({
    hasKnownServings: false,
    desiredServings: 0,
    multiplier: 1,
    scaledIngredients: [{ scaledQuantity: 3 }],
  });
  expect(formatRecipeServingsLabel(recipe, 6)).toBe("Servings not printed");
  expect(formatRecipeServingsLabel({ ...recipe, yieldNote: " 12 buns " }, 6)).toBe("Yield: 12 buns");
  expect([1, 2.5, undefined].map((desired) => formatRecipeServingsLabel(savedRecipe(), desired))).toEqual([
    "1 serving",
    "2.5 servings",
    "4 servings",
  ]);
});
