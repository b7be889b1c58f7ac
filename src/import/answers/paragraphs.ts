import { normalizeComparisonText } from "../../ai/reading/answerForms";
import { classifyRecipeTextLine } from "../../parsing/lineRoles";
import { cleanRecipeOcrText } from "../text/cleanText";
import { isNumberedStep } from "../text/lineKinds";
import { type RecipeLists, withoutStepNumber } from "./recipeLists";

type Paragraph = readonly string[];

/**
 * Puts a recipe together from its paragraphs, whose lines may be broken anywhere: lists of ingredients, steps, and the
 * names of its parts above both. Gives nothing when one of them can't be told.
 */
export function readParagraphs(paragraphs: readonly Paragraph[]): RecipeLists | undefined {
  const ingredients: { component: string; sourceLine: string }[] = [];
  const instructions: { component: string; text: string }[] = [];
  const notes: string[] = [];
  let heading = "";
  let hasRemark = false;
  for (const [at, paragraph] of paragraphs.entries()) {
    if (NOTES.test(paragraph[0]!)) {
      notes.push(
        ...paragraphs
          .slice(at)
          .flat()
          .filter((line) => !/^(?:\w+ )?\w+:?$/.test(line)),
      );
      break;
    }
    const { name, lines } = splitHeading(paragraph, paragraphs[at + 1], ingredients);
    const component = name || heading;
    heading = lines.length === 0 ? name : "";
    const kind = lines.length > 0 && tellKind(lines);
    // What is cooked below a remark may belong to it. A remark below the list may be part of the list.
    if (kind === "other" ? ingredients.length > 0 && instructions.length === 0 : hasRemark) return undefined;
    if (kind === "other") {
      hasRemark = instructions.length > 0;
      notes.push(...paragraph);
    } else if (kind === "ingredients") {
      const rows = cleanRecipeOcrText(joinBrackets(lines).join("\n")).split("\n");
      ingredients.push(...rows.map((sourceLine) => ({ component, sourceLine })));
    } else if (kind === "steps") {
      instructions.push(...joinSteps(lines).map((text) => ({ component, text: withoutStepNumber(text) })));
    }
  }
  return { ingredients, instructions, notes };
}

const NOTES = /^(?:(?:recipe )?notes?|tips?)\b/i;
const isHeading = (line: string) => line.length <= 70 && !/\d|[.!?,]/.test(line);

/** The name of a part, which stands above its lines, before its first step, or alone above the next paragraph. */
function splitHeading(
  paragraph: Paragraph,
  next: Paragraph | undefined,
  listed: readonly { readonly component: string }[],
): { readonly name: string; readonly lines: Paragraph } {
  const [first = "", ...rest] = paragraph;
  const [, label = "", step = ""] = /^([^:.!?]{1,70}):\s+(.+)$/.exec(first) ?? [];
  const isPart = (name: string) =>
    listed.some(({ component }) => normalizeComparisonText(component) === normalizeComparisonText(name));
  if (label && isPart(label)) return { name: label, lines: [step, ...rest] };
  const below = rest.length > 0 ? rest : (next ?? []);
  const name = first.replace(/\s*:$/, "");
  const isAbove = isHeading(name) && below.length > 0 && tellKind(below) !== "other" && tellKind([first]) !== "steps";
  const isRow =
    !isPart(name) && !first.endsWith(":") && tellKind(paragraph) === "ingredients" && !/^\d/.test(below[0]!);
  return isAbove && !isRow ? { name, lines: rest } : { name: "", lines: paragraph };
}

function tellKind(lines: Paragraph): "ingredients" | "steps" | "other" {
  const roles = joinBrackets(lines).map(
    (_, at, all) => classifyRecipeTextLine(all, at, { insideIngredientSection: true }).role,
  );
  if (isNumberedStep(lines[0]!) || roles[0] === "instruction") return "steps";
  const isList = lines.length > 1 || /^\p{N}/u.test(lines[0]!);
  const isSentence = lines.some((line) => /^\D.*[.!?]$/.test(line));
  return isList && !isSentence && roles.every((role) => role === "ingredient") ? "ingredients" : "other";
}

/** «300 g potatoes» over «(about 3 medium)» */
function joinBrackets(lines: Paragraph): string[] {
  return joinLines(lines, (line) => !line.startsWith("("));
}

/** Steps begin at their numbers. Without numbers, each sentence that begins a line may be one. */
function joinSteps(lines: Paragraph): string[] {
  const areNumbered = lines.some(isNumberedStep);
  return joinLines(lines, (line, before) =>
    areNumbered ? isNumberedStep(line) : /[.!?)]$/.test(before) && /^\p{Lu}/u.test(line),
  );
}

function joinLines(lines: Paragraph, begins: (line: string, before: string) => boolean): string[] {
  const joined: string[] = [];
  for (const line of lines) {
    const before = joined.at(-1);
    if (before === undefined || begins(line, before)) joined.push(line);
    else joined[joined.length - 1] = `${before} ${line}`;
  }
  return joined;
}
