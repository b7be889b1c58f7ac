import { normalizeComparisonText } from "../../ai/reading/answerForms";
import { classifyRecipeTextLine } from "../../parsing/lineRoles";
import { parseRecipeText } from "../../parsing/recipeText";
import { cleanRecipeOcrText } from "../text/cleanText";
import { readParagraphs } from "./paragraphs";
import { type RecipeLists, withoutStepNumber } from "./recipeLists";

/**
 * Finds the lists of a recipe that has no headings above them, given the paragraphs below its title. Fails where a line
 * would be lost or misplaced.
 */
export function readUnheadedRecipe(given: readonly (readonly string[])[]): RecipeLists {
  const page = given.flat();
  const isIntroduction = (line: string, at: number) =>
    isProse(line) && classifyRecipeTextLine(page, at).role !== "instruction";
  const introduction = page.slice(
    0,
    page.findIndex((line, at) => !isIntroduction(line, at)),
  );
  const paragraphs = given
    .map((lines) => lines.filter((line) => !introduction.includes(line)))
    .filter(({ length }) => length > 0);
  const lists = readPage(paragraphs.flat()) ?? readParagraphs(paragraphs);
  if (lists && lists.ingredients.length > 0 && lists.instructions.length > 0) {
    return { ...lists, notes: [...introduction, ...lists.notes] };
  }
  throw new Error(
    "The recipe text is saved, but its ingredients and method need a quick check. Edit the text to add Ingredients and Method headings.",
  );
}

/** The usual reading of recipe pages, if it has a place for every line. */
function readPage(page: readonly string[]): RecipeLists | undefined {
  const lines = cleanRecipeOcrText(page.join("\n")).split("\n");
  const { ingredients, instructions, instructionGroups, notes } = parseRecipeText(lines.join("\n"));
  if (ingredients.length === 0 || instructions.length === 0) return undefined;
  // «Salt and pepper» is one line with two ingredients.
  const rows = ingredients
    .map(({ component = "", sourceIngredientLine }) => ({ component, sourceLine: sourceIngredientLine }))
    .filter(({ sourceLine }, at, all) => sourceLine !== all[at - 1]?.sourceLine);
  let component = "";
  const steps = instructions.map((text, at) => {
    component = instructionGroups.find(({ startIndex }) => startIndex === at)?.name ?? component;
    return { component, text };
  });

  const placed = normalizeComparisonText(
    [...[...rows, ...steps].flatMap((row) => Object.values(row)), notes].join(" "),
  );
  const sources = new Set(rows.map(({ sourceLine }) => sourceLine));
  const listStart = lines.findIndex((line) => sources.has(line));
  const methodStart = lines.findIndex((line) => steps[0]!.text.startsWith(line));
  const left = lines.flatMap((line, at) => {
    if (placed.includes(normalizeComparisonText(line))) return [];
    const isRemark = classifyRecipeTextLine(lines, at).role === "metadata";
    return { line, isNote: isRemark || at < (isProse(line) ? methodStart : listStart) };
  });
  const listed = lines.filter((line) => sources.has(line));
  // Below the first step, a line of food without an amount is more likely a part of the method.
  const isStray = lines.slice(methodStart).some((line) => sources.has(line) && !/^\p{N}/u.test(line));
  if (isStray || listed.length > rows.length || !left.every(({ isNote }) => isNote)) return undefined;
  return {
    ingredients: rows,
    instructions: steps.map(({ text, ...step }) => ({ ...step, text: withoutStepNumber(text) })),
    notes: [...left.map(({ line }) => line), ...notes.split("\n").filter(Boolean)],
  };
}

const isProse = (line: string) => /\s\S+\s.*[.!?]$/.test(line);
