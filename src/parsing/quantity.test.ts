import { describe, expect, test } from "vitest";
import { canonicalUnitText } from "../catalogue/units/unitRegistry";
import {
  countLeadingQuantityTokens,
  countLeadingUnitTokens,
  formatInchSize,
  formatQuantityText,
  normalizeLeadingQuantity,
  parseQuantity,
  parseVulgarFraction,
  replaceLeadingNumberWords,
} from "./quantity";
import {
  normalizeIngredientText,
  removeOptionalWord,
  splitInstructionSteps,
  stripListBullet,
  tidyIngredientNote,
  toTitleCase,
} from "./textForms";

describe("the head of a line", () => {
  test.each([
    ["1½ cups milk", "1 1/2 cups milk"],
    ["11/2 cups milk", "1 1/2 cups milk"],
    ["11/2 eggs", "11/2 eggs"],
    ["1 to 1 1/2 cups", "1-1.5 cups"],
    ["2½ to 3 cups stock", "2.5-3 cups stock"],
    ["1 to 1 1/3 cups", "1-1.3333333333333333 cups"],
    ["2 - 3 eggs", "2-3 eggs"],
    ["2 to 3 eggs", "2-3 eggs"],
    ["1 + 1/2 cups", "1 1/2 cups"],
    ["1 and 1/2 cups", "1 1/2 cups"],
    ["250g flour", "250 g flour"],
    ["400-g tin", "400 g tin"],
    ["2-layer cake", "2 layer cake"],
    // The "l" of "large" and the "c" of "céleris" are no units.
    ["2large eggs", "2large eggs"],
    ["2céleris", "2céleris"],
    ["1,5 kg beef", "1.5 kg beef"],
    ["1,500 g beef", "1,500 g beef"],
    ["1 000 g beef", "1000 g beef"],
    ["1.500 g beef", "1500 g beef"],
    ["1'500 g beef", "1500 g beef"],
    ["1,500 kg beef", "1.500 kg beef"],
    ["1.125 kg beef", "1.125 kg beef"],
    ["2 400 g tins", "2 400 g tins"],
  ])("%j is read as %j", (line, expected) => {
    expect(normalizeLeadingQuantity(normalizeIngredientText(line))).toBe(expected);
  });

  test.each([
    ["a few eggs", "2 eggs"],
    ["a couple of eggs", "2 eggs"],
    ["an onion", "1 onion"],
    ["two onions", "2 onions"],
    ["half a dozen eggs", "6 eggs"],
    ["half an onion", "1/2 onion"],
    ["2 dozen eggs", "24 eggs"],
    ["dozen eggs", "12 eggs"],
    ["half dozen eggs", "6 eggs"],
    ["1/2 dozen eggs", "6 eggs"],
    ["1 1/2 dozen eggs", "18 eggs"],
    ["2-3 dozen clams", "24-36 clams"],
    ["one to two dozen of them", "12 to 24 them"],
    ["fifteen olives", "15 olives"],
    ["twenty-four oysters", "24 oysters"],
    ["two hundred and fifty grams", "250 grams"],
    ["a hundred and one ways", "101 ways"],
    ["two and three quarters cups", "2 3/4 cups"],
    ["two to three onions", "2 to 3 onions"],
    ["three-bean mix", "three-bean mix"],
    ["a dozen and a half eggs", "18 eggs"],
    ["one & a half cups", "1 1/2 cups"],
    ["half and half", "half and half"],
    ["anchovies", "anchovies"],
  ])("%j counts as %j", (text, expected) => {
    expect(replaceLeadingNumberWords(text)).toBe(expected);
  });

  test("quantity and unit words are counted", () => {
    const counts = ["2 to 3 eggs", "1 1/2 cups", "2 3-4 eggs", "2 3 eggs", "2-3 eggs", "eggs"];
    expect(counts.map((text) => countLeadingQuantityTokens(text.split(" ")))).toEqual([3, 2, 1, 1, 1, 0]);
    expect(["fl oz sugar", "cup sugar", "sugar"].map((text) => countLeadingUnitTokens(text.split(" ")))).toEqual([
      2, 1, 0,
    ]);
  });
});

test.each([
  ["", 1, "1"],
  ["0", 1, "1"],
  ["abc", 1, "1"],
  ["1,000", 1000, "1000"],
  ["1,5", 1.5, "1.5"],
  ["1 1/2", 1.5, "1.5"],
  ["1½", 1.5, "1.5"],
  ["1/3", 0.333, "1/3"],
  ["2 3", 5, "5"],
  ["1/0", 0, "1/0"],
  ["2 to 3", "2-3", "2-3"],
  ["1/2 - 1", "1/2-1", "1/2-1"],
])("the quantity %j", (text, value, written) => {
  expect(parseQuantity(text)).toBe(value);
  expect(formatQuantityText(text)).toBe(written);
});

test("vulgar fractions are rounded, and only they are read", () => {
  expect(["⅓", "2⅔", "1", "x½"].map(parseVulgarFraction)).toEqual([0.333, 2.667, undefined, undefined]);
});

test("unit words become the registry's names", () => {
  expect(["Tbsp.", "T", "t", "tins", "sachets", "Cups", "bunchs"].map(canonicalUnitText)).toEqual([
    "tablespoon",
    "tablespoon",
    "teaspoon",
    "can",
    "packet",
    "cup",
    "bunchs",
  ]);
  expect(formatInchSize('2 to 3"')).toBe("2-3 inch");
});

test.each([
  ["salt &amp pepper", "salt & pepper"],
  ["&frac12; cup", "1/2 cup"],
  ["&#189 cup", "1/2 cup"],
  ["&#x110000 cup", "&#x110000 cup"],
  ["1 can [400 g ] beans", "1 can (400 g) beans"],
  ["2  X  400 g", "2 x 400 g"],
])("%j is normalised to %j", (text, expected) => {
  expect(normalizeIngredientText(text)).toBe(expected);
});

test.each([
  ["(optional)", ""],
  ["not optional", "not optional"],
  ["is not only optional", "is not only optional"],
  ["chopped (finely", "chopped; finely"],
  ["boneless and skinless", "boneless, skinless"],
  ["** diced ,, drained ;washed.", "diced, drained; washed"],
  ["1,000 g", "1,000 g"],
])("the note %j is tidied to %j", (note, expected) => {
  expect(tidyIngredientNote(note)).toBe(expected);
});

test("the word optional is only taken out where it is meant", () => {
  expect(removeOptionalWord("parsley (optional)").trim()).toBe("parsley");
  expect(removeOptionalWord("parsley isn't strictly optional")).toBe("parsley isn't strictly optional");
});

test.each([
  ["- 2 cups flour", "2 cups flour"],
  ["3. 2 eggs", "2 eggs"],
  ["☐ 2 eggs", "2 eggs"],
  ["1 ▪ 2 eggs", "2 eggs"],
  ["1.5 cups milk", "1.5 cups milk"],
])("%j without its list mark is %j", (line, expected) => {
  expect(stripListBullet(line)).toBe(expected);
});

test("steps are cut apart, keep their numbers and lose hashtags", () => {
  expect(splitInstructionSteps("1. Mix well #baking. 2. Bake")).toEqual(["1. Mix well .", "2. Bake"]);
  expect(splitInstructionSteps("Mix  well")).toEqual(["Mix  well"]);
});

test("titles keep accented letters together", () => {
  expect(toTitleCase("crème ÉPAISSE")).toBe("Crème Épaisse");
});
