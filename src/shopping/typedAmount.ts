import { pluralOf } from "../base/text";
import type { PackageSize } from "../catalogue/catalogueRecords";
import { singularizeConnectedMilWord } from "../catalogue/identity/keys";
import { resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { getActivePackageSize } from "../catalogue/purchase/stockUnits";
import { resolveMeasurementUnit } from "../catalogue/units/unitRegistry";
import type { PantryItem } from "../pantry/pantryRecords";
import type { ShoppingListItem } from "./shoppingRecords";

/** Who takes these from an open shelf counts pieces: 4 onions. */
const LOOSE_PACKAGES: ReadonlySet<string> = new Set(["bag", "packet", "tray"]);

/** What people count when they ask for an ingredient: tins of beans, bunches of herbs, and else pieces. */
export function proposeShoppingUnit(item: PantryItem): string {
  const usual = getActivePackageSize(item.packageSizes);
  if (!usual?.label || usual.unit === "each") return "each";
  const isLoose = resolvePurchaseRule(item).method === "loose-by-weight" && LOOSE_PACKAGES.has(usual.label);
  return isLoose ? "each" : usual.label;
}

/** What a row asks for when somebody typed packages: their weight is known, so that all else can count with it. */
export function describeTypedPackages(item: PantryItem, count: number, unit: string): Partial<ShoppingListItem> {
  const chosen = count > 0 ? findPackageNamed(item, unit) : undefined;
  if (!chosen) return {};
  const { size, unit: packageUnit, label: packageLabel } = chosen;
  const amount = count * size;
  const packages = count === 1 ? packageLabel : pluralOf(packageLabel);
  return {
    quantity: amount,
    unit: packageUnit,
    neededQuantity: amount,
    neededUnit: packageUnit,
    buyQuantity: amount,
    buyUnit: packageUnit,
    packageCount: count,
    packageLabel,
    packageSize: size,
    packageUnit,
    isPackageRounded: true,
    shoppingNeededLabel: `Needed: ${count} ${packages}`,
  };
}

function findPackageNamed({ packageSizes = [] }: PantryItem, unit: string): PackageSize | undefined {
  const word = toWord(unit);
  if (word === "each") return undefined;
  const named = packageSizes.filter(({ label }) => toWord(label) === word);
  return getActivePackageSize(named);
}

function toWord(unit: string): string {
  return resolveMeasurementUnit(unit) ?? singularizeConnectedMilWord(unit.trim().toLowerCase());
}
