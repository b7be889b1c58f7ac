import { collapseSpaces } from "../../base/text";
import { repairImportedText } from "../../base/textRepair";
import { hasNameWordsAfterQuantity } from "../name/noteSplitting";
import { parseStepMarker, splitAtStepMarkers } from "../stepMarkers";
import {
  LENGTH_UNIT,
  NUMBER,
  NUMBER_START,
  PACKAGE,
  PACKAGE_SIZE_UNIT,
  PIECE,
  phrase,
  QUANTITY,
  SIZE,
  UNIT,
  words,
} from "../text/grammar";
import {
  hasLeadingQuantityOrUnitEvidence,
  isBylineOrMetadataLine,
  isComponentHeadingText,
  isIngredientSectionHeading,
  isInstructionSectionHeading,
  isInstructionSentence,
  isPageFurnitureText,
  isRecipeSectionBoundary,
  isSocialOrVideoNoise,
  toLineLookupKey,
} from "../text/lineDetectors";
import { stripListBullet } from "../textForms";
import {
  joinNamesWithAmounts,
  joinWrappedLines,
  markPartHeadings,
  markStepNumbers,
  pairFactColumns,
  readUnitColumns,
  splitCommaList,
  splitListedPart,
  splitRecipeParagraph,
} from "./brokenText";
import { mergeAdjacentRecipeLines, turnNamesFirst } from "./mergedLines";

/** Labels that pages print in front of what they head, often in the middle of a line. */
const INLINE_SECTION_LABELS = [
  "ingredients and recipe",
  "ingredients you'll need",
  "ingredients youll need",
  "ingredients required",
  "ingredients needed",
  "ingredients list",
  "ingredients for making",
  "ingredients",
  "ingredient",
  "you will need",
  "you'll need",
  "you need",
  "recipe for",
  "spices",
  "dip sauce",
  "optional",
  "chocolate cake layer",
  "coffee syrup",
  "chocolate mousse",
  "chocolate glaze",
  "pasta",
  "beef & sauce",
  "beef and sauce",
  "finish",
  "method",
  "how to make (?:it|them|this)",
  "what to do",
  "directions",
  "instructions",
  "process",
  "preparation(?! ?: ?\\d)",
  "steps",
];
const INLINE_LABEL = new RegExp(
  `(?<![\\wÀ-ɏ(])((?:(?:for|to make|make) )?(?:the )?(?:${INLINE_SECTION_LABELS.join("|")})(?: \\([^():]{1,30}\\))?) ?:`,
  "gi",
);
/** A heading that fills its line, such as «For the pasta:», needs no line of its own. */
const HEADING_LINE = /^[^\d.,;:]{1,60}:$/;
/** «1️⃣ Cook the pasta», «1 | Cook the pasta» */
const STEP_SIGN = /(\d)\ufe0f?\u20e3\s*|^(\d{1,2}) \| |^[ \t]*step (\d{1,2}) (?=[a-z])/gim;
/** «1.Heat the oil» */
const GLUED_NUMBER = /^([ \t]*\d{1,2}[.)])(?=\p{Lu}\p{Ll})/gmu;
const LIST_ITEM_AFTER_SENTENCE = /([.!?])\s+(?=(?:\d+[.)]|[-*•▪◦])\s)/g;

