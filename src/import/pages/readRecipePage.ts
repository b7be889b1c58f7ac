import { isFilledText, isRecord, isText, type PlainRecord } from "../../base/guards";
import { repairImportedText } from "../../base/textRepair";
import { expandIngredientLine } from "../../parsing/compoundLines";
import type { ParsedIngredient, RecipeTiming } from "../../parsing/parsedRecords";
import { parseRecipeText } from "../../parsing/recipeText";
import { parseDurationMinutes } from "../../parsing/recipeTimes";
import { splitAtStepMarkers, stripStepMarker } from "../../parsing/stepMarkers";
import { extractServingsCount, isComponentHeadingText, toLineLookupKey } from "../../parsing/text/lineDetectors";
import { type SectionedStep, splitSections } from "../../recipes/method/instructionGroups";
import type { RecipePageRecipe } from "../drafts/recipePage";
import { findRecipeLines } from "./findRecipeLines";
import { readMarkedUpText, readPageContent } from "./pageContent";

/** The recipe of a web page: as the page states it for search engines, else as its text reads. */
export function readRecipePage(html: string, address: string): RecipePageRecipe | undefined {
  const { recipes, title, image, lines } = readPageContent(html);
  const stated = recipes.map((recipe) => readStatedRecipe(recipe, title)).sort((a, b) => b.weight - a.weight)[0];
  const found = stated && stated.weight > 0 ? stated.recipe : readWrittenRecipe(lines, title);
  if (!found) return undefined;
  return {
    ...found,
    ok: true,
    sourceUrl: address,
    thumbnailUrl: findWebAddress([found.thumbnailUrl, image], address),
  };
}

interface StatedRecipe {
  readonly recipe: Omit<RecipePageRecipe, "ok">;
  /** How much of a recipe it is. Pages also describe others, with little more than their names. */
  readonly weight: number;
}

function readStatedRecipe(stated: PlainRecord, pageTitle: string): StatedRecipe {
  const ingredientLines = readTexts(stated.recipeIngredient ?? stated.ingredients);
  const ingredients = readIngredients(ingredientLines);
  const method = splitSections(readSteps(stated.recipeInstructions));
  const yields = readTexts(stated.recipeYield ?? stated.yield);
  const timing = readTimes(stated);
  const title = readTexts(stated.name)[0] || pageTitle;
  const servings = yields.map((text) => (/^\d+$/.test(text) ? Number(text) : extractServingsCount(text)));
  const recipe = {
    title,
    thumbnailUrl: findImage(stated.image),
    ingredients,
    ...method,
    servings: servings.find((count) => count !== undefined) ?? 0,
    yieldNote: yields.find((_, at) => servings[at] === undefined) ?? "",
    timing,
    timingSource: "structured-data" as const,
    notes: "",
    originalImportedText: writeRecipe(title, yields, timing, ingredientLines, method.instructions),
    diagnostics: { structuredRecipeExtracted: true },
  };
  return { recipe, weight: ingredients.length > 0 ? ingredients.length + method.instructions.length : 0 };
}

/** The texts of a value that may be one text, a list, or things that carry a text. */
function readTexts(value: unknown): string[] {
  if (Array.isArray(value)) return value.flatMap(readTexts);
  if (isRecord(value)) return readTexts(value.text ?? value.name ?? value["@value"]);
  if (typeof value === "number") return [String(value)];
  return isText(value) ? readMarkedUpText(repairImportedText(value)) : [];
}

function readIngredients(lines: readonly string[]): ParsedIngredient[] {
  let component: string | undefined;
  return lines.flatMap((line) => {
    if (/:$/.test(line) || (!/\d/.test(line) && isComponentHeadingText(toLineLookupKey(line)))) {
      component = line.replace(/:$/, "").trim();
      return [];
    }
    return expandIngredientLine(line).map((row) => (component ? { ...row, component } : row));
  });
}

/** Steps come as one text, as a list, or in sections with names. */
function readSteps(value: unknown): SectionedStep[] {
  if (Array.isArray(value)) return value.flatMap(readSteps);
  if (isRecord(value) && Array.isArray(value.itemListElement)) {
    const [first, ...others] = readSteps(value.itemListElement);
    const section = [value["@type"]].flat().includes("HowToSection") ? readTexts(value.name)[0] : undefined;
    return first ? [{ ...first, section: first.section ?? section }, ...others] : [];
  }
  return readTexts(value)
    .flatMap(splitAtStepMarkers)
    .map((step) => ({ text: stripStepMarker(step) }))
    .filter(({ text }) => text !== "");
}

function readTimes({ prepTime, cookTime, totalTime }: PlainRecord): RecipeTiming {
  const times = Object.entries({ prepMinutes: prepTime, cookMinutes: cookTime, totalMinutes: totalTime });
  return Object.fromEntries(
    times.flatMap(([name, time]) => {
      const minutes = parseDurationMinutes([time].flat()[0]);
      return minutes === undefined ? [] : [[name, minutes]];
    }),
  );
}

function findImage(value: unknown): string {
  const [first] = [value].flat();
  const address = isRecord(first) ? first.url : first;
  return isText(address) ? address : "";
}

function findWebAddress(addresses: readonly (string | undefined)[], base: string): string {
  const urls = addresses.filter(isFilledText).flatMap((text) => (URL.canParse(text, base) ? new URL(text, base) : []));
  return urls.find(({ protocol }) => /^https?:$/.test(protocol))?.href ?? "";
}

/** The recipe as a text, so that it can be read again by later rules. */
function writeRecipe(
  title: string,
  yields: readonly string[],
  { prepMinutes, cookMinutes, totalMinutes }: RecipeTiming,
  ingredients: readonly string[],
  steps: readonly string[],
): string {
  const time = (label: string, minutes: number | undefined) => (minutes ? [`${label} time: ${minutes} minutes`] : []);
  return [
    title,
    ...yields.map((text) => (/^\d+$/.test(text) ? `Servings: ${text}` : text)).slice(0, 1),
    ...time("Prep", prepMinutes),
    ...time("Cook", cookMinutes),
    ...time("Total", totalMinutes),
    "Ingredients",
    ...ingredients,
    ...(steps.length > 0 ? ["Method", ...steps] : []),
  ].join("\n");
}

/** A page that states nothing for search engines is read as its readers do. */
function readWrittenRecipe(page: readonly string[], title: string): Omit<RecipePageRecipe, "ok"> | undefined {
  const { lines, hasHeadings } = findRecipeLines(page);
  const text = lines.filter((line) => line !== title).join("\n");
  const { ingredients, instructions, servings = 0, ...read } = parseRecipeText(text);
  if (ingredients.length < 2 || (instructions.length === 0 && !hasHeadings)) return undefined;
  return {
    title,
    ingredients,
    instructions,
    instructionGroups: read.instructionGroups,
    servings,
    yieldNote: read.yieldNote,
    timing: read.timing,
    timingSource: "imported-text",
    notes: read.notes,
    originalImportedText: text,
    diagnostics: { recipeConfidenceScore: hasHeadings ? 60 : 40 },
  };
}
