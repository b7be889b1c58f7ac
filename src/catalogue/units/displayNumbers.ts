import { isFiniteNumber } from "../../base/guards";
import { getMeasurementUnit, resolveMeasurementUnit, type UnitText } from "./unitRegistry";

export function isCountUnit(unit: UnitText): boolean {
  return getMeasurementUnit(unit)?.family === "count";
}

export function isCountUnitOrBlank(unit: UnitText): boolean {
  return !unit?.trim() || isCountUnit(unit);
}

/** Whole pieces, at least one of anything that is there at all. Amounts that are no counts stay as they are. */
export function roundCountQuantity<Quantity>(quantity: Quantity, unit: UnitText): Quantity | number {
  if (!isFiniteNumber(quantity) || !isCountUnitOrBlank(unit)) return quantity;
  return quantity <= 0 ? 0 : Math.max(1, Math.round(quantity));
}

const SMALLEST_SHOWN = 0.5;

/** Nothing that is there is shown as less than half a gram or millilitre. */
export function applyMinimumDisplayQuantity(quantity: number, unit: UnitText): number {
  return isGramOrMl(unit) && quantity > 0 && quantity < SMALLEST_SHOWN ? SMALLEST_SHOWN : quantity;
}

/** The number of an amount as people read it. */
export function formatQuantityNumber(quantity: number | string, unit: UnitText): string {
  if (!isFiniteNumber(quantity)) return String(quantity);
  if (isCountUnitOrBlank(unit)) return String(roundCountQuantity(quantity, unit));
  if (isGramOrMl(unit)) {
    const shown = applyMinimumDisplayQuantity(quantity, unit);
    return String(shown === SMALLEST_SHOWN ? shown : Math.round(shown));
  }
  if (Number.isInteger(quantity)) return String(quantity);
  return quantity.toFixed(Math.abs(quantity) < 0.01 ? 3 : 2).replace(/\.?0+$/, "");
}

function isGramOrMl(unit: UnitText): boolean {
  const name = resolveMeasurementUnit(unit);
  return name === "gram" || name === "ml";
}
