import { expect, test } from "vitest";
import type { RecipeReadingAnswer } from "../../ai/reading/recipeAnswer";
import { compareRecipeReadingAnswers } from "../../ai/reading/recipeComparison";
import { createBlankManualRecipe } from "../../recipes/blankRecipe";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { listComparedFields } from "./comparedFields";
import { buildImportSourceTextForCrossCheck } from "./evidence";
import { applyCrossCheckValue, type ChosenValue, type ListPlacements } from "./recipeValues";

const RECIPE: SavedRecipe = {
  ...createBlankManualRecipe(new Date(0)),
  sourceType: "document",
  title: "Leek soup",
  servings: 4,
  timing: { prepMinutes: 10 },
  ingredients: ["2 leeks", "1 onion", "salt"].map((name) => ({
    name,
    quantity: "",
    unit: "",
    optional: false,
    notes: "",
  })),
  instructions: ["Chop.", "Fry.", "Blend."],
  instructionGroups: [{ name: "To finish", startIndex: 2 }],
  notes: "Freezes well.\n\nServe hot.",
};

/** The recipe once these values have been taken, one after the other. */
function take(...values: readonly ChosenValue[]): SavedRecipe {
  let recipe = RECIPE;
  let placements: ListPlacements = {};
  for (const value of values) ({ recipe, placements } = applyCrossCheckValue(recipe, placements, value));
  return recipe;
}

const ingredient = (at: number, sourceLine: string) =>
  ({ field: "ingredients", at, value: { component: "", sourceLine } }) as const;
const step = (at: number, text: string, component = "") =>
  ({ field: "instructions", at, value: { component, text } }) as const;

test.each<[string, readonly (readonly [number, string])[], string]>([
  ["within the list", [[1, "2 onions"]], "2 leeks, 2 onions, salt"],
  ["beyond its end", [[4, "thyme"]], "2 leeks, 1 onion, salt, thyme"],
  [
    "beyond it in any order",
    [
      [6, "cream"],
      [4, "thyme"],
    ],
    "2 leeks, 1 onion, salt, thyme, cream",
  ],
  [
    "for a row that was put in before",
    [
      [4, "thyme"],
      [6, "cream"],
      [4, "sage"],
    ],
    "2 leeks, 1 onion, salt, sage, cream",
  ],
])("a reader's ingredient takes its place %s", (_name, rows, expected) => {
  const { ingredients } = take(...rows.map(([at, line]) => ingredient(at, line)));
  const written = ingredients.map(({ sourceIngredientLine, name }) => sourceIngredientLine ?? name);
  expect(written.join(", ")).toBe(expected);
});

test("what the user has changed since is left alone", () => {
  const first = applyCrossCheckValue(RECIPE, {}, ingredient(4, "thyme"));
  const changed = { ...first.recipe, ingredients: first.recipe.ingredients.with(3, RECIPE.ingredients[0]!) };
  const { recipe } = applyCrossCheckValue(changed, first.placements, ingredient(4, "sage"));
  expect(recipe.ingredients.map(({ name }) => name)).toEqual(["2 leeks", "1 onion", "salt", "2 leeks", "Sage"]);
});

test.each<[string, readonly ReturnType<typeof step>[], readonly string[]]>([
  ["a section begins with a step", [step(0, "Wash.", "To start")], ["To start 0", "To finish 2"]],
  ["a section has one heading", [step(0, "Wash.", "Base"), step(1, "Sweat.", "Base")], ["Base 0", "To finish 2"]],
  ["a step without a section ends the one that began there", [step(2, "Purée.")], []],
  [
    "a step that is inserted moves later sections",
    [step(6, "Serve.", "Table"), step(4, "Season.")],
    ["To finish 2", "Table 4"],
  ],
])("%s", (_name, steps, expected) => {
  const { instructionGroups } = take(...steps);
  expect(instructionGroups.map(({ name, startIndex }) => `${name} ${startIndex}`)).toEqual(expected);
});

test("an empty value clears its field, and the original one brings it back", () => {
  const cleared = take({ field: "servings", value: null }, { field: "prepMinutes", value: null });
  expect(cleared).toMatchObject({ servings: 0, timing: {}, timingSource: "user" });
  expect(cleared.timing).not.toHaveProperty("prepMinutes");
  const [name] = listComparedFields(RECIPE, compareRecipeReadingAnswers([]));
  expect(take({ field: "recipeName", value: "Soup" }, name!.original!.chosen).title).toBe("Leek soup");
});

const ANSWER: RecipeReadingAnswer = {
  recipeName: "Leek soup",
  yieldText: null,
  prepMinutes: 10,
  cookMinutes: null,
  totalMinutes: null,
  servings: 4,
  ingredients: [{ component: "", sourceLine: "2 leeks" }],
  instructions: [],
  notes: [],
};

test("every row of the original and of the readers is shown, with how far they agree", () => {
  const more = [
    ...ANSWER.ingredients,
    ...["onion", "salt", "thyme"].map((sourceLine) => ({ component: "Soup", sourceLine })),
  ];
  const answers = [ANSWER, { ...ANSWER, servings: 6 }, { ...ANSWER, servings: null }, { ...ANSWER, ingredients: more }];
  const comparison = compareRecipeReadingAnswers(
    answers.map((answer, at) => ({ status: "success", answer, actualModelId: `${at}` })),
  );
  const fields = new Map(listComparedFields(RECIPE, comparison).map((field) => [field.label, field]));
  expect([...fields.keys()].slice(6)).toEqual([
    ...[1, 2, 3, 4].map((at) => `Ingredient ${at}`),
    ...[1, 2, 3].map((at) => `Instruction ${at}`),
    "Note 1",
    "Note 2",
  ]);
  expect(fields.get("Preparation time")).toMatchObject({
    summary: "Matching answers",
    original: { text: "10 minutes" },
    options: [{ text: "10 minutes", rank: "", votes: "4 model votes" }],
  });
  expect(fields.get("Servings")).toMatchObject({
    summary: "Clear leading answer",
    options: [
      { text: "4", rank: "Leading answer" },
      { text: "6", rank: "Alternative 1" },
      { text: "Not printed or unreadable", rank: "Alternative 2", isEmpty: true },
    ],
  });
  expect(fields.get("Ingredient 4")).toMatchObject({
    detail: "Only 1 of 4 usable models supplied this field.",
    original: undefined,
    options: [{ text: "Soup: thyme" }],
  });
  expect(fields.get("Instruction 3")).toMatchObject({ original: { text: "To finish: Blend." }, options: [] });
});

test("readers get the photos alone, else the text that the recipe was imported from, else the recipe itself", () => {
  const imported = { ...RECIPE, originalImportedText: "Leek soup\n2 leeks\n", recipeText: "Leek soup\n2 leeks" };
  expect(buildImportSourceTextForCrossCheck(imported, true)).toBe("");
  expect(buildImportSourceTextForCrossCheck(imported, false)).toBe("Leek soup\n2 leeks");
  expect(buildImportSourceTextForCrossCheck(RECIPE, false)).toMatch(
    /^Leek soup\n\n2 leeks\n1 onion\nsalt\n\nChop\.\nFry/,
  );
  expect(buildImportSourceTextForCrossCheck({ ...imported, sourceType: "website" }, false)).toBe(
    "Publisher recipe fields\nRecipe Name: Leek soup\nServings: 4\nPrep Time: 10 minutes\n\nLeek soup\n2 leeks",
  );
});
