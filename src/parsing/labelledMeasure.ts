import { matchIngredient } from "./catalogueNames";
import { LENGTH_UNIT, NUMBER, PIECE, phrase, QUANTITY, SIZE, UNIT } from "./grammar";
import {
  hasLeadingQuantityOrUnitEvidence,
  isBylineOrMetadataLine,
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
  if (label === "" || measure === "" || !isIngredientLabel(line, label)) return line;
  for (const [form, write] of LABELLED_MEASURES) {
    const found = form.exec(measure);
    if (found) return write(label, ...found.slice(1).map((group) => group ?? ""));
  }
  return line;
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

const ONE_UNIT = phrase`^(?:an?|one) ((?:(?:really heaping|very generous|heaped|heaping|rounded|level|scant|generous) )?${UNIT})$`;

/** In order: how the amount behind a label is written, and the line it gives. */
const LABELLED_MEASURES: readonly (readonly [RegExp, (label: string, ...parts: string[]) => string])[] = [
  [ONE_UNIT, (label, unit) => `1 ${unit} ${label}`],
  [phrase`^(${NUMBER}[- ]?${LENGTH_UNIT} ${PIECE})$`, (label, piece) => `1 ${piece} ${label}`],
  [
    phrase`^(${QUANTITY}) ?(${UNIT})(?:[ ,]+(.+))?$`,
    (label, quantity, unit, more) => `${quantity} ${unit} ${label}${more && `, ${more}`}`,
  ],
  [phrase`^(${QUANTITY}) (${SIZE})$`, (label, quantity, size) => `${quantity} ${size} ${label}`],
  [phrase`^(${QUANTITY})$`, (label, quantity) => `${quantity} ${label}`],
];
