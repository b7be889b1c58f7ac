import { compareCodeUnits } from "../../base/order";
import { collapseSpaces } from "../../base/text";
import type { BaseStockUnit, StockUnit } from "../catalogueRecords";
import { MEASUREMENT_UNITS, type MeasurementUnit, type UnitFamily, type UnitName } from "./measurementUnits";

/** A unit text as it may come from people, recipes and stored records. */
export type UnitText = string | null | undefined;

/** The unit that a text names, or null: which is also the test whether a word is a unit at all. */
export function resolveMeasurementUnit(text: UnitText): UnitName | null {
  if (typeof text !== "string") return null;
  const known = UNIT_BY_ALIAS.get(text);
  if (known) return known;
  // Cooks tell the two spoons apart by case alone, so this comes before any lower-casing.
  const letter = text.replaceAll(".", "").trim();
  if (letter === "t") return "teaspoon";
  if (letter === "T") return "tablespoon";
  return UNIT_BY_ALIAS.get(normalizeUnitAlias(text)) ?? null;
}

export function getMeasurementUnit(text: UnitText): MeasurementUnit | null {
  const unit = resolveMeasurementUnit(text);
  return unit === null ? null : MEASUREMENT_UNITS.get(unit)!;
}

/** The form in which unit texts are compared. */
export function normalizeUnitAlias(text: UnitText): string {
  return collapseSpaces(readText(text).toLowerCase().replaceAll(".", ""));
}

/** Old stored records may hold anything for a unit; what is no text names none. */
function readText(text: UnitText): string {
  return typeof text === "string" ? text : "";
}

/** Gives every alias its unit. Two units that share one stop the start: half the kitchen would be measured wrongly. */
export function indexUnitAliases(units: Iterable<Pick<MeasurementUnit, "unit" | "aliases">>): Map<string, UnitName> {
  const index = new Map<string, UnitName>();
  for (const { unit, aliases } of units) {
    for (const alias of aliases) {
      const key = normalizeUnitAlias(alias);
      const owner = index.get(key) ?? unit;
      if (owner !== unit) {
        throw new Error(`Duplicate measurement alias "${alias}" belongs to both ${owner} and ${unit}.`);
      }
      index.set(key, unit);
    }
  }
  return index;
}

const UNIT_BY_ALIAS = indexUnitAliases(MEASUREMENT_UNITS.values());

const SHORT_LABELS = new Map<UnitName, string>([
  ["gram", "g"],
  ["kilogram", "kg"],
  ["ounce", "oz"],
  ["pound", "lb"],
  ["deciliter", "dl"],
  ["fluid ounce", "fl oz"],
]);

/** The label under which pantry items carry and screens show a unit. Free text is kept, tidied, or dropped. */
export function formatUnitLabel(text: UnitText, keepFreeText = true): string {
  const unit = resolveMeasurementUnit(text);
  if (unit !== null) return SHORT_LABELS.get(unit) ?? unit;
  return keepFreeText ? normalizeUnitAlias(text) : "";
}

/** The label of a unit word from the catalogue's tables. */
export function connectedMilUnitToAppUnit(text: UnitText): string {
  return formatUnitLabel(text);
}

const STOCK_UNITS = new Map<UnitName, { readonly stock: StockUnit; readonly base: BaseStockUnit }>([
  ["gram", { stock: "g", base: "g" }],
  ["kilogram", { stock: "kg", base: "g" }],
  ["ml", { stock: "ml", base: "ml" }],
  ["litre", { stock: "litre", base: "ml" }],
  ["each", { stock: "each", base: "each" }],
]);

function stockUnitsOf(text: UnitText) {
  const unit = resolveMeasurementUnit(text);
  return unit === null ? undefined : STOCK_UNITS.get(unit);
}

/** The stock unit that a text names; empty for every other unit. */
export function normalizeStockUnit(text: UnitText): StockUnit | "" {
  return stockUnitsOf(text)?.stock ?? "";
}

/** As `normalizeStockUnit`, with kilograms counted in grams and litres in millilitres. */
export function toBaseStockUnit(text: UnitText): BaseStockUnit | "" {
  return stockUnitsOf(text)?.base ?? "";
}

export function isSameUnit(first: UnitText, second: UnitText): boolean {
  if (readText(first).trim() === "" || readText(second).trim() === "") return false;
  return canonicalUnitText(first) === canonicalUnitText(second);
}

/** The registry's name of a unit, else the writer's own word: one text for all that mean the same unit. */
export function canonicalUnitText(text: UnitText): string {
  return resolveMeasurementUnit(text) ?? normalizeUnitAlias(text);
}

interface UnitAliasFilter {
  readonly families?: readonly UnitFamily[];
  readonly units?: readonly UnitName[];
}

/** The aliases of the chosen units as the alternatives of a regular expression, for callers to wrap. */
export function buildMeasurementUnitAliasPattern({ families, units }: UnitAliasFilter = {}): string {
  return toAlternatives(
    listAliases(
      [...MEASUREMENT_UNITS.values()].filter(
        ({ family, unit }) => (families?.includes(family) ?? true) && (units?.includes(unit) ?? true),
      ),
    ),
  );
}

/** The count units by which recipes measure an ingredient; "large" or "wing" rather belong to its name. */
const RECIPE_COUNT_UNITS = new Set<UnitName>(
  // biome-ignore format: one word list
  [
    "each", "glass", "ear", "piece", "fillet", "clove", "slice", "knob", "bunch", "sprig", "bulb", "head", "stick",
    "can", "bag", "box", "packet", "jar", "bottle", "container", "block", "grating",
  ],
);

const RECIPE_MEASUREMENT_UNITS = [...MEASUREMENT_UNITS.values()].filter(
  ({ family, unit }) => family !== "count" || RECIPE_COUNT_UNITS.has(unit),
);

/** The unit words that may stand between a recipe line's amount and its ingredient, longest first. */
export function listRecipeMeasurementAliases(): string[] {
  return listAliases(RECIPE_MEASUREMENT_UNITS).filter((alias) => !alias.includes(" of "));
}

export function buildRecipeMeasurementAliasPattern(): string {
  return toAlternatives(listRecipeMeasurementAliases());
}

/** Longest first, so that an alternative never hides a longer one that begins alike. */
function listAliases(units: readonly MeasurementUnit[]): string[] {
  return [...new Set(units.flatMap(({ aliases }) => aliases))].sort(
    (a, b) => b.length - a.length || compareCodeUnits(a, b),
  );
}

function toAlternatives(aliases: readonly string[]): string {
  return aliases.map((alias) => alias.replace(/[.*+?^${}()|[\]\\]/g, "\\$&").replace(/\s+/g, "\\s+")).join("|");
}
