import { expect, test } from "vitest";
import { exceedsIngredientTextLimits, isExcludedRecipeIngredient, isInclusionOrExclusionPhrase } from "./excludedText";

test.each([
  // By the name alone.
  ["No Salt", "", true],
  ["Made With Love", "", true],
  ["Salt", "", false],
  // By what the line says of this very ingredient.
  ["Salt", "Salt [omit]", true],
  ["Salt", "Salt, omitted", true],
  ["Salt", "Salt (optional)", false],
  ["Egg", "Eggs should absolutely not be used", true],
  ["Butter", "Butter (leave it out)", true],
  ["Cheddar", "Cheddar (can be omitted)", false],
  ["Chicken Breast", "Chicken breast (without skin)", false],
  ["Salt", "Flour (no nuts, no salt)", true],
  ["All-Purpose Flour", "Flour (no nuts, no salt)", false],
  ["Unsalted Butter", "Unsalted butter (no salt)", false],
  ["Salt", "Salt (leave it out", true],
  ["Vegetarian Burger Patty", "no beef burgers", false],
  ["Beef Patty", "no beef burgers", true],
])("%j from %j is left out: %j", (name, sourceIngredientLine, expected) => {
  expect(isExcludedRecipeIngredient({ name, sourceIngredientLine })).toBe(expected);
});

test("phrases of including and leaving out are no names", () => {
  const phrases = ["please, absolutely no nuts", "free-from gluten", "with salt", "onions are no longer used"];
  expect([...phrases, "notes", "nougat", "freekeh"].filter(isInclusionOrExclusionPhrase)).toEqual(phrases);
});

test.each([
  ["brackets 32 deep", "(".repeat(32) + ")".repeat(32), false],
  ["brackets 33 deep", "(".repeat(33) + ")".repeat(33), true],
  ["64 groups", "()".repeat(64), false],
  ["65 groups", "()".repeat(65), true],
  ["a group of 512 characters", `(${"a".repeat(512)})`, false],
  ["a group of 513 characters", `(${"a".repeat(513)})`, true],
  ["4096 characters", "a".repeat(4096), false],
  ["4097 characters", "a".repeat(4097), true],
  ["an open bracket", "1 cup milk (or oat milk", false],
  ["a stray closing bracket", "1 cup milk)", false],
  ["the bracket of a list number", "1) 2 cups flour", false],
])("%s exceed what is read: %j", (_name, text, expected) => {
  expect(exceedsIngredientTextLimits({ name: "Milk", originalText: text })).toBe(expected);
});
