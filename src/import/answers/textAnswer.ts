import { normalizeComparisonText } from "../../ai/reading/answerForms";
import type { RecipeReadingAnswer } from "../../ai/reading/recipeAnswer";
import { classifyRecipeTextLine } from "../../parsing/lineRoles";
import { parseRecipeText } from "../../parsing/recipeText";
import { isIngredientStart } from "../text/lineKinds";
import { guessRecipeTitle } from "../text/recipeTitle";
import { cleanAnswerLine } from "./answerWrapper";
import { findFacts, readStatedTimes } from "./recipeFacts";
import { findSection, type RecipeLists, withoutStepNumber } from "./recipeLists";
import { findRunningHeads, toHeadKey } from "./runningHeads";
import { readUnheadedRecipe } from "./unheadedText";

const TITLE_LABEL = /^(?:recipe\s+(?:name|title)|title)\s*:\s*/i;
const YIELD_LABEL = /^(?:yields?|makes)(?:\s*:\s*|\s+)(?=\S)/i;

/** Reads ordinary recipe text, with or without headings above its lists. */
export function parseAccountRecipeText(text: string): RecipeReadingAnswer {
  const written = text.split(/\n[ \t\r]*\n/).map((part) => part.split("\n").map(cleanAnswerLine).filter(Boolean));
  const facts = findFacts(written.flat());
  const heads = findRunningHeads(written.flat());
  const others = written.map((part) => part.filter((line) => !facts.includes(line)));
  const { title, titleLines } = findTitle(others, heads);
  const paragraphs = others
    .map((part) => part.filter((line) => !heads.has(toHeadKey(line)) && !titleLines.includes(line)))
    .filter(({ length }) => length > 0);

  const lines = paragraphs.flat();
  const lists = lines.some(isListHeading) ? readSections(lines) : readUnheadedRecipe(paragraphs);
  const { servings, yieldNote } = parseRecipeText(facts.join("\n"));
  const { unclear, ...times } = readStatedTimes(facts);
  return {
    recipeName: title || null,
    yieldText: facts.find((line) => YIELD_LABEL.test(line))?.replace(YIELD_LABEL, "") || yieldNote || null,
    prepMinutes: null,
    cookMinutes: null,
    totalMinutes: null,
    ...times,
    servings: servings ?? null,
    ...lists,
    notes: [...lists.notes, ...unclear],
  };
}

/** "Steps" or "Notes" alone can stand in a recipe whose list has no heading. */
function isListHeading(line: string): boolean {
  return ["ingredients", "instructions"].includes(findSection(line) ?? "") && !/^steps/i.test(line);
}

const GREETING = /^(?:here|sure|certainly|this is|below is)\b/i;
/** «Leek and potato soup» over «with chives» */
const TITLE_GOES_ON = /^(?:with|and|in|on|for|of|&)\s[^.!?:;]{1,80}$/i;
const isName = (line: string) => !/[.!?:]$/.test(line);

/** The title, and the lines that it stands in. */
function findTitle(paragraphs: readonly (readonly string[])[], heads: ReadonlySet<string>) {
  const lines = paragraphs.flat();
  const labelled = lines.filter((line) => TITLE_LABEL.test(line));
  if (labelled[0]) return { title: labelled[0].replace(TITLE_LABEL, ""), titleLines: labelled };
  const end = lines.findIndex(isListHeading);
  const above = lines.slice(0, end < 0 ? undefined : end).filter((line) => !GREETING.test(line));
  // A book of one recipe on each page has its name as the running head.
  const own = above.filter((line) => !heads.has(toHeadKey(line)));
  const title = guessRecipeTitle((own.some(isName) ? own : above).join("\n"));
  const key = normalizeComparisonText(title);
  if (key === "") return { title, titleLines: [] };
  const beginsTitle = (line: string) => key.startsWith(normalizeComparisonText(line) || "\n");
  const [first = "", next = "", below = ""] =
    paragraphs
      .map((part) => part.slice(part.findIndex(beginsTitle)))
      .find(([line = "", after = ""]) => normalizeComparisonText(`${line} ${after}`).startsWith(key)) ?? [];
  const isWhole = normalizeComparisonText(first) === key;
  if (isWhole && (!TITLE_GOES_ON.test(next) || isIngredientStart(below))) return { title, titleLines: [first] };
  return { title: isWhole ? `${title} ${next}` : title, titleLines: [first, next] };
}

/** The lines below each heading. What stands above the first one is not part of any list. */
function readSections(lines: readonly string[]): RecipeLists {
  const lists = { ingredients: [], instructions: [], notes: [] } as {
    ingredients: { component: string; sourceLine: string }[];
    instructions: { component: string; text: string }[];
    notes: string[];
  };
  let section: keyof RecipeLists | undefined;
  let component = "";
  for (const [at, line] of lines.entries()) {
    const next = findSection(line);
    const name = line.replace(/\s*:$/, "");
    if (next) {
      section = next;
      component = "";
    } else if (section === "notes") lists.notes.push(line);
    else if (section === "ingredients") {
      const { role } = classifyRecipeTextLine(lines, at, { insideIngredientSection: true });
      if (role === "component-heading") component = name;
      else lists.ingredients.push({ component, sourceLine: line });
    } else if (section === "instructions") {
      if (name !== line && line.length <= 70) component = name;
      else lists.instructions.push({ component, text: withoutStepNumber(line) });
    }
  }
  return lists;
}
