import { isCatalogueWord } from "../../catalogue/identity/recipeTextMatch";
import { isCountStockIngredient } from "../../catalogue/purchase/stockUnits";
import { canonicalUnitText } from "../../catalogue/units/unitRegistry";
import { remembered } from "../memory";
import { extractIngredientQualifiers } from "../name/descriptors";
import { isDescriptorOnlyText, isParserDescriptorWord } from "../name/descriptorWords";
import { dedupeNotes } from "../name/notes";
import type { IngredientQuantity, ParsedIngredient } from "../parsedRecords";
import { countLeadingQuantityTokens, countLeadingUnitTokens, parseQuantity } from "../quantity";
import { resolveIngredient } from "../text/catalogueNames";
import { PIECE, phrase, QUANTITY } from "../text/grammar";
import { cleanNameText } from "../textForms";

/** What the rules know of the line they read. */
export interface LineReading {
  readonly line: string;
  readonly optional: boolean;
  /** What was taken off the text so far. */
  readonly notes: readonly string[];
  /** Reads a shorter line inside this one. */
  readonly parse: (text: string) => ParsedIngredient;
}

/** A rule reads one shape of line and gives nothing for any other. */
export type LineRule = (text: string, reading: LineReading) => ParsedIngredient | undefined;

/** The reading of the first rule that knows the text's shape. */
export function firstResult(
  rules: readonly LineRule[],
  text: string,
  reading: LineReading,
): ParsedIngredient | undefined {
  for (const rule of rules) {
    const result = rule(text, reading);
    if (result) return result;
  }
  return undefined;
}

interface Finding {
  readonly name: string;
  readonly quantity?: IngredientQuantity;
  readonly unit?: string;
  readonly notes?: readonly string[];
  readonly optional?: boolean;
}

/** What a rule found, as the name clean-up takes it over. */
export function found(
  { line, optional, notes: known }: LineReading,
  { name, quantity = "", unit = "", notes = known, optional: alsoOptional = false }: Finding,
): ParsedIngredient {
  return {
    name,
    quantity,
    unit,
    optional: optional || alsoOptional,
    notes: dedupeNotes(notes).join("; "),
    sourceIngredientLine: line,
  };
}

/** The quantity's value when it is a number above 0; a range has none. */
export function positiveNumber(text: string): number | undefined {
  const value = parseQuantity(text);
  return typeof value === "number" && value > 0 ? value : undefined;
}

/** "3 eggs" counts eggs: some ingredients are stocked by count, so that their amount needs no unit. */
export function impliesEachUnit(quantity: string, unit: string, name: string, line: string): boolean {
  const ingredient = unit === "" && quantity !== "" ? resolveIngredient(name) : undefined;
  return (
    ingredient !== undefined &&
    typeof parseQuantity(quantity) === "number" &&
    !/\b(?:to taste|as needed|for serving|to drizzle)\b/i.test(line) &&
    isCountStockIngredient(ingredient)
  );
}

const BARE_PIECES = phrase`^${QUANTITY} ${PIECE}$`;
const NO_NAMES = /^(?:add[- ]?ins?|optional|notes?|(?:plus (?:more|extra) )?for serving)$/i;

/** Whether a text may be an ingredient's name rather than a remark. */
export function looksLikeIngredientName(text: string): boolean {
  const clean = cleanNameText(text);
  if (clean.length < 3 || !/\p{L}/u.test(clean) || /\bor\b/i.test(clean) || BARE_PIECES.test(clean)) return false;
  const name = cleanNameText(extractIngredientQualifiers(clean, []).name);
  return (
    name !== "" &&
    !isDescriptorOnlyText(name) &&
    !NO_NAMES.test(name) &&
    name.split(" ").some((word) => !isParserDescriptorWord(word))
  );
}

/** Whether a word can't tell which food is meant: "sliced", "lovely". */
export const onlyDescribes = (word: string) => isDescriptorOnlyText(word) || !isCatalogueWord(word);

interface Measure {
  readonly quantity: string;
  /** Canonical, or empty. */
  readonly unit: string;
  readonly rest: string;
}

/** The amount, unit and rest of a text; a unit only counts behind an amount. */
export const readMeasure = remembered((text: string): Measure => {
  const all = text.split(" ");
  const quantityLength = countLeadingQuantityTokens(all);
  const unitLength = quantityLength > 0 ? countLeadingUnitTokens(all.slice(quantityLength)) : 0;
  const restStart = quantityLength + unitLength;
  return {
    quantity: all.slice(0, quantityLength).join(" "),
    unit: unitLength > 0 ? canonicalUnitText(all.slice(quantityLength, restStart).join(" ")) : "",
    rest: all.slice(restStart).join(" "),
  };
});
