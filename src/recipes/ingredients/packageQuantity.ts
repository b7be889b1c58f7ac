import { collapseSpaces } from "../../base/text";
import {
  buildMeasurementUnitAliasPattern,
  getMeasurementUnit,
  resolveMeasurementUnit,
} from "../../catalogue/units/unitRegistry";
import type { RecipeIngredient } from "../recipeRecords";
import { readPositiveQuantity } from "./recipeQuantity";

/** What counted packages or pieces hold together where the recipe says so: 800 g for "2 x 400 g cans". */
export function parseCompoundPackageQuantity(
  row: RecipeIngredient,
): { readonly quantity: number; readonly unit: string } | undefined {
  const count = readPositiveQuantity(row.quantity);
  const texts = [row.sourceIngredientLine, row.originalText, row.notes].map((text) => text?.trim()).filter(Boolean);
  if (count === undefined || getMeasurementUnit(row.unit)?.family !== "count" || texts.length === 0) return undefined;
  const text = collapseSpaces(texts.join(" "));
  for (const { pattern, isFinal, read } of RULES) {
    const found = pattern.exec(text)?.groups;
    if (!found) continue;
    const amount = readPositiveQuantity(found.amount ?? "");
    const factor = found.factor === undefined ? count : readPositiveQuantity(found.factor);
    const unit = resolveMeasurementUnit(found.unit);
    if (amount && factor && unit) return { quantity: read(amount, factor, count), unit };
    if (isFinal) return undefined;
  }
  return undefined;
}

/** Whether a text speaks of tins, jars or other packages. */
export function namesPackage(text: string): boolean {
  return PACKAGE_WORD.test(text);
}

interface PackageRule {
  /** The groups are the amount with its unit and, where the wording has one, a number before them. */
  readonly pattern: RegExp;
  /** Where this wording stands, no other one counts. */
  readonly isFinal?: true;
  readonly read: (amount: number, factor: number, count: number) => number;
}

// Numbers are only tried from their first digit, so that long runs of digits stay cheap.
const NUMBER = String.raw`(?<![\d.,/])\d+(?:[.,]\d+)?(?: \d+/\d+|/\d+)?`;
const UNIT = buildMeasurementUnitAliasPattern({ families: ["mass", "volume"] });
const MEASURE = String.raw`(?<amount>${NUMBER})(?: ?- ?| ?)(?<unit>${UNIT})\b\.?`;
const CONTAINER = buildMeasurementUnitAliasPattern({
  units: ["can", "jar", "bottle", "packet", "container", "bag", "box"],
});
const PACKAGE_WORD = new RegExp(`\\b(?:${CONTAINER})\\b`, "i");
const FACTOR = `(?<factor>${NUMBER})`;
const EACH = "(?:each|per|apiece)\\b";

const wording = (source: string) => new RegExp(source, "i");
const multiply = (amount: number, factor: number) => amount * factor;
const take = (amount: number) => amount;

/** In order. */
const RULES: readonly PackageRule[] = [
  { pattern: wording(`${MEASURE} ?(?:in )?(?:total|altogether|combined)\\b`), isFinal: true, read: take },
  { pattern: wording(`^${FACTOR} ?[x×] ?${MEASURE}`), read: multiply },
  {
    pattern: wording(`${FACTOR} ?(?:-|to) ?${MEASURE} ?${EACH}`),
    read: (to, from, count) => ((from + to) / 2) * count,
  },
  { pattern: wording(`${MEASURE} ?${EACH}`), read: multiply },
  { pattern: wording(`^${FACTOR} (?:x )?${MEASURE} ?(?:${CONTAINER})\\b`), read: multiply },
  {
    pattern: wording(`\\b(?:about|approx(?:imately)?|roughly|around|equivalent to|yields?)\\b\\.? ?${MEASURE}`),
    read: take,
  },
];
