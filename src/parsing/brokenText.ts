import { resolveIngredient } from "./catalogueNames";
import { phrase, QUANTITY, UNIT, words } from "./grammar";
import { hasLeadingQuantityOrUnitEvidence, isInstructionSentence, isPageFurnitureText } from "./lineDetectors";

/** How print, e-mails and hurried people break a recipe into lines, and what it takes to mend that. */

const OPEN_END = phrase`${words("an?|and|at|for|from|in|into|of|on|or|the|then|to|until|with")}$`;
/** Shorter lines end where their writer wanted them to. */
const SHORTEST_WRAPPED = 40;

/** Joins lines that were wrapped in the middle of a sentence, as those of a printed page are. */
export function joinWrappedLines(lines: readonly string[]): string[] {
  const joined: string[] = [];
  let before = "";
  let isStep = false;
  for (const line of lines) {
    const isRow = [before, line].some(hasLeadingQuantityOrUnitEvidence);
    const isWrapped = OPEN_END.test(before) || (isStep && !isRow && before.length >= SHORTEST_WRAPPED);
    if (/^(?!makes\b|serves\b)\p{Ll}/u.test(line) && isWrapped && !/[.!?:;]$/.test(before))
      joined.push(`${joined.pop()} ${line}`);
    else {
      joined.push(line);
      isStep = isInstructionSentence(`${line}.`);
    }
    before = line;
  }
  return joined;
}

const BARE_STEP_NUMBER = /^(\d{1,2}) (\p{Lu}\S*(?: \S+){3,}[.!?)])$/u;

/** Gives «1 Heat the oven.», «2 In a bowl, whisk the eggs.» the points that other recipes print behind the numbers. */
export function markStepNumbers(lines: readonly string[]): string[] {
  let last = 0;
  return lines.map((line) => {
    const [, number, step = ""] = BARE_STEP_NUMBER.exec(line) ?? [];
    const isNext = Number(number) === last + 1 || (number === "1" && isInstructionSentence(step));
    if (!isNext || (last === 0 && !isInstructionSentence(step))) return line;
    last = Number(number);
    return `${number}. ${step}`;
  });
}

const HEADING = /^[^\d:.,;()•*-]{3,40}$/;
const BEGINS_WITH_AMOUNT = /^\W*[\d¼½¾⅓⅔⅛]/;

/** «Mash», «Peanut Butter & Jelly» */
const TITLE = /^\p{Lu}\S*(?: (?:\p{Lu}\S*|&|and|for|of|the|with))*$/u;
const LIST_HEADING = /^\W*ingredients\b/i;

/**
 * Marks the headings that look like ingredients, too. A blank line above them, their capitals or what stands around
 * them tells: «White sauce» above «50 g butter», «Chicken» above «4 chicken breasts».
 */
export function markPartHeadings(lines: readonly string[]): string[] {
  let hasRows = false;
  return lines.map((line, at) => {
    const [before = "", next = ""] = [lines[at - 1]?.trim(), lines[at + 1]?.trim()];
    const isListHeading = LIST_HEADING.test(line);
    hasRows ||= BEGINS_WITH_AMOUNT.test(line) || isListHeading;
    if (!hasRows || isListHeading || !HEADING.test(line) || !BEGINS_WITH_AMOUNT.test(next)) return line;
    if (isPageFurnitureText(line)) return line;
    const heading = line.trim();
    const isTitle =
      TITLE.test(heading) && / \p{Ll}+$/u.test(next) && (heading.includes(" ") || !resolveIngredient(heading));
    const isNamedBelow = next.toLowerCase().includes(` ${heading.toLowerCase()} `);
    return before === "" || LIST_HEADING.test(before) || isTitle || isNamedBelow ? `${heading}:` : line;
  });
}

const ONLY_MEASURE = phrase`^${QUANTITY} ?${UNIT}$`;
const beginsItem = (text: string) =>
  (hasLeadingQuantityOrUnitEvidence(text) && !ONLY_MEASURE.test(text)) || resolveIngredient(text) !== undefined;

/** «3 ripe bananas, 1 egg, a pinch of salt, flour» as rows. */
export function splitCommaList(line: string): readonly string[] | undefined {
  const items: string[] = [];
  for (const piece of line.replace(/[.,;]$/, "").split(", ")) {
    if (items.length === 0 || beginsItem(piece)) items.push(piece);
    else items.push(`${items.pop()}, ${piece}`);
  }
  return items.filter(hasLeadingQuantityOrUnitEvidence).length >= 3 ? items : undefined;
}

const PARAGRAPH = phrase`^(?:[^\d.:]{1,60}: ?)?(${QUANTITY}(?:[^.]|\.(?=\d))+)\. ([A-Z].+)$`;

/** «Scones: 225 g flour, 55 g butter, 150 ml milk. Rub the butter into the flour.» as lines. */
export function splitRecipeParagraph(line: string): readonly string[] | undefined {
  const [, list = "", method = ""] = PARAGRAPH.exec(line) ?? [];
  const items = splitCommaList(list);
  return items && isInstructionSentence(method.split(". ", 1)[0]!) ? [...items, method] : undefined;
}
