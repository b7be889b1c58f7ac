/*
 * Compares pasting with importing: every sample text goes through the document import and through
 * a paste into a blank recipe, and both must give the same title, ingredients and steps. The
 * second test pastes lists without steps and checks when the first line becomes the title.
 */
import { readdirSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { makeRecipeImportDraft, readCopiedRecipe } from "../../../import/drafts/buildDraft";
import { createBlankManualRecipe } from "../../blankRecipe";
import { addPastedText, type PastePlace } from "./pastedText";
import { openRecipeDraft } from "./recipeDraft";

const SAMPLES = new URL("../../../parsing/page/samples/", import.meta.url);
/**
 * The index points at no row, which is fine because "other" adds at the end of a list.
 */
const TITLE: PastePlace = { field: "other", index: -1 };

test("copied pages come out as they do from a document", () => {
  const files = readdirSync(SAMPLES).filter((name) => name.endsWith(".txt"));
  const read = files.flatMap((name) => {
    const text = readFileSync(new URL(name, SAMPLES), "utf8");
    const { title, ingredients, instructions } = makeRecipeImportDraft(
      { sourceType: "document" },
      { text, sourceUrl: "" },
    );
    const pasted = addPastedText(openRecipeDraft(createBlankManualRecipe()), text, TITLE, true, readCopiedRecipe);
    // A text that was not recognised gives undefined here, so its sample counts as different
    // instead of throwing.
    const { recipe, steps } = pasted?.draft ?? {};
    const isSame =
      (recipe?.title || "Imported Recipe") === title &&
      JSON.stringify(recipe?.ingredients) === JSON.stringify(ingredients) &&
      JSON.stringify(steps?.map((step) => step.text)) === JSON.stringify(instructions);
    return isSame ? [] : [name];
  });
  // Holds the names of the samples that differ, so a failure shows which ones.
  expect(read).toEqual([]);
});

test.each([
  ["Trifle\n1 pack sponge fingers\n1 jelly\n500 ml custard", "Trifle", 3],
  ["Butter\n2 cups flour\n1 egg\n1 cup milk", "", 4],
])("a list without steps, %j, may have its recipe's name above", (text, title, rows) => {
  // "Butter" is a food itself, so it becomes a row: 1 + 3 = 4, and the title stays empty.
  const pasted = addPastedText(openRecipeDraft(createBlankManualRecipe()), text, TITLE, true, readCopiedRecipe);
  expect(pasted?.draft.recipe).toMatchObject({ title, ingredients: { length: rows } });
});
