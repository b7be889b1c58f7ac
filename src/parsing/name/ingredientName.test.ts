import { describe, expect, test } from "vitest";
import type { ParsedIngredient } from "../parsedRecords";
import { completeAlternativeHead } from "./descriptors";
import { isDescriptorOnlyText, singularizeIngredientWord } from "./descriptorWords";
import { findIngredientInNotes } from "./ingredientInNotes";
import { finalizeParsedIngredient } from "./ingredientName";
import { splitIngredientNotes } from "./noteSplitting";

function finish(candidate: Partial<ParsedIngredient>): string {
  const { quantity, unit, name, notes } = finalizeParsedIngredient({
    name: "",
    quantity: "",
    unit: "",
    optional: false,
    notes: "",
    sourceIngredientLine: "",
    ...candidate,
  });
  return `${[quantity, unit, name].filter((part) => part !== "").join(" ")}: ${notes}`;
}

describe("a name keeps only what it names", () => {
  test.each([
    [{ name: "two onions", quantity: 1 }, "2 Onion: "],
    [{ name: "two onions", quantity: 3 }, "3 Onion: count phrase: 2"],
    [{ name: "garlic cloves", quantity: 3 }, "3 clove Garlic: "],
    [{ name: "stalks celery", quantity: 3 }, "3 stalk Celery: "],
    [{ name: "cinnamon sticks", quantity: 3 }, "3 Cinnamon Stick: "],
    [{ name: "juice of two lemons" }, "2 Lemon Juice: "],
    [
      { name: "juice of two lemons", quantity: 2, unit: "tablespoon" },
      "2 tablespoon Lemon Juice: source fruit count: 2 lemon",
    ],
    [{ name: "white/brown sugar" }, "White Sugar: alternative: Brown Sugar"],
    [{ name: "chicken stock/broth" }, "Chicken Stock: alternative: Chicken Broth"],
    [{ name: "grandma's tomato sauce" }, "Tomato Sauce: brand/source label: grandma's"],
    [{ name: "5% fat milk" }, "Milk: 5 percent fat"],
    [{ name: "broth from chicken bones" }, "Chicken Stock: from chicken bones"],
    [{ name: "Qwertz berries" }, "Qwertz Berry: "],
  ])("%j", (candidate, expected) => {
    expect(finish(candidate)).toBe(expected);
  });
});

describe("an ingredient that stands in its notes is found", () => {
  test.each([
    [{ name: "smoked", notes: "paprika" }, "Smoked Paprika: "],
    [{ name: "red", notes: "alternative: green pepper" }, "Red Pepper: alternative: green pepper"],
    [{ name: "plus more", notes: "olive oil for serving" }, "Olive Oil: plus more for serving"],
    [{ name: "chopped tomatoes", notes: "alternative: butter" }, "Chopped Tomato: alternative: butter"],
  ])("%j", (candidate, expected) => {
    expect(finish(candidate)).toBe(expected);
  });

  test("but not in notes that tell of tools or serving", () => {
    const notes = ["for serving butter", "with an immersion blender", "chopped onions"];
    expect(findIngredientInNotes(notes)).toMatchObject({ name: "Onion", noteIndex: 2 });
  });
});

test("notes say everything once, and adverbs stay with their verbs", () => {
  expect(finish({ name: "Salt", notes: "chopped; finely" })).toBe("Salt: finely chopped");
  expect(finish({ name: "Salt", notes: "from Maldon, coarse; from maldon coarse" })).toBe("Salt: from Maldon, coarse");
});

test.each([
  ["1 cup (240 ml) milk", "1 cup milk", ["240 ml"]],
  ["1 cup milk (or oat milk", "1 cup milk", ["or oat milk"]],
  ["1,000 g flour, sifted", "1,000 g flour", ["sifted"]],
  ["2 onions finely chopped", "2 onions", ["finely chopped"]],
  ["500 g can chopped tomatoes", "500 g can chopped tomatoes", []],
])("%j without its notes is %j", (line, textWithoutNotes, notes) => {
  expect(splitIngredientNotes(line)).toEqual({ textWithoutNotes, notes });
});

test("descriptions and plurals", () => {
  const texts = ["finely chopped", "ready cooked", "the fresh", "skin on", "fresh basil", ""];
  expect(texts.filter(isDescriptorOnlyText)).toEqual(texts.slice(0, 3));
  const plurals = ["tomatoes", "berries", "pies", "peaches", "leaves", "asparagus", "peas", "gas"];
  expect(plurals.map(singularizeIngredientWord).join(" ")).toBe("tomato berry pie peach leaves asparagus pea gas");
  expect(completeAlternativeHead("2 tbsp olive", "vegetable oil")).toBe("2 tbsp olive oil");
});
