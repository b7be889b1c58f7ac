import { collapseSpaces } from "../base/text";
import { repairImportedText } from "../base/textRepair";
import { remembered } from "./memory";
import { parseStepMarker, splitAtStepMarkers } from "./stepMarkers";
import { NUMBER_START, PACKAGE_SIZE_UNIT_START, phrase, words } from "./text/grammar";

export const VULGAR_FRACTION_TEXTS: ReadonlyMap<string, string> = new Map([
  ["¼", "1/4"],
  ["½", "1/2"],
  ["¾", "3/4"],
  ["⅓", "1/3"],
  ["⅔", "2/3"],
  ["⅛", "1/8"],
  ["⅜", "3/8"],
  ["⅝", "5/8"],
  ["⅞", "7/8"],
]);
/** References that text repair leaves because their semicolon is missing. */
const CHARACTER_REFERENCES = new Map([
  ["frac12", "1/2"],
  ["half", "1/2"],
  ["frac14", "1/4"],
  ["frac34", "3/4"],
  ["frac13", "1/3"],
  ["frac23", "2/3"],
  ["frac18", "1/8"],
  ["frac38", "3/8"],
  ["frac58", "5/8"],
  ["frac78", "7/8"],
  ["amp", "&"],
  ["nbsp", " "],
  ["ndash", "-"],
  ["mdash", "-"],
  ["minus", "-"],
  ["quot", '"'],
  ["ldquo", '"'],
  ["rdquo", '"'],
  ["apos", "'"],
  ["lsquo", "'"],
  ["rsquo", "'"],
  ["times", "x"],
]);
/** «1-1/2 cups» is no range: it would end below its start. */
const HYPHENED_MIXED_NUMBER = /(?<![\d/.,])(\d+) ?- ?(?=([1-9]\d?)\/([1-9]\d?)(?!\d))/g;
/**
 * «1 000 g», «1'500 g» and «1.500 ml»: no package holds 000 of anything, and nobody weighs thousandths of a gram. «1 500 g» may be
 * one piece of 500 g.
 */
