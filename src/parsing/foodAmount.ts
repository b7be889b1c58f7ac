import { isFiniteNumber } from "../base/guards";
import type { PackageSize } from "../catalogue/catalogueRecords";
import { singularizeConnectedMilWord } from "../catalogue/identity/keys";
import { resolvePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { getActivePackageSize } from "../catalogue/purchase/stockUnits";
import { convertUnitQuantity } from "../catalogue/units/convert";
import { convertCountRequirement } from "../catalogue/units/countRequirements";
import { getMeasurementUnit, resolveMeasurementUnit } from "../catalogue/units/unitRegistry";
import type { PantryItem } from "../pantry/pantryRecords";
import { expandIngredientLine } from "./compoundLines";

/** The food that an amount is typed for, with the household's own packages of it. */
export type MeasuredFood = Pick<PantryItem, "id" | "name" | "unit" | "defaultPantryUnit"> &
  Partial<Pick<PantryItem, "packageSizes" | "purchaseRule" | "defaultPurchaseUnit" | "category" | "subCategory">>;

/** What an amount that somebody typed comes to. */
export type FoodAmount =
  | { readonly kind: "blank" }
  /** A number alone: it counts in the field's own unit, and may hardly be meant that way. */
  | { readonly kind: "number"; readonly quantity: number }
  /** In the food's stock unit, with what was counted where it was a count. */
  | {
      readonly kind: "amount";
      readonly quantity: number;
      readonly counted?: { readonly count: number; readonly word: string };
    }
  | { readonly kind: "unreadable" };

/**
 * Reads "2 l", "1.5 kg", "4 onions", "3 tins", "half a block" or "a dozen" for a food. Its own packages count first, then
 * the rules of recipe lines.
 */
export function readFoodAmount(text: string, food: MeasuredFood): FoodAmount {
  const typed = text.trim();
  if (typed === "") return { kind: "blank" };
  const number = readPlainNumber(typed);
  if (number !== undefined) return { kind: "number", quantity: number };
  const [, digits = "", word = ""] = /^([\d.,]+)\s*(.+)$/.exec(typed) ?? [];
  const count = readPlainNumber(digits);
  const bought = count === undefined ? undefined : findPackageNamed(food, word);
  if (count !== undefined && bought) {
    const size = convert(bought.size, bought.unit, food);
    if (size !== undefined) return { kind: "amount", quantity: count * size, counted: { count, word: bought.label } };
  }
  const [line, ...others] = expandIngredientLine(`${typed} ${food.name}`);
  if (!line || others.length > 0 || !isFiniteNumber(line.quantity)) return { kind: "unreadable" };
  const quantity = convert(line.quantity, line.unit, food, typed);
  return quantity === undefined ? { kind: "unreadable" } : { kind: "amount", quantity };
}

/** A number with a point or a comma; "1,000" may be either a thousand or one, so it is none. */
function readPlainNumber(text: string): number | undefined {
  if (!/^(?:\d+[.,]?\d*|[.,]\d+)$/.test(text) || /^\d{1,3},\d{3}$/.test(text)) return undefined;
  return Number(text.replace(",", "."));
}

function convert(quantity: number, unit: string, food: MeasuredFood, sourceText?: string): number | undefined {
  const { id: ingredientId, name: ingredientName, unit: toUnit } = food;
  if (getMeasurementUnit(unit)?.family !== "count") {
    const converted = convertUnitQuantity({ quantity, fromUnit: unit, toUnit, ingredientId, ingredientName });
    if (converted.ok) return converted.quantity;
  }
  const count = convertCountRequirement({ quantity, sourceUnit: unit, ingredientId, ingredientName, sourceText });
  return count.ok ? count.quantity : undefined;
}

/** Who takes these from an open shelf counts pieces: 4 onions. */
const LOOSE_PACKAGES: ReadonlySet<string> = new Set(["bag", "packet", "tray"]);

/** What people count when they ask for an ingredient: tins of beans, bunches of herbs, and else pieces. */
export function proposeShoppingUnit(item: PantryItem): string {
  const usual = getActivePackageSize(item.packageSizes);
  if (!usual?.label || usual.unit === "each") return "each";
  const isLoose = resolvePurchaseRule(item).method === "loose-by-weight" && LOOSE_PACKAGES.has(usual.label);
  return isLoose ? "each" : usual.label;
}

/** The food's package that a word such as "tins" names. */
export function findPackageNamed({ packageSizes = [] }: MeasuredFood, unit: string): PackageSize | undefined {
  const word = toWord(unit);
  if (word === "each") return undefined;
  return getActivePackageSize(packageSizes.filter(({ label }) => toWord(label) === word));
}

function toWord(unit: string): string {
  return resolveMeasurementUnit(unit) ?? singularizeConnectedMilWord(unit.trim().toLowerCase());
}
