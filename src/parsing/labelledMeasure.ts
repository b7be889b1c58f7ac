import { matchIngredient } from "./catalogueNames";
import { LENGTH_UNIT, NUMBER, PIECE, phrase, QUANTITY, SIZE, UNIT, words } from "./grammar";
import {
  hasLeadingQuantityOrUnitEvidence,
  isBylineOrMetadataLine,
  isComponentHeadingText,
  isIngredientSectionHeading,
  isInstructionSectionHeading,
  isRecipeSectionBoundary,
  startsWithCookingAction,
  toLineLookupKey,
} from "./lineDetectors";
import { replaceLeadingNumberWords } from "./quantity";
import { cleanNameText, normalizeIngredientText } from "./textForms";

const ABOUT_AT_END = /^([^,]+), ?(about|approximately|approx\.?|roughly|around) (.+)$/i;

/** Puts the amount of «Flour: 2 cups» and «Flour, about 2 cups» in front of the name. */
export function reorderLabelledMeasure(line: string): string {
  const [, named = "", about, amount = ""] = ABOUT_AT_END.exec(line) ?? [];
  if (about && hasLeadingQuantityOrUnitEvidence(amount) && !hasLeadingQuantityOrUnitEvidence(named)) {
    return `${about} ${amount} ${named}`;
  }
  const [, counted = "", count, remark = ""] = AMOUNT_AT_END.exec(line) ?? [];
  if (count && matchIngredient(counted)) return `${count} ${counted}${remark}`;
  // «Flour (2 cups), sifted»
  const [, bare = "", stated = "", rest = ""] = AMOUNT_IN_BRACKET.exec(line) ?? [];
  if (stated && matchIngredient(bare)) return `${stated} ${bare}${rest}`;
  const [separator = ""] = SEPARATOR.exec(line) ?? [];
  const index = line.indexOf(separator);
  const label = cleanNameText(line.slice(0, index)).replace(/^[^\p{L}\p{N}]+/u, "");
  const measure = normalizeIngredientText(line.slice(index + separator.length)).replace(/\.$/, "");
  if (label === "" || measure === "") return line;
  // «For the topping: 50 g breadcrumbs», «To serve: steamed rice»
  if (/^for /i.test(label) && isComponentHeadingText(toLineLookupKey(label))) return measure;
  if (/^to serve$/i.test(label)) return `${measure}, to serve`;
  const isApart = separator === " - ";
  if (hasLeadingQuantityOrUnitEvidence(label)) {
    // «800 g: potatoes», «2 oranges - juice and zest»
    if (ONLY_MEASURE.test(label)) return `${label} ${measure}`;
    return isApart && /^\p{L}/u.test(measure) ? `${line.slice(0, index)}, ${measure}` : line;
  }
  if (!isIngredientLabel(line, label)) return line;
  const [, counts, more] = LABELLED_AMOUNT.exec(replaceLeadingNumberWords(measure)) ?? [];
  const name = label.includes("(") ? `${label})` : label;
  if (counts) return `${counts} ${name}${more ? `, ${more}` : ""}`;
  // «Tamarind - a lemon-sized ball»
  return isApart && matchIngredient(label) ? `${label}, ${measure}` : line;
}

/** What parts a name from its amount. The hyphen of "self-raising" doesn't. */
const SEPARATOR = / - |:|-(?= ?(?:\d|an? |one ))|, ?(?=\d)/i;
const AMOUNT_IN_BRACKET = phrase`^([^\d(]+) \((${QUANTITY}(?: ?(?:${UNIT}|${SIZE}))?)\)(.*)$`;
const ONLY_MEASURE = phrase`^${QUANTITY} ?${UNIT}$`;

/** «Onion 1 large (chopped)», «Tomatoes 2 nos.», «Coriander a handful» */
const AMOUNT_AT_END = phrase`^([a-zÀ-ɏ](?:[a-zÀ-ɏ ]|-(?=[a-z]))*?)(?: x)? (${QUANTITY}(?: ?(?:${UNIT}|${SIZE}))?|an? ${UNIT})(?: nos?\.?)?( \([^()]*\)| ${QUANTITY}(?: ?${UNIT})?)?$`;

function isIngredientLabel(line: string, label: string): boolean {
  const key = toLineLookupKey(label);
  return !(
    startsWithCookingAction(label) ||
    isBylineOrMetadataLine(line) ||
    isIngredientSectionHeading(key) ||
    isInstructionSectionHeading(key) ||
    isRecipeSectionBoundary(key)
  );
}

const HEAPED = words("really heaping|very generous|heaped|heaping|rounded|level|scant|generous");
const AMOUNTS = [
  `(?:an?|one) (?:${HEAPED} )?${UNIT}`,
  `(?:an?|one|1) ${SIZE} ${UNIT}`,
  `${NUMBER}[- ]?${LENGTH_UNIT} ${PIECE}`,
  `${QUANTITY} ?${UNIT}`,
  `${QUANTITY} ${SIZE}`,
  `${QUANTITY}(?= ?,|$)`,
];
const LABELLED_AMOUNT = phrase`^(${AMOUNTS.join("|")})(?:[ ,]+(.+))?$`;