const PARTED_THOUSANDS =
  /(?<![\d.,/])([1-9]\d{0,2})(?: (?=0\d\d(?![\d/]))|\.(?=\d{3} ?(?:g|gr|grams?|ml)\b)|['’](?=\d{3} ?(?:g|gr|grams?|ml)\b))/g;

/** Numbers that are written in two parts, each as one. */
export function joinPartedNumbers(text: string): string {
  return text
    .replace(PARTED_THOUSANDS, "$1")
    .replace(HYPHENED_MIXED_NUMBER, (range, whole, over, under) =>
      Number(over) < Number(under) ? `${whole} ` : range,
    );
}

const HYPHEN_BEFORE_UNIT = new RegExp(`${NUMBER_START}(\\d+(?:\\.\\d+)?) ?- ?(?=${PACKAGE_SIZE_UNIT_START})`, "gi");

/** Whether a text holds anything that is written in more than one way; most short texts don't. */
const HAS_VARIANTS = /[^\w ,.'%/()+]| [ ),]|\( ?\(| X \d|\d,\d|(?<!\d)\.\d|\d 0\d\d|\d[.']\d{3}/;

/** The form in which every rule reads a line: plain characters, single blanks, round brackets, "400 g" for "400-g". */
export function normalizeIngredientText(text: string): string {
  return HAS_VARIANTS.test(text) ? unifyVariants(text) : text.trim();
}

const unifyVariants = remembered((text) =>
  joinPartedNumbers(
    withDecimalPoints(decodeReferences(collapseSpaces(repairImportedText(text)))).replace(
      /[¼½¾⅓⅔⅛⅜⅝⅞]/g,
      (character) => VULGAR_FRACTION_TEXTS.get(character) ?? character,
    ),
  )
    .replace(/ X (?=\d)/g, " x ")
    .replace(HYPHEN_BEFORE_UNIT, "$1 ")
    .replaceAll("[", "(")
    .replaceAll("]", ")")
    .replace(/\) ?\(\(/g, " (")
    .replace(/\( ?\(/g, "(")
    .replaceAll(" )", ")")
    .replaceAll(" ,", ",")
    .replace(/ +/g, " ")
    .trim(),
);

function decodeReferences(text: string): string {
  if (!text.includes("&")) return text;
  return text.replace(/&(?:#x([0-9a-f]+)|#(\d+)|([a-z][a-z0-9]+));?/gi, (written, hex, decimal, name) => {
    if (name) return CHARACTER_REFERENCES.get(name.toLowerCase()) ?? written;
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal);
    return code <= 0x10ffff ? String.fromCodePoint(code) : written;
  });
}

/**
 * Commas part thousands; in "1,5" the comma is the decimal point of many countries, and ".5" is "0.5". Nobody cooks
 * "1,500 kg" by the ton.
 */
export function withDecimalPoints(text: string): string {
  return text
    .replace(/(?<![\w.,)])\.(?=\d)/g, "0.")
    .replace(
      /(?<![\d.,])(\d+),(\d{1,2}|\d{3}(?= ?(?:kg|kilos?|l|litres?|liters?)\b))(?![\d,])|(?<![\d.,])0,(\d+)/gi,
      (number) => number.replace(",", "."),
    );
}

/** Without the given characters at the end. A plain loop, since a pattern would search every run of them again. */
function trimEndOf(text: string, characters: string): string {
  let end = text.length;
  while (end > 0 && characters.includes(text[end - 1]!)) end -= 1;
  return text.slice(0, end);
}

export function trimTrailingPunctuation(text: string): string {
  return trimEndOf(text.trimEnd(), ".,;:)]- \n\t").trim();
}

export function cleanNameText(text: string): string {
  return collapseSpaces(trimEndOf(trimTrailingPunctuation(text).replace(/^[,;:\-–—\s]+/, ""), "*+"));
}

const NEGATION_SOFTENERS = words(
  "really|actually|truly|strictly|necessarily|generally|normally|usually|always|remotely|considered|regarded|treated",
  "deemed|as|an?|at|all",
);
const NEGATION_AT_END = phrase`(?:${words(
  "not|never|by no means|in no way|under no circumstances|no longer",
)}|${words("(?:is|are|was|were)n'?t")}(?: ${NEGATION_SOFTENERS}){0,4}) ?$`;

/** Whether the text before a position ends in a negation, such as "isn't strictly". */
export function isNegatedBefore(text: string, position: number): boolean {
  return NEGATION_AT_END.test(collapseBefore(text, position));
}

/** The few words before a position: enough for every phrase that is looked for there. */
function collapseBefore(text: string, position: number): string {
  return text.slice(Math.max(0, position - 80), position).replace(/\s+/g, " ");
}

/** Takes the word "optional" out, but not where the text denies it. */
export function removeOptionalWord(text: string): string {
  if (!/optional/i.test(text)) return text;
  return text.replace(OPTIONAL_WORD, (word, position) =>
    isNegatedBefore(text, position) || /(?:actually|not only) ?$/i.test(collapseBefore(text, position)) ? word : "",
  );
}
/** «Optional garnish» tells what the ingredient is for, so it keeps the word. */
const OPTIONAL_WORD = new RegExp(`\\(?${words("optional")}\\)?(?! (?:garnish|topping|add-in|for serving)\\b)`, "gi");

const CUT = words("bone-in", "boneless", "skin-on", "skinless");
const JOINED_CUTS = phrase`(${CUT}) and (?=${CUT})`;

const PLAIN_WORDS = /^\w+(?: \w+)*$/;

export const tidyIngredientNote = remembered((text: string): string => {
  if (PLAIN_WORDS.test(text) && !/optional|skinless|boneless/i.test(text)) return text;
  const note = collapseSpaces(removeOptionalWord(trimTrailingPunctuation(text)))
    .replace(/ \(([^()]*)$/, "; $1")
    .replace(/^\(+/, "");
  return collapseSpaces(
    trimEndOf(trimEndOf(note, ")").replace(/^(?:\* ?)+/, ""), "*")
      .replace(/ ?[,;](?: ?[,;])+ ?/g, ", ")
      .replace(/ ([,;])/g, "$1")
      .replace(/([,;])(?=[^\s\d])|(?<!\d)([,;])(?=\S)/g, "$1$2 ")
      .replace(JOINED_CUTS, "$1, ")
      .replace(/^[,;:\s]+/, ""),
  );
});

export function toTitleCase(text: string): string {
  return text.trim().replace(/[\p{L}\p{N}_]\S*/gu, (word) => {
    const [first = ""] = word;
    return first.toUpperCase() + word.slice(first.length).toLowerCase();
  });
}

export function toNameTitleCase(text: string): string {
  return toTitleCase(text).replace(/\b(?:And|Or|Of)\b/g, (word) => word.toLowerCase());
}

const BULLET = "[•▪◦☐☑☒✓✔]";
const NUMBERED_BULLET = new RegExp(`^(?:\\d+ *)?${BULLET}\\s+(?:${BULLET}\\s+)?`);

const WITHOUT_BULLET = /^(?:[a-z]|\d+(?: \d| ?[a-z]))/i;

/** The line without its bullet, check box or list number. */
export function stripListBullet(line: string): string {
  const text = repairImportedText(line).trim();
  if (WITHOUT_BULLET.test(text)) return text;
  const unmarked = text.replace(NUMBERED_BULLET, "");
  if (unmarked !== text) return unmarked.trim();
  return text
    .replace(/^[-*•▪◦\s]+/, "")
    .replace(/^\d+[.)]\s+/, "")
    .trim();
}

/** A method line without bullet and hashtags; its printed step number stays in front. */
export function cleanStepLine(line: string): string {
  const text = repairImportedText(line);
  const step = parseStepMarker(text);
  const body = collapseSpaces(stripListBullet(step?.body ?? text).replace(/#[\p{L}\p{N}_-]+/gu, ""));
  return step && body ? `${step.marker} ${body}` : body;
}

/** The steps of a run-on method text, or the text itself when it is one step. */
export function splitInstructionSteps(text: string): string[] {
  if (!text) return [];
  const steps = splitAtStepMarkers(text).map(cleanStepLine).filter(Boolean);
  return steps.length > 1 ? steps : [text];
}
