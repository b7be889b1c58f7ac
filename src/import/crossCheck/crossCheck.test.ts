import { expect, test } from "vitest";
import type { RecipeReadingAnswer } from "../../ai/reading/recipeAnswer";
import { compareRecipeReadingAnswers, type RecipeAnswerComparison } from "../../ai/reading/recipeComparison";
import { createBlankManualRecipe } from "../../recipes/blankRecipe";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { listComparedFields } from "./comparedFields";
import { buildImportSourceTextForCrossCheck } from "./evidence";
import { applyCrossCheckValue, type ChosenValue, findPlacements, readOwnAnswer } from "./recipeValues";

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

const OWN = readOwnAnswer(RECIPE);
const lines = (...sourceLines: string[]) => sourceLines.map((sourceLine) => ({ component: "", sourceLine }));
/** What three readers say who find the same. */
const compareWith = (found: Partial<RecipeReadingAnswer>, recipe = RECIPE) =>
  compareRecipeReadingAnswers(
    ["a", "b", "c"].map((actualModelId) => ({ status: "success", answer: { ...OWN, ...found }, actualModelId })),
    readOwnAnswer(recipe),
  );

/** The recipe once these values have been taken, one after the other. */
function take(comparison: RecipeAnswerComparison, ...values: readonly (ChosenValue | Edit)[]): SavedRecipe {
  let recipe = RECIPE;
  let placements = findPlacements(RECIPE, comparison);
  for (const value of values) {
    if (typeof value === "function") recipe = value(recipe);
    else ({ recipe, placements } = applyCrossCheckValue(recipe, placements, value));
  }
  return recipe;
}
type Edit = (recipe: SavedRecipe) => SavedRecipe;

const ingredient = (at: number, sourceLine: string) =>
  ({ field: "ingredients", at, value: { component: "", sourceLine } }) as const;
const step = (at: number, text: string, component = "") =>
  ({ field: "instructions", at, value: { component, text } }) as const;
const rename =
  (at: number, name: string): Edit =>
  (recipe) => ({ ...recipe, ingredients: recipe.ingredients.with(at, { ...recipe.ingredients[at]!, name }) });

const FOUND = ["2 leeks", "50 g butter", "1 onion", "salt", "20 g butter"];
test.each<[string, readonly (ChosenValue | Edit)[], string]>([
  [
    "what the import lacks comes in where it belongs",
    [ingredient(1, "50 g butter")],
    "2 leeks, 50 g butter, 1 onion, salt",
  ],
  [
    "in any order, the same food twice",
    [ingredient(4, "20 g butter"), ingredient(1, "50 g butter")],
    "2 leeks, 50 g butter, 1 onion, salt, 20 g butter",
  ],
  [
    "a second choice takes the place of the first",
    [ingredient(1, "50 g butter"), ingredient(4, "20 g butter"), ingredient(1, "60 g butter")],
    "2 leeks, 60 g butter, 1 onion, salt, 20 g butter",
  ],
  [
    "a row that was corrected meanwhile is found",
    [ingredient(1, "50 g butter"), rename(2, "shallot"), ingredient(2, "2 onions")],
    "2 leeks, 50 g butter, 2 onions, salt",
  ],
  [
    "what the user has made other food is left alone",
    [ingredient(1, "50 g butter"), rename(1, "cream"), ingredient(1, "60 g butter")],
    "2 leeks, 60 g butter, cream, 1 onion, salt",
  ],
])("%s", (_name, values, expected) => {
  const { ingredients } = take(compareWith({ ingredients: lines(...FOUND) }), ...values);
  const written = ingredients.map(({ sourceIngredientLine, name }) =>
    name === "cream" ? name : (sourceIngredientLine ?? name),
  );
  expect(written.join(", ")).toBe(expected);
});

test("a later comparison doesn't double what an earlier one has brought", () => {
  const comparison = compareWith({ ingredients: lines(...FOUND) });
  const once = take(comparison, ingredient(1, "50 g butter"));
  const again = applyCrossCheckValue(once, findPlacements(RECIPE, comparison), ingredient(1, "60 g butter"));
  expect(again.recipe.ingredients.map(({ name }) => name)).toEqual(["2 leeks", "Butter", "1 onion", "salt"]);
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
  const { instructionGroups } = take(compareWith({}), ...steps);
  expect(instructionGroups.map(({ name, startIndex }) => `${name} ${startIndex}`)).toEqual(expected);
});

test("an empty value clears its field, and the original one brings it back", () => {
  const cleared = take(compareWith({}), { field: "servings", value: null }, { field: "prepMinutes", value: null });
  expect(cleared).toMatchObject({ servings: 0, timing: {}, timingSource: "user" });
  expect(cleared.timing).not.toHaveProperty("prepMinutes");
  const [name] = listComparedFields(RECIPE, compareWith({}));
  expect(take(compareWith({}), { field: "recipeName", value: "Soup" }, name!.original!.chosen).title).toBe("Leek soup");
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
    OWN,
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
    difference: "Missing in your import",
    original: undefined,
    options: [{ text: "Soup: thyme" }],
  });
  expect(fields.get("Instruction 3")).toMatchObject({ original: { text: "To finish: Blend." }, options: [] });
});

test.each<[string, string, string]>([
  ["250g butter", "250 g Butter", ""],
  ["½ onion", "1/2 onion", ""],
  ["150 g sugar", "100 g sugar", "Differs from your import"],
])("the import has %j, all readers %j: %j", (own, found, difference) => {
  const recipe = { ...RECIPE, ingredients: [{ ...RECIPE.ingredients[0]!, name: own }] };
  // The recipe's name above the list is no part of its rows.
  const ingredients = [{ component: "Leek Soup", sourceLine: found }];
  const fields = listComparedFields(recipe, compareWith({ ingredients }, recipe));
  expect(fields.find(({ label }) => label === "Ingredient 1")).toMatchObject({ status: "agreed", difference });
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
