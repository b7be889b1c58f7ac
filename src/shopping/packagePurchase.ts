import { pluralOf } from "../base/text";
import type { BaseStockUnit, PackageSize } from "../catalogue/catalogueRecords";
import { convertUnitQuantity } from "../catalogue/units/convert";
import type { UnitFamily } from "../catalogue/units/measurementUnits";
import { getMeasurementUnit } from "../catalogue/units/unitRegistry";
import { formatCompactQuantityText } from "./compactQuantity";

/** The packages that cover a need. Totals are in grams, millilitres or pieces, as `unit` says. */
export interface PackagePurchaseRecommendation {
  /** The smallest size first. */
  readonly items: readonly PackagePurchase[];
  readonly unit: BaseStockUnit;
  readonly totalBaseAmount: number;
  readonly excessBaseAmount: number;
}

export interface PackagePurchase {
  readonly count: number;
  readonly size: number;
  readonly unit: string;
  readonly label: string;
  readonly totalBaseAmount: number;
}

/** Covers a need with little waste, in few packages of few sizes. */
export function recommendPackagePurchase(
  quantity: number,
  unit: string,
  packageSizes: readonly PackageSize[],
  ingredientName: string,
): PackagePurchaseRecommendation | undefined {
  const family = getMeasurementUnit(unit)?.family;
  for (const baseUnit of (family && BASE_UNITS.get(family)) ?? ALL_BASE_UNITS) {
    const toBase = (amount: number, fromUnit: string) => {
      const converted = convertUnitQuantity({ quantity: amount, fromUnit, toUnit: baseUnit, ingredientName });
      return converted.ok && converted.quantity > 0 ? converted.quantity : undefined;
    };
    const need = toBase(quantity, unit);
    const packages = packageSizes
      .flatMap(({ active, size, unit: sizeUnit, label }) => {
        const amount = active ? toBase(size, sizeUnit) : undefined;
        return amount === undefined ? [] : { amount, size, unit: sizeUnit.trim(), label: label.trim() };
      })
      .sort((a, b) => b.amount - a.amount);
    if (need === undefined || packages.length === 0) continue;
    const amounts = packages.map(({ amount }) => amount);
    const counts = findBestCounts(need, amounts, TOLERANCES.get(baseUnit) ?? 0) ?? takeLargest(need, amounts);
    const items = packages
      .map(({ amount, ...bought }, at) => ({ ...bought, count: counts[at]!, totalBaseAmount: counts[at]! * amount }))
      .filter(({ count }) => count > 0)
      .sort((a, b) => a.size - b.size);
    const totalBaseAmount = items.reduce((sum, item) => sum + item.totalBaseAmount, 0);
    return { items, unit: baseUnit, totalBaseAmount, excessBaseAmount: totalBaseAmount - need };
  }
  return undefined;
}

/** One line for each size: "Buy: 2 bags / 1 kg". */
export function formatPackagePurchaseLines({ items }: Pick<PackagePurchaseRecommendation, "items">): string {
  return items
    .map(({ count, size, unit, label }) => `Buy: ${formatPackages(count, label, count * size, unit)}`)
    .join("\n");
}

/** "2 bags / 1 kg" */
export function formatPackages(count: number, label: string, amount: number, unit: string): string {
  const word = label || "package";
  return `${count} ${count === 1 ? word : pluralOf(word)} / ${formatCompactQuantityText(amount, unit)}`;
}

const ALL_BASE_UNITS: readonly BaseStockUnit[] = ["g", "ml", "each"];
const BASE_UNITS = new Map<UnitFamily, readonly BaseStockUnit[]>([
  ["mass", ["g"]],
  ["volume", ["ml", "g"]],
  ["count", ["each"]],
]);

/** So much too much is fine when it saves packages; more than a third of the need always is. */
const TOLERANCES = new Map<BaseStockUnit, number>([
  ["g", 500],
  ["ml", 500],
  ["each", 4],
]);

/** Past these the choice no longer matters to anybody, and trying them all would hold up the screen. */
const MOST_PACKAGES = 500;
const MOST_COMBINATIONS = 5000;

interface Choice {
  readonly counts: readonly number[];
  readonly excess: number;
  readonly packages: number;
  readonly sizes: number;
  readonly largest: number;
}

/** Tries the combinations of packages, the largest first in `amounts`. Gives none when there are too many. */
function findBestCounts(need: number, amounts: readonly number[], least: number): readonly number[] | undefined {
  const tolerance = Math.max(need * 0.35, least);
  const largest = amounts[0]!;
  const fewest = Math.max(1, Math.ceil(need / largest));
  const mostPackages = fewest * largest - need > need * 0.25 ? fewest + 1 : fewest;
  if (mostPackages > MOST_PACKAGES) return undefined;

  const counts = amounts.map(() => 0);
  let best: Choice | undefined;
  let tried = 0;
  const fill = (at: number, left: number, total: number): void => {
    const amount = amounts[at];
    if (amount === undefined) {
      tried += 1;
      if (total < need - SAME) return;
      const used = counts.flatMap((count, index) => (count > 0 ? amounts[index]! : []));
      const choice = {
        counts: [...counts],
        excess: total - need,
        packages: mostPackages - left,
        sizes: used.length,
        largest: used[0] ?? 0,
      };
      if (!best || isBetter(choice, best, tolerance)) best = choice;
      return;
    }
    const most = Math.min(left, Math.ceil(Math.max(0, need - total) / amount) + amounts.length + 2);
    for (let count = 0; count <= most && tried <= MOST_COMBINATIONS; count += 1) {
      counts[at] = count;
      fill(at + 1, left - count, total + count * amount);
    }
    counts[at] = 0;
  };
  fill(0, mostPackages, 0);
  return tried > MOST_COMBINATIONS ? undefined : best?.counts;
}

const SAME = 0.0001;

function isBetter(choice: Choice, best: Choice, tolerance: number): boolean {
  const [less, fewer] = [best.excess - choice.excess, best.packages - choice.packages];
  if (best.excess <= tolerance && fewer < 0) return false;
  if (fewer > 0 && choice.excess <= tolerance && -less <= tolerance) return true;
  if (Math.abs(less) > SAME) return less > 0;
  if (fewer !== 0) return fewer > 0;
  return choice.sizes === best.sizes ? choice.largest > best.largest : choice.sizes < best.sizes;
}

/** As many of the largest as fit, and the smallest one that covers the rest. */
function takeLargest(need: number, amounts: readonly number[]): readonly number[] {
  const whole = Math.floor(need / amounts[0]! + SAME);
  const rest = need - whole * amounts[0]!;
  const last = rest > SAME ? amounts.findLastIndex((amount) => amount >= rest) : -1;
  return amounts.map((_, at) => (at === 0 ? whole : 0) + (at === last ? 1 : 0));
}
