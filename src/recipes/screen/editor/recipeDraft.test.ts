/*
 * Follows recipe drafts from opening through editing to finishing, mostly with a small soup whose
 * steps have two headings. The checks cover which headings survive a removed step, what is dropped
 * or trimmed on saving, and how odd numbers for servings and times are corrected. The last test
 * saves a new recipe to the vault and asks whether its unfinished draft is recognised there.
 */
import { expect, test } from "vitest";
import { installDeviceStore } from "../../../testing/deviceStore";
import { createBlankManualRecipe } from "../../blankRecipe";
import { recipeIngredient, savedRecipe } from "../../testing";
import { saveNewRecipeToVault } from "../../vault/vaultSaves";
import {
  editServings,
  editTime,
  finishRecipeDraft,
  openRecipeDraft,
  removeStep,
  renameIngredientGroup,
} from "./recipeDraft";
import { isSavedAlready, type UnfinishedRecipe } from "./unfinishedRecipe";

/**
 * "Chop." stands above the first heading, so the tests also cover a step without one.
 */
const soup = savedRecipe({
  ingredients: [recipeIngredient()],
  instructions: ["Chop.", "Fry.", "Boil."],
  instructionGroups: [
    { name: "Base", startIndex: 1 },
    { name: "Soup", startIndex: 2 },
  ],
});

/** The steps as "heading: text". */
const readMethod = (finished: ReturnType<typeof finishRecipeDraft>) => {
  // A refused draft has no recipe. The default one stands in, so the comparison fails on its steps
  // rather than on a missing property.
  const { instructions, instructionGroups } = "recipe" in finished ? finished.recipe : savedRecipe();
  const names = new Map(instructionGroups.map(({ startIndex, name }) => [startIndex, `${name}: `]));
  return instructions.map((step, index) => `${names.get(index) ?? ""}${step}`);
};

// Each heading has just one step here, so removing "Fry." takes "Base" with it, while "Soup" moves
// from index 2 to 1.
test.each([
  [0, ["Base: Fry.", "Soup: Boil."]],
  [1, ["Chop.", "Soup: Boil."]],
  [2, ["Chop.", "Base: Fry."]],
])("without step %i the others keep their headings", (index, method) => {
  const { recipe, steps } = openRecipeDraft(soup);
  expect(readMethod(finishRecipeDraft({ recipe, steps: removeStep(steps, index) }, "edit"))).toEqual(method);
});

test("the last step can be emptied but not taken away", () => {
  // The heading goes together with the text.
  expect(removeStep([{ text: "Chop.", section: "Base" }], 0)).toEqual([{ text: "" }]);
  // A recipe without a method still opens with one empty step to type in.
  expect(openRecipeDraft(savedRecipe()).steps).toEqual([{ text: "" }]);
});

test("a recipe is saved without rows and steps that say nothing", () => {
  const { recipe, steps } = openRecipeDraft(soup);
  const ingredients = [recipeIngredient({ name: " " }), recipeIngredient({ component: " Sauce " })];
  // The blank step in front shifts the headings to 2 and 3 in the draft. They must be back at 1
  // and 2 once it is dropped.
  const typed = { recipe: { ...recipe, title: " Soup ", ingredients }, steps: [{ text: " " }, ...steps] };
  const finished = finishRecipeDraft(typed, "create");
  expect(finished).toMatchObject({ recipe: { title: "Soup", ingredients: [{ name: "Flour", component: "Sauce" }] } });
  expect(readMethod(finished)).toEqual(["Chop.", "Base: Fry.", "Soup: Boil."]);
});

test("a heading goes for its own rows, up to the next one", () => {
  // "A" and "A " count as one heading. The last "A" is a group of its own because a row without
  // heading lies between.
  const rows = ["A", "A ", undefined, "A"].map((component) => recipeIngredient({ component }));
  const groups = (index: number) => renameIngredientGroup(rows, index, "B ").map(({ component }) => component);
  expect(groups(0)).toEqual(["B ", "B ", undefined, "A"]);
  expect(groups(2)).toEqual(["A", "A ", "B ", "A"]);
});

// Fractions above 1 stay, and anything lower, or no number at all, becomes 1.
test.each([
  [2.5, 2.5],
  [0, 1],
  [-3, 1],
  [0.5, 1],
  [Number.NaN, 1],
])("%d typed as servings are %d", (typed, servings) => {
  expect(editServings(soup, typed)).toMatchObject({ servings, importDebug: { userEditedServings: true } });
});

test("a time is whole minutes, and none when it is 0", () => {
  const timed = editTime(savedRecipe({ timing: { cookMinutes: 9 } }), "prepMinutes", 4.6);
  expect(timed.timing).toEqual({ prepMinutes: 5, cookMinutes: 9 });
  const cleared = editTime(timed, "cookMinutes", 0);
  // The cleared field may remain as a key with undefined, which toEqual ignores.
  expect(cleared.timing).toEqual({ prepMinutes: 5 });
  // Clearing a time counts as an edit by the user too.
  expect(cleared.importDebug.userEditedTimingFields).toEqual({ prepMinutes: true, cookMinutes: true });
});

test("a new recipe is told from one of the same name that was saved when the browser ended", () => {
  installDeviceStore();
  const opened = createBlankManualRecipe();
  const ingredients = [recipeIngredient({ name: "lentils", quantity: "1/2", unit: "kg", userEditedQuantity: true })];
  const draft = { recipe: { ...opened, title: "Soup ", ingredients }, steps: [{ text: "Boil." }] };
  const unfinished: UnfinishedRecipe = { mode: "create", opened, draft };
  const finished = finishRecipeDraft(draft, "create") as { recipe: typeof opened };
  const { recipe } = saveNewRecipeToVault(finished.recipe);
  // The saved recipe has another id than the draft, so only its content can show that they are the
  // same.
  expect(recipe.id).not.toBe(opened.id);
  expect(isSavedAlready(unfinished, [recipe])).toBe(true);
  // Same title and ingredients, but another step: this one must not pass as saved.
  const other = { ...unfinished, draft: { ...draft, steps: [{ text: "Fry." }] } };
  expect(isSavedAlready(other, [recipe])).toBe(false);
});
