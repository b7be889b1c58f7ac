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
import { cleanNameText, normalizeIngredientText } from "./textForms";

const ABOUT_AT_END = /^([^,]+), ?(about|approximately|approx\.?|roughly|around) (.+)$/i;

/** Puts the amount of «Flour: 2 cups» and «Flour, about 2 cups» in front of the name. */
export function reorderLabelledMeasure(line: string): string {
  const [, name = "", about, amount = ""] = ABOUT_AT_END.exec(line) ?? [];
  if (about && hasLeadingQuantityOrUnitEvidence(amount) && !hasLeadingQuantityOrUnitEvidence(name)) {
    return `${about} ${amount} ${name}`;
  }
  const [, counted = "", count] = COUNT_AT_END.exec(line) ?? [];
  if (count && matchIngredient(counted)) return `${count} ${counted}`;
  const at = line.search(/[-:]/);
  const label = cleanNameText(line.slice(0, Math.max(at, 0))).replace(/^[^\p{L}\p{N}]+/u, "");
  const measure = normalizeIngredientText(line.slice(at + 1)).replace(/\.$/, "");
  if (label === "" || measure === "") return line;
  // «For the topping: 50 g breadcrumbs»
  if (/^for /i.test(label) && isComponentHeadingText(toLineLookupKey(label))) return measure;
  if (!isIngredientLabel(line, label)) return line;
  const [, stated, more] = LABELLED_AMOUNT.exec(measure) ?? [];
  if (stated) return `${stated} ${label}${more ? `, ${more}` : ""}`;
  // «Tamarind - a lemon-sized ball»
  return line[at - 1] === " " && matchIngredient(label) ? `${label}, ${measure}` : line;
}

/** «Onion 1 large» */
const COUNT_AT_END = phrase`^([a-zÀ-ɏ][a-zÀ-ɏ ]*) (${QUANTITY}(?: ${SIZE})?)$`;

function isIngredientLabel(line: string, label: string): boolean {
  const key = toLineLookupKey(label);
  return !(
    hasLeadingQuantityOrUnitEvidence(label) ||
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
