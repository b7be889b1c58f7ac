import { isPositiveNumber, isRecord, isText } from "../../base/guards";
import { readNumber } from "../../base/numbers";
import type { BaseStockUnit, PackageSize, StockUnit } from "../catalogueRecords";
import { findConnectedMilIngredientOf } from "../identity/lookup";
import { getMeasurementUnit, normalizeStockUnit, toBaseStockUnit, type UnitText } from "../units/unitRegistry";

/** The only ingredients that pantries may count: duck, plain, free range, large, ostrich and quail eggs, white, yolk. */
const GOVERNED_EGG_IDENTITY_IDS: ReadonlySet<string> = new Set([
  "ING-000447",
  "ING-000459",
  "ING-000505",
  "ING-000728",
  "ING-000901",
  "ING-001054",
  "ING-001646",
  "ING-001647",
]);

/** What decides how an ingredient is stocked. Catalogue ingredients are passed as they are. */
export interface StockIdentity {
  readonly ingredientId?: string | undefined;
  readonly defaultPantryUnit?: UnitText;
}

export type StockClass = "count" | "liquid" | "nonLiquid";

const STOCK_UNIT_OF_CLASS = { count: "each", liquid: "ml", nonLiquid: "g" } as const;

/** Matches the id as it stands: an id that may be retired is resolved before. */
export function isGovernedEggIdentity({ ingredientId }: StockIdentity): boolean {
  return ingredientId !== undefined && GOVERNED_EGG_IDENTITY_IDS.has(ingredientId);
}

export function getIngredientStockClass(identity: StockIdentity): StockClass {
  const unit = toBaseStockUnit(identity.defaultPantryUnit);
  if (unit === "each" && isGovernedEggIdentity(identity)) return "count";
  return unit === "ml" ? "liquid" : "nonLiquid";
}

export function getIngredientStockUnit(identity: StockIdentity): BaseStockUnit {
  return STOCK_UNIT_OF_CLASS[getIngredientStockClass(identity)];
}

export function isCountStockIngredient(identity: StockIdentity): boolean {
  return getIngredientStockClass(identity) === "count";
}

interface LockedStockUnitRequest {
  readonly ingredientId?: string | undefined;
  readonly ingredientName?: string | undefined;
  readonly fallbackUnit?: UnitText;
}

/** The stock unit that the catalogue fixes for an ingredient it knows, else the fallback's, which may be none. */
export function getLockedPantryStockUnitForIngredient(request: LockedStockUnitRequest): BaseStockUnit | "" {
  const ingredient = findConnectedMilIngredientOf(request);
  return ingredient ? getIngredientStockUnit(ingredient) : toBaseStockUnit(request.fallbackUnit);
}

/** What a pantry item's stock units depend on. */
interface StockedItem {
  readonly id: string;
  readonly defaultPantryUnit?: UnitText;
}

const ALLOWED_STOCK_UNITS: Record<BaseStockUnit, readonly StockUnit[]> = {
  each: ["each"],
  ml: ["ml", "litre"],
  g: ["g", "kg"],
};

/** The units in which an item may be stocked and bought. */
export function getAllowedStockUnits(item: StockedItem): readonly StockUnit[] {
  return ALLOWED_STOCK_UNITS[stockUnitOf(item) || "g"];
}

/** The chosen unit where the item allows it, else the empty text: also for every item whose own unit is unknown. */
export function coerceStockUnitChoice(item: StockedItem, unit: UnitText): StockUnit | "" {
  const stockUnit = stockUnitOf(item);
  const choice = normalizeStockUnit(unit);
  return stockUnit !== "" && choice !== "" && ALLOWED_STOCK_UNITS[stockUnit].includes(choice) ? choice : "";
}

/** The chosen unit where the item allows it, else the item's own. */
export function resolveStockUnitChoice(item: StockedItem, unit: UnitText): StockUnit | "" {
  return coerceStockUnitChoice(item, unit) || stockUnitOf(item);
}

function stockUnitOf({ id, defaultPantryUnit }: StockedItem): BaseStockUnit | "" {
  if (normalizeStockUnit(defaultPantryUnit) === "") return "";
  return getIngredientStockUnit({ ingredientId: id, defaultPantryUnit });
}

/** The usable sizes of a stored list, in their order; undefined when there are none. */
export function normalizePackageSizes(list: unknown): PackageSize[] | undefined {
  if (!Array.isArray(list)) return undefined;
  const sizes = list.flatMap((entry: unknown) => readPackageSize(entry) ?? []);
  return sizes.length > 0 ? sizes : undefined;
}

function readPackageSize(entry: unknown): PackageSize | undefined {
  if (!isRecord(entry)) return undefined;
  const size = readNumber(entry.size);
  const unit = isText(entry.unit) ? normalizeStockUnit(entry.unit) : "";
  if (!isPositiveNumber(size) || unit === "") return undefined;
  return {
    id: isText(entry.id) && entry.id !== "" ? entry.id : "package-primary",
    size,
    unit,
    label: isText(entry.label) ? entry.label.trim() : "",
    active: entry.active === true,
  };
}

/** Whether two stock units measure the same thing. Any other unit, such as a cup, goes with none. */
export function isSamePackageUnitFamily(first: UnitText, second: UnitText): boolean {
  const family = getMeasurementUnit(normalizeStockUnit(first))?.family;
  return family !== undefined && family === getMeasurementUnit(normalizeStockUnit(second))?.family;
}

export function filterPackageSizesForUnit(list: unknown, unit: UnitText): PackageSize[] | undefined {
  const sizes = normalizePackageSizes(list)?.filter((size) => isSamePackageUnitFamily(size.unit, unit));
  return sizes?.length ? sizes : undefined;
}

/** The package fields of a pantry item, old and new. Stored ones may hold anything. */
export interface PackagedItem {
  readonly id: string;
  readonly packageSizes?: unknown;
  readonly commonPurchaseSize?: unknown;
  readonly size?: unknown;
  readonly commonPurchaseUnit?: unknown;
  readonly defaultPurchaseUnit?: unknown;
  readonly unit?: unknown;
  readonly packageLabel?: unknown;
  readonly package?: unknown;
}

/** An item's package sizes; for an item older than them, the one size that its single-package fields tell. */
export function migratePackageSizes(item: PackagedItem): PackageSize[] | undefined {
  const sizes = normalizePackageSizes(item.packageSizes);
  if (sizes) return sizes;
  const size = readNumber(item.commonPurchaseSize ?? item.size);
  const unit = normalizeStockUnit(firstText(item.commonPurchaseUnit, item.defaultPurchaseUnit, item.unit));
  if (!isPositiveNumber(size) || unit === "") return undefined;
  const label = firstText(item.packageLabel, item.package, "pack").trim();
  return [{ id: `package-${item.id}-migrated`, size, unit, label, active: true }];
}

function firstText(...values: unknown[]): string {
  return values.filter(isText).find((text) => text !== "") ?? "";
}

/** The size that shopping offers: the first active one, else the first. */
export function getActivePackageSize(list: unknown): PackageSize | undefined {
  const sizes = normalizePackageSizes(list);
  return sizes?.find(({ active }) => active) ?? sizes?.[0];
}
