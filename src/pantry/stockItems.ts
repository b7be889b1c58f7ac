import { isOneOf, isRecord, isText, type PlainRecord } from "../base/guards";
import { readNumber, roundTo } from "../base/numbers";
import { UNKNOWN_TIME } from "../base/unknownTime";
import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import type { PackageSize } from "../catalogue/catalogueRecords";
import { normalizePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { getActivePackageSize, isGovernedEggIdentity, migratePackageSizes } from "../catalogue/purchase/stockUnits";
import { normalizeStockUnit, toBaseStockUnit } from "../catalogue/units/unitRegistry";
import { isBuiltInIngredient } from "./catalogueItems";
import { type PantryItem, type PantryStockItem, STORAGE_LOCATIONS } from "./pantryRecords";

/** An amount in grams, millilitres or pieces. Amounts in other units stay as they are. */
export function convertKgLitreToBaseUnit(quantity: number, unit: string): { quantity: number; unit: string } {
  const stockUnit = normalizeStockUnit(unit);
  if (stockUnit === "") return { quantity, unit };
  const isLarge = stockUnit === "kg" || stockUnit === "litre";
  return { quantity: roundTo(isLarge ? quantity * 1000 : quantity, 4), unit: toBaseStockUnit(stockUnit) };
}

/** The members of an item that tell of its usual package. */
export function boughtIn({ label, size, unit }: PackageSize, unnamed = "") {
  return {
    package: label || unnamed,
    packageLabel: label,
    size,
    defaultPurchaseUnit: unit,
    commonPurchaseSize: size,
    commonPurchaseUnit: unit,
  };
}

/** Only eggs are stocked by count. What an older version counted has no weight that could be worked out. */
function isNonEggCountStock({ id, unit }: { readonly id: string; readonly unit: string }): boolean {
  return (
    toBaseStockUnit(unit) === "each" && !isGovernedEggIdentity({ ingredientId: resolveConnectedMilIngredientId(id) })
  );
}

const COUNT_REVIEW = " needs review. Provendi did not invent a gram or millilitre value.";

/** The notes of an item whose count has found its weight after all. */
export function withoutCountReview(notes: string): string {
  const end = notes.indexOf(COUNT_REVIEW);
  const start = notes.lastIndexOf("Previous non-egg count stock (", end);
  return end < 0 || start < 0 ? notes : `${notes.slice(0, start)}${notes.slice(end + COUNT_REVIEW.length)}`.trim();
}

/** A stock item's members as this version keeps them, from whatever was stored or handed in. */
export function normalizePantryStockItem(stored: Readonly<PlainRecord> | PantryStockItem): PantryStockItem {
  const source: Readonly<PlainRecord> = { ...stored };
  const text = (name: string) => (isText(source[name]) ? source[name] : undefined);
  const flag = (name: string) => (typeof source[name] === "boolean" ? source[name] : undefined);
  const amount = (name: string) => {
    const value = readNumber(source[name]);
    return Number.isFinite(value) ? Math.max(0, value) : 0;
  };

  const id = (text("id") ?? "").trim();
  const storedUnit = text("unit") ?? "";
  const { quantity, unit } = convertKgLitreToBaseUnit(amount("quantity"), storedUnit);
  const notes = text("notes") ?? "";
  const kept = {
    id,
    ingredientId: text("ingredientId"),
    customName: text("customName"),
    alwaysInStock: flag("alwaysInStock"),
    imageUrl: text("imageUrl"),
    storageLocation: isOneOf(source.storageLocation, STORAGE_LOCATIONS) ? source.storageLocation : "pantry",
    createdAt: text("createdAt") || UNKNOWN_TIME,
    updatedAt: text("updatedAt") || UNKNOWN_TIME,
    isCustom: !isBuiltInIngredient(id),
    customCategory: text("customCategory"),
    customSubCategory: text("customSubCategory"),
  };
  if (isNonEggCountStock({ id, unit: storedUnit })) {
    const review = `Previous non-egg count stock (${quantity} each)${COUNT_REVIEW}`;
    return {
      ...kept,
      quantity: 0,
      minimumStock: 0,
      unit: "g",
      package: "pack",
      size: 0,
      defaultPurchaseUnit: "g",
      commonPurchaseSize: undefined,
      commonPurchaseUnit: undefined,
      packageLabel: undefined,
      packageSizes: undefined,
      purchaseRule: undefined,
      roundShoppingToPackageSize: false,
      notes: notes ? `${notes} ${review}` : review,
    };
  }
  const packageSizes = migratePackageSizes({ ...source, id });
  const active = getActivePackageSize(packageSizes);
  return {
    ...kept,
    quantity,
    // An older version kept both in kilograms.
    minimumStock: convertKgLitreToBaseUnit(amount("minimumStock"), storedUnit).quantity,
    unit,
    package: active?.label || text("package") || "pack",
    size: active?.size ?? amount("size"),
    defaultPurchaseUnit: active?.unit,
    commonPurchaseSize: active?.size,
    commonPurchaseUnit: active?.unit,
    packageLabel: active?.label,
    packageSizes,
    purchaseRule: isRecord(source.purchaseRule)
      ? normalizePurchaseRule(source.purchaseRule, text("defaultPurchaseUnit") || storedUnit)
      : undefined,
    roundShoppingToPackageSize: flag("roundShoppingToPackageSize"),
    notes,
  };
}

/** The record that keeps what the household set on an item. */
export function toPantryStockItem(item: PantryItem): PantryStockItem {
  const identity = isBuiltInIngredient(item.id)
    ? { ingredientId: item.id }
    : { customName: item.name, customCategory: item.category, customSubCategory: item.subCategory };
  const unit = item.unit || item.defaultPantryUnit || "g";
  return normalizePantryStockItem({ ...item, ...identity, unit, package: item.package || item.packageLabel });
}
