import { roundTo } from "../base/numbers";
import { pluralOf } from "../base/text";
import { isCountUnit } from "../catalogue/units/displayNumbers";
import type { UnitName } from "../catalogue/units/measurementUnits";
import { resolveMeasurementUnit } from "../catalogue/units/unitRegistry";

/** An amount as the shopping list shows it. */
export interface CompactQuantity {
  readonly quantity: string;
  readonly unit: string;
}

const SHORT_UNITS = new Map<UnitName, string>([
  ["gram", "g"],
  ["kilogram", "kg"],
  ["litre", "L"],
  ["teaspoon", "tsp"],
  ["tablespoon", "tbsp"],
]);

const LARGE_UNITS = new Map([
  ["g", "kg"],
  ["ml", "L"],
]);

export function formatCompactQuantity(quantity: number, unit: string): CompactQuantity {
  const name = resolveMeasurementUnit(unit);
  const shown = name === null ? unit.trim() : (SHORT_UNITS.get(name) ?? name);
  const largeUnit = LARGE_UNITS.get(shown);
  if (!Number.isFinite(quantity)) return { quantity: "1", unit: shown };
  if (largeUnit && Math.abs(quantity) >= 1000)
    return { quantity: String(roundTo(quantity / 1000, 2)), unit: largeUnit };
  return { quantity: String(roundTo(quantity, largeUnit ? 0 : 2)), unit: shown };
}

/** In a text, pieces are a bare number: "Buy: 1 carton / 12". All else is written as people say it: 2 bags, 4 pints. */
export function formatCompactQuantityText(quantity: number, unit: string): string {
  const compact = formatCompactQuantity(quantity, unit);
  if (compact.unit === "each") return compact.quantity;
  const isWord = isCountUnit(unit) || resolveMeasurementUnit(unit) === compact.unit;
  const areSeveral = quantity > 1 && isWord && !ALIKE_IN_PLURAL.has(compact.unit);
  return `${compact.quantity} ${areSeveral ? pluralOf(compact.unit) : compact.unit}`.trim();
}

const ALIKE_IN_PLURAL: ReadonlySet<string> = new Set(["ml", "small", "medium", "large", "fish", "shrimp"]);

/** "Some" of a food. It is above 0, since 0 means that enough is there, and adds nothing to what others need of it. */
export const SOME = 0.0001;

/** Whether nobody says how much, however many want some. */
export const isSome = (quantity: number): boolean => quantity > 0 && quantity < 20 * SOME;

/** A recipe may ask for some salt, or for a pinch that no scales show. */
export function formatAmount(quantity: number, unit: string): string {
  if (quantity === 0 || isSome(quantity)) return "some";
  const compact = formatCompactQuantity(quantity, unit);
  return compact.quantity === "0" ? `under 1 ${compact.unit}` : formatCompactQuantityText(quantity, unit);
}