/** Emphasis and heading marks of plain-text answers: «**2** eggs», «### Method» */
const MARKUP = /\*\*|__|^[ \t]*#{1,6}[ \t]+/gm;
/** «S & P» */
const SALT_AND_PEPPER = /^([^\p{L}\d\n]*)s ?(?:&|and|n) ?p(?=$|,)/gimu;
/** «Makes24» */
const GLUED_FACT = /\b(makes|serves|servings|yields?)(?=\d)/gi;
/** «4garlic cloves», «1large onion» */
const GLUED_AMOUNT = /^([ \t]*(?:[-*•▢] ?)?(?:\d+\/)?\d{1,3})(?=[a-z]{3})/gm;
/** A field for the number of servings stands on a line of its own. */
const SERVINGS_FIELD = /^for\s*\n\s*(\d{1,2})\s*\n\s*(?=(?:people|portions|servings)$)/gim;
/** Answered mail marks each line that it quotes. */
const QUOTE_MARK = /^[ \t]*(?:> ?)+/gm;
/** «Sauce –» above its rows */
const DASHED_HEADING = /^([^\d\n:]{3,40}) [-–—]$/gm;
/** «The night before...» */
const TRAILING_DOTS = /^([^.\n]{3,40}?) ?(?:\.{3}|…)$/gm;
/** «*Bobotie*», as messages have it */
const EMPHASIZED_LINE = /^([*_])(\S.*)\1$/gm;
/** Pictures in place of bullets */
const LEADING_PICTURES = /^(?:\p{Extended_Pictographic}[\u200d\ufe0f\u{1f3fb}-\u{1f3ff}]*\s*)+/gmu;

/** «| Onion | 1 |» and the line below a table's head */
const TABLE_ROW = /^[ \t]*\|(.*)\|[ \t]*$/gm;
const TABLE_RULE = /^[-:| \t]+$/;

/** Bakers print each amount as a share of the flour, too. */
const SHARE_CELL = /\t\d+(?:[.,]\d+)? ?%$/gm;
/** «1.5 kg | pork», «2 | onions» */
const PIPED_AMOUNT = new RegExp(`^${QUANTITY} ?${UNIT} \\| `, "im");
const PIPED_CELL = /^(\d[^|\n]{0,15}) \| /gm;
/** «Ingredients[edit | edit source]» */
const WIKI_EDIT = /\[edit[^\]\n]*\]/g;
/** «1», «1» and «egg»: a table with a column for each system of units */
const REPEATED_CELL = /^([^\t\n]{1,20})\t\1\t/gm;

function stripMarkup(text: string): string {
  return text
    .replace(TABLE_ROW, (_row, cells: string) => (TABLE_RULE.test(cells) ? "" : cells.replaceAll("|", "\t")))
    .replace(PIPED_CELL, PIPED_AMOUNT.test(text) ? "$1 " : "$&")
    .replace(WIKI_EDIT, "")
    .replace(REPEATED_CELL, "$1\t")
    .replace(SHARE_CELL, "")
    .replace(CHECKBOX, "")
    .replace(PLUS_BULLET, COUNTED_PLUS.test(text) ? "" : "$&")
    .replace(/!+(?=\))/g, "")
    .replace(QUOTE_MARK, "")
    .replace(MARKUP, "")
    .replace(DASHED_HEADING, "$1:")
    .replace(TRAILING_DOTS, "$1")
    .replace(EMPHASIZED_LINE, "$2")
    .replace(LEADING_PICTURES, "");
}

/** What a browser prints at the edges of its pages */
const PAGE_NUMBER =
  /^\s*(?:[^\d\s][^\d]{0,60}\s(?:p\.|page) ?\d+|page \d+(?: of \d+)?|(?:about:blank|(?:https?|file):\/\/\S+)\s+\d+(?:\/| of )\d+)\s*$/i;
/** «+ 2 eggs» */
const PLUS_BULLET = /^[ \t]*\+ /gm;
const COUNTED_PLUS = /^[ \t]*\+ [\d¼½¾⅓⅔⅛]/m;
/** «[ ] 2 eggs» */
const CHECKBOX = /^[ \t]*(?:[-*] )?\[[ x]?\] /gim;

