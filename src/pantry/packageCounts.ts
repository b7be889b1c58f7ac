import { countOf } from "../base/text";
import type { PackageSize } from "../catalogue/catalogueRecords";
import { convertUnitQuantity } from "../catalogue/units/convert";
import { normalizeUnitAlias } from "../catalogue/units/unitRegistry";
import { formatPantryQuantity } from "./itemDisplay";
import { viewPantryItem } from "./itemViews";
import { adjustPantryItemStock } from "./pantryOperations";
import type { PantryItem } from "./pantryRecords";
import { readPantryState } from "./pantryState";

/** So many packages of one size that came into the house, or that were used up. */
export interface PackageCount {
  readonly size: Pick<PackageSize, "size" | "unit">;
  /** Not a number where what was typed is none. */
  readonly count: number;
  readonly isTaken: boolean;
}

interface CountedPackages {
  /** What they come to: less than nothing where more were taken than added. */
  readonly total: number;
  readonly invalidCount: number;
  /** Packages in a unit that the ingredient isn't stocked in. */
  readonly incompatibleCount: number;
}

function sumPackageCounts(counts: readonly PackageCount[], stockUnit: string): CountedPackages {
  const valid = counts.filter(({ count }) => Number.isFinite(count) && count >= 0);
  const amounts = valid
    .filter(({ count }) => count > 0)
    .map(({ size, count, isTaken }) => {
      const amount = convert(count * size.size, size.unit, stockUnit);
      return amount && isTaken ? -amount : amount;
    });
  return {
    total: amounts.reduce<number>((sum, amount = 0) => sum + amount, 0),
    invalidCount: counts.length - valid.length,
    incompatibleCount: amounts.filter((amount) => amount === undefined).length,
  };
}

function convert(quantity: number, fromUnit: string, toUnit: string): number | undefined {
  if (normalizeUnitAlias(fromUnit) === normalizeUnitAlias(toUnit)) return quantity;
  const converted = convertUnitQuantity({ quantity, fromUnit, toUnit });
  return converted.ok ? converted.quantity : undefined;
}

/**
 * Adds whole packages to an ingredient's stock as it stands at that moment, or takes them. Answers with the sentence for
 * the user, and whether anything was changed.
 */
export function savePackageCounts(
  ingredientId: string,
  counts: readonly PackageCount[],
): { readonly message: string; readonly isChanged: boolean } {
  const before = viewPantryItem(readPantryState().value, ingredientId);
  if (!before) throw new Error("This ingredient no longer exists.");
  const counted = sumPackageCounts(counts, before.unit);
  if (counted.total === 0) return { message: explainNoChange(counted, before.unit), isChanged: false };
  const [after] = adjustPantryItemStock(ingredientId, counted.total);
  return { message: describeChange(before, after!, counted), isChanged: true };
}

function explainNoChange({ invalidCount, incompatibleCount }: CountedPackages, unit: string): string {
  if (incompatibleCount > 0) {
    return `No stock changed. ${countOf(incompatibleCount, "package size")} cannot be converted to ${unit}.`;
  }
  return invalidCount > 0 ? "No stock changed. Check the package counts entered." : "No package counts entered.";
}

function describeChange(before: PantryItem, after: PantryItem, counted: CountedPackages): string {
  const change = after.quantity - before.quantity;
  const { text } = formatPantryQuantity(Math.abs(change), after.unit);
  const { invalidCount, incompatibleCount } = counted;
  return [
    `${before.name}: ${change > 0 ? "added" : "subtracted"} ${text}.`,
    counted.total < -before.quantity && "Stock cannot go below zero, so the subtraction was capped.",
    invalidCount > 0 && `${countOf(invalidCount, "invalid row")} skipped.`,
    incompatibleCount > 0 && `${countOf(incompatibleCount, "incompatible package")} skipped.`,
  ]
    .filter(Boolean)
    .join(" ");
}
