import { expect, test, vi } from "vitest";
import { normalizeIngredientMatchText } from "../catalogue/identity/matchText";
import { isPantryItemAlwaysInStock } from "../pantry/alwaysInStock";
import { getIngredientIdentityKey, splitIngredientIdentityAndNote } from "./ingredients/ingredientTexts";
import { classifyRecipeIngredientRow } from "./ingredients/rowClassification";
import { isHouseholdNonStockIngredient, matchPantryItemByIngredientName } from "./pantryMatching";
import { ownPantryItem, pantryItem, recipeIngredient } from "./testing";

// A catalogue in which every household is taken to have salt.
vi.mock(import("../catalogue/identity/lookup"), async (importOriginal) => {
  const original = await importOriginal();
  const findConnectedMilIngredientById: typeof original.findConnectedMilIngredientById = (id) => {
    const found = original.findConnectedMilIngredientById(id);
    return found && { ...found, defaultAlwaysInStock: found.ingredientName === "Salt" };
  };
  return { ...original, findConnectedMilIngredientById };
});

test("texts of one ingredient share a key", () => {
  expect(normalizeIngredientMatchText("  Crème Fraîche (half-fat), [tub] ")).toBe("creme fraiche half-fat tub");
  const keys = ["Tomatoes (chopped)", "tomato", "2nd-hand tomato", "(chopped) tomatoes"].map(getIngredientIdentityKey);
  expect(keys.slice(0, 2)).toEqual(["tomato", "tomato"]);
  expect(new Set(keys).size).toBe(3);
  expect(getIngredientIdentityKey("Finely diced gran's chutneys")).toBe(getIngredientIdentityKey("grans chutney"));
  expect(["for serving", ""].map(getIngredientIdentityKey)).toEqual(["", ""]);
});

test.each([
  ["finely chopped red onion", { identityName: "Red Onion", note: "finely chopped" }],
  ["room temperature zyx", { identityName: "Zyx", note: "room temperature" }],
  ["scallions", { identityName: "Spring Onion" }],
  ["chopped", { identityName: "Chopped", note: "chopped" }],
  [" * ", { identityName: "*" }],
])("%s names an ingredient and notes the rest", (text, expected) => {
  expect(splitIngredientIdentityAndNote(text)).toEqual(expected);
});

test.each([
  [["lemon", "juiced"], "Lemon Juice", "blocking"],
  [["lemon", "", "juice and zest of 1 lemon"], "lemon", "blocking"],
  [["sugar"], "sugar", "blocking"],
  [["chopped", "onion"], "Onion", "blocking"],
  [["chopped", "1 cup", "1 cup chopped (red onion)"], "Red Onion", "blocking"],
  [["chopped", "finely"], "Chopped", "ignored"],
  [["To taste", "salt"], "To Taste", "ignored"],
] as const)("the row %j stands for %s", ([name, notes, line], ingredientName, availabilityParticipation) => {
  expect(classifyRecipeIngredientRow(name, notes, line)).toMatchObject({ ingredientName, availabilityParticipation });
});

test("a name finds its item by name before it finds one of the same ingredient", () => {
  const margarine = pantryItem("Margarine", 1);
  const onion = pantryItem("Spring Onion", 1, { name: "Salad onions" });
  const own = ownPantryItem("Scallions", 1, "g");
  const match = (name: string, ...items: (typeof own)[]) => {
    const { item, score, confidence } = matchPantryItemByIngredientName(name, items);
    return [item?.name, score, confidence];
  };
  expect(match("Butter or margarine", margarine)).toEqual(["Margarine", 100, "exact"]);
  expect(match("margarine or butter", pantryItem("Butter", 1), margarine)).toEqual(["Margarine", 100, "exact"]);
  expect(match("scallions", onion)).toEqual(["Salad onions", 95, "alias"]);
  expect(match("scallions", onion, own)).toEqual(["Scallions", 100, "exact"]);
  expect(match("zyx", onion)).toEqual([undefined, 0, "unknown"]);
});

test("what the household says of its stock wins over the catalogue", () => {
  const { alwaysInStock, ...undecided } = pantryItem("Salt", 0);
  const flags = [undecided, { ...undecided, alwaysInStock: false }, pantryItem("Egg", 0), undefined];
  expect(flags.map(isPantryItemAlwaysInStock)).toEqual([true, false, false, false]);
});

test.each([
  ["2 cups water", true],
  ["1 cup of water, still warm", true],
  ["water (bottled)", false],
  ["1 bottle of water", false],
  ["sparkling mineral water", false],
  ["500 ml still drinking water", false],
])("%s comes from the tap: %s", (sourceIngredientLine, expected) => {
  const row = recipeIngredient({ name: "Water", sourceIngredientLine });
  expect(isHouseholdNonStockIngredient({ ingredientName: "Water", row })).toBe(expected);
});