/** In a page without line breaks headings stand between sentences: «... Ingredients 3 eggs ... Method 1. Whisk ...» */
const BARE_LABEL =
  / (?:(Ingredients|INGREDIENTS|What you need|You(?:'ll| will)? need) (?=\d)|(What to do|How to make it|Method|METHOD|Instructions|INSTRUCTIONS|Directions|DIRECTIONS) (?=(?:Step )?1\b|\p{Lu})|(Notes|NOTES|Nutrition|NUTRITION|Comments|COMMENTS) (?=\p{Lu}))/gu;
const BARE_STEP = /\s(?:Step|STEP) (\d{1,2})[:.]? (?=\p{Lu})/gu;
const LONG_LINE = /^.{200,}$/gm;

/** «You'll need 2 bananas, 250 ml milk and 1 tsp honey.» */
const SPOKEN_LIST =
  /(?:^|(?<=[.!?:] ))(?:(for [a-z\d ]{1,20}),? )?(?:you(?:['’]ll|['’]d| will)? need|we need|you(?:['’]re| are) going to need) (?=(?:\d|an? ).*, (?:\d|an? ))/gim;

/** «Ingredients - 500 g chicken, 1 onion» */
const DASHED_LABEL = /^(ingredients|method|directions|instructions) ?[-–—] (?=\S)/gim;

/** «Author: Tess Cook Time: 12 minutes Yield: 18 cookies Category: Cookies» */
const FACTS_IN_A_ROW =
  /(?<=: ?[^:\n]{2,40}) (?=(?:(?:prep|cook|total) time|yields?|servings?|serves|category|course|cuisine|method|author|diet): )/gi;
/** «Method: Baking» between «Category: Cookies» and «Cuisine: French» heads no steps. */
const WAY_OF_COOKING = /^method: ?[\w -]{3,20}$(?=\n(?:cuisine|diet|category|keywords?):)/gim;

/** A recipe text as lines that each hold one thing: a heading, an ingredient or method text. */
export function splitRecipeText(text: string): string[] {
  const lines = stripMarkup(repairImportedText(text))
    .replaceAll("\r", "")
    .replace(LONG_LINE, (line) => line.replace(BARE_LABEL, "\n$1$2$3:\n").replace(BARE_STEP, "\n$1. "))
    .replace(SPOKEN_LIST, "\n$1\nIngredients:\n")
    .replace(DASHED_LABEL, "$1: ")
    .replace(SERVINGS_FIELD, "for $1 ")
    .replace(GLUED_NUMBER, "$1 ")
    .replace(GLUED_AMOUNT, "$1 ")
    .replace(GLUED_FACT, "$1 ")
    .replace(SALT_AND_PEPPER, "$1Salt and pepper")
    .replace(FACTS_IN_A_ROW, "\n")
    .replace(WAY_OF_COOKING, "")
    .replace(STEP_SIGN, "$1$2$3. ")
    .replace(LIST_ITEM_AFTER_SENTENCE, "$1\n")
    .split("\n")
    .filter((line) => !PAGE_NUMBER.test(line));
  const spaced = markPartHeadings(joinNamesWithAmounts(pairFactColumns(readUnitColumns(lines)))).map(collapseSpaces);
  const pieces = markStepNumbers(joinWrappedLines(spaced)).flatMap(splitRecipeTextLine);
  return mergeAdjacentRecipeLines(turnNamesFirst(joinWrappedLines(markStepNumbers(pieces))));
}

export function splitRecipeTextLine(line: string): string[] {
  const text = collapseSpaces(line);
  const labelled = HEADING_LINE.test(text) ? text : text.replace(INLINE_LABEL, "\n$1:\n");
  return labelled
    .split(/\n|[•‣⁃▪◦・]/)
    .map((piece) => piece.trim())
    .filter(Boolean)
    .flatMap(splitIngredientRun);
}

/** Cuts a line in which several ingredients run on: «2 eggs 1 cup milk». */
export function splitIngredientRun(line: string): string[] {
  const steps = splitAtStepMarkers(line);
  if (steps.length > 1 && steps.every((step) => parseStepMarker(step))) return steps;
  // «- 2 eggs - 1 cup milk - salt»
  if (/^- .* - \d/.test(line)) return line.split(/(?:^| )- /).filter(Boolean);
  const paragraph = splitRecipeParagraph(line) ?? splitListedPart(line);
  if (paragraph) return [...paragraph];
  if (parseStepMarker(line)) return [line];
  // «1 tbsp oil, 2 eggs, 100 g flour, a squeeze of lemon» sounds like a step, too.
  const list = hasLeadingQuantityOrUnitEvidence(line) || !isOneThing(line) ? splitCommaList(line) : undefined;
  if (list) return [...list];
  if (isOneThing(line)) return [line];
  const labelled = splitLabelledAmounts(line);
  if (labelled.length > 1) return labelled;
  const numbered = line
    .split(/ (?=\d+[.)] )/)
    .map(stripListBullet)
    .filter(Boolean);
  if (numbered.length > 1) return numbered;
  return splitRunOnAmounts(line);
}

const RECIPE_FACTS =
  /\b(?:makes|yields?|serves|servings?|feeds|portionen|(?:prep|preparation|cook|cooking|total) time|ready in)\b/i;

function isOneThing(line: string): boolean {
  const key = toLineLookupKey(line);
  return (
    isIngredientSectionHeading(key) ||
    isInstructionSectionHeading(key) ||
    isComponentHeadingText(key) ||
    isRecipeSectionBoundary(key) ||
    RECIPE_FACTS.test(line) ||
    isBylineOrMetadataLine(line, key) ||
    isInstructionSentence(line) ||
    (isSocialOrVideoNoise(line) && !hasLeadingQuantityOrUnitEvidence(line)) ||
    isPageFurnitureText(line)
  );
}

const LABELLED_AMOUNT = new RegExp(`([a-zÀ-ɏ][a-zÀ-ɏ &/'-]{1,45}?) ?[-–—] ?(${QUANTITY}) ?(${UNIT})`, "gi");

/** «Flour – 200 g Sugar – 100 g» */
function splitLabelledAmounts(line: string): string[] {
  const found = [...line.matchAll(LABELLED_AMOUNT)];
  if (found.length < 2) return [];
  const before = line.slice(0, found[0]!.index).trim();
  const rows = found.map(([whole, name = "", quantity, unit], at) => {
    const rest = line.slice(found[at]!.index + whole.length, found[at + 1]?.index);
    return `${quantity} ${unit} ${name.trim()}${rest}`.trim();
  });
  return /\p{L}/u.test(before) ? [before, ...rows] : rows;
}

const AMOUNT_START = new RegExp(`(?:^|(?<= ))${QUANTITY}(?: ?${UNIT} | (?!${UNIT}))(?=[a-zÀ-ɏ])`, "gi");
const NO_NAMES = new RegExp(`\\([^()]*\\)|${SIZE}|\\b(?:x|${PACKAGE}|${PIECE})\\b|\\bnos?\\b\\.?| +(?= )`, "gi");
const MEASURE = `${NUMBER} ?${UNIT}`;
const MEASURES = new RegExp(`${NUMBER_START}${MEASURE}`, "gi");
const ROUGHLY = words("about|approximately|approx\\.?|roughly|around|weighing|weighs?");

/** Amounts inside a line that begin no new ingredient: what stands before them and what they begin with. */
const INNER_AMOUNTS: readonly (readonly [before: RegExp, amount: RegExp])[] = [
  // «juice of 2 lemons», «zest 1 lemon», «1 cup plus 2 tbsp sugar», «cut into 8 wedges»
  [
    phrase`(?:^| )(?:or|of|from|juice|zest|rind|peel|plus|with|into|in|for|to|at|by|per|type|after|than|x|×|\+|=|-|${ROUGHLY}) $`,
    /^/,
  ],
  [phrase`${ROUGHLY} ${MEASURE} ?(?:-|to) ?$`, /^/],
  // «3/4 finely chopped», «10 minutes»
  [
    /^/,
    phrase`^${QUANTITY} (?:finely|roughly|coarsely|thinly|thickly|left|cut|of|or|and|for|to|at|in|on|more|extra|each|times|(?:second|minute|min|hour|hr|day|week|month|year|people|serving|portion)s?)\b`,
  ],
  // «Rounded 1/4 teaspoon salt»
  [/^(?:generous|heaped|heaping|heavy|level|packed|rounded|scant) $/i, /^/],
  // «From the 1956 cookery book»
  [/^/, phrase`^(?:19|20)\d\d (?!${UNIT})`],
  // «1 and 1/2 cups»
  [/\d (?:and |& ?)?$/i, /^\d+\/\d/],
  [phrase`${QUANTITY} ?${UNIT} ?/ ?$`, /^/],
  // «2 400 g cans»
  [phrase`(?:^| )${NUMBER} $`, phrase`^${NUMBER} ?${PACKAGE_SIZE_UNIT} (?:${PACKAGE})?`],
  // «chicken breasts, 500 g, diced»
  [/, ?$/, phrase`^${QUANTITY} ?${UNIT} ?(?:,|[.;]?$)`],
  [
    phrase`${words("cut|slic(?:ed?|es)|chop(?:ped)?|diced?|pieces?|rounds?|wedges?|strips?")}[^,;]*$`,
    phrase`^${NUMBER}[- ]?${LENGTH_UNIT}`,
  ],
];

function splitRunOnAmounts(line: string): string[] {
  const starts = [0];
  let depth = 0;
  let scanned = 0;
  for (const { index } of line.matchAll(AMOUNT_START)) {
    for (; scanned < index; scanned += 1) {
      if (line[scanned] === "(") depth += 1;
      if (line[scanned] === ")") depth = Math.max(0, depth - 1);
    }
    const before = line.slice(Math.max(starts.at(-1)!, index - 60), index);
    const amount = line.slice(index, index + 60);
    const isInner = INNER_AMOUNTS.some(([left, right]) => left.test(before) && right.test(amount));
    if (index > 0 && depth === 0 && !isInner && hasNameWordsAfterQuantity(before.replace(MEASURES, " ").trim())) {
      starts.push(index);
    }
  }
  const rows: string[] = [];
  for (const [at, start] of starts.entries()) {
    const row = line.slice(start, starts[at + 1]).replace(/[ /|]+$/, "");
    // «Onion 1 medium sized (chopped)» is one row: nothing is named behind the amount.
    if (
      at > 0 &&
      !hasNameWordsAfterQuantity(row.split(",", 1)[0]!.replace(MEASURES, " ").replace(NO_NAMES, " ").trim())
    )
      rows.push(`${rows.pop()} ${row}`);
    else rows.push(row);
  }
  return rows.length > 1 ? rows.flatMap(splitUnmeasured) : rows;
}

const SEASONING_TO_TASTE =
  / (?=(?:(?:sea|kosher|black|freshly|ground) )*(?:salt|pepper|sugar)(?: (?:and|&) (?:(?:black|freshly|ground) )*pepper)? (?:to taste|as (?:needed|required|per taste))\b)/i;
const AFTER_USAGE = /(?<=\b(?:to taste|as needed|as required|as per taste|for garnish|for serving)) (?=[a-z])/i;

const BEFORE_JUICE = /(?<=^\d.*[a-z]) (?=(?:juice|zest|(?:a )?(?:pinch|handful|splash|dash|drizzle|bunch|knob)) of )/i;

/** What stands without an amount between the others: «1 tomato, chopped salt to taste coriander for garnish» */
function splitUnmeasured(row: string): string[] {
  const [first = "", ...others] = row.split(SEASONING_TO_TASTE);
  return [first, ...others].flatMap((piece) => piece.split(AFTER_USAGE)).flatMap((piece) => piece.split(BEFORE_JUICE));
}
