/*
 * Turns the catalogue's package rows into the rules and purchase fields of an ingredient. Rows are
 * first filtered against the stock unit, with the reviewed summary as a substitute, then sorted by
 * priority, and finally made into package sizes without duplicates. The order matters, because the
 * factory default takes the first size as the usual one.
 */
import { isPositiveNumber } from "../../base/guards";
import type { ConnectedMilIngredient, ConnectedMilPackageRule } from "../catalogueData";
import type { PackageSize, StockUnit } from "../catalogueRecords";
import { findConnectedMilIngredientById } from "../identity/lookup";
import { getPackageRuleRows } from "../ingredientRows";
import { normalizeStockUnit } from "../units/unitRegistry";
import { getIngredientStockUnit, isSamePackageUnitFamily } from "./stockUnits";

/** How shops sell an ingredient, the usual package first. */
export function getConnectedMilPackageRulesForIngredient(ingredientId: string): ConnectedMilPackageRule[] {
  const ingredient = findConnectedMilIngredientById(ingredientId);
  if (!ingredient) return [];
  // Rows are matched by exact id, so the id of the record found is used, not the one passed in.
  // Sorting in place leaves the table's rows alone, because the fallback function returns a newly
  // filtered array.
  return getConnectedMilPackageRulesWithFallback(ingredient, getPackageRuleRows(ingredient.ingredientId)).sort(
    (a, b) => getPackagePriority(a) - getPackagePriority(b),
  );
}

/** The rules that fit an ingredient's stock unit; without any, the one that its reviewed package summary makes. */
export function getConnectedMilPackageRulesWithFallback(
  ingredient: ConnectedMilIngredient,
  rules: readonly ConnectedMilPackageRule[],
): ConnectedMilPackageRule[] {
  // A unit that is no stock unit fits nothing, so a rule in oz is dropped even for an ingredient
  // kept in grams.
  const fits = ({ packageSize, packageUnit }: ConnectedMilPackageRule) =>
    isPositiveNumber(packageSize) && isSamePackageUnitFamily(packageUnit, ingredient.defaultPantryUnit);
  const fitting = rules.filter(fits);
  // A single fitting rule keeps the summary out. The summary must pass the same check, so the
  // result can still be empty.
  return fitting.length === 0 && ingredient.packageReviewed ? [summarizePackage(ingredient)].filter(fits) : fitting;
}

/**
 * Copies size and unit unchecked; the caller filters the result. An empty label becomes "pack".
 */
function summarizePackage(ingredient: ConnectedMilIngredient): ConnectedMilPackageRule {
  return {
    ingredientId: ingredient.ingredientId,
    ingredientName: ingredient.ingredientName,
    packageLabel: ingredient.shoppingPackageLabel || "pack",
    packageSize: ingredient.shoppingPackageSize,
    packageUnit: ingredient.shoppingPackageUnit,
    packagePriority: 1,
    roundingBehaviour: "buyEnough",
    sourceConfidence: ingredient.sourceConfidence,
    lastReviewed: ingredient.lastReviewed,
    reviewNotes: "Runtime fallback from the reviewed ingredient package summary.",
  };
}

/** A rule without a priority comes after all others. */
export function getPackagePriority(rule: ConnectedMilPackageRule): number {
  // Zero counts as missing too. Rules of equal priority keep their table order, since the sort is
  // stable.
  return rule.packagePriority || 999;
}

/** The purchase fields of a built-in pantry item. */
export interface ConnectedMilFactoryDefault {
  readonly package: string;
  readonly size?: number | undefined;
  readonly defaultPurchaseUnit: StockUnit;
  readonly commonPurchaseSize?: number | undefined;
  readonly commonPurchaseUnit: StockUnit;
  readonly packageLabel: string;
  readonly packageSizes: readonly PackageSize[];
  /**
   * True exactly when packageSizes has an entry, which is also when size is set.
   */
  readonly roundShoppingToPackageSize: boolean;
}

/**
 * Returns undefined for an ingredient the catalogue does not know. The first package size supplies
 * label, size and unit; for coconut milk, whose first rule is a can of 400 ml, that gives "can",
 * 400 and "ml".
 */
export function getConnectedMilFactoryDefault(ingredientId: string): ConnectedMilFactoryDefault | undefined {
  const ingredient = findConnectedMilIngredientById(ingredientId);
  if (!ingredient) return undefined;
  const packageSizes = buildConnectedMilPackageSizes(ingredient);
  const usual = packageSizes[0];
  const label = usual?.label ?? (ingredient.shoppingPackageLabel || "pack");
  const unit = usual?.unit ?? getIngredientStockUnit(ingredient);
  return {
    package: label,
    size: usual?.size,
    defaultPurchaseUnit: unit,
    commonPurchaseSize: usual?.size,
    commonPurchaseUnit: unit,
    packageLabel: label,
    packageSizes,
    roundShoppingToPackageSize: usual !== undefined,
  };
}

/** An ingredient's rules as package sizes. Of equal ones the first stays, and the others' numbers stay unused. */
function buildConnectedMilPackageSizes(ingredient: ConnectedMilIngredient): PackageSize[] {
  const sizes = new Map<string, PackageSize>();
  getConnectedMilPackageRulesForIngredient(ingredient.ingredientId).forEach((rule, index) => {
    const unit = normalizeStockUnit(rule.packageUnit);
    const label = rule.packageLabel || ingredient.shoppingPackageLabel || "pack";
    // The unit is normalised and the label lowercased, so 500 gram "Head" and 500 g "head" are
    // equal. Amounts are not converted: 1000 g and 1 kg remain two sizes.
    const key = `${rule.packageSize}|${unit}|${label.trim().toLowerCase()}`;
    if (unit === "" || sizes.has(key)) return;
    sizes.set(key, {
      id: `${ingredient.ingredientId}-pkg-${index + 1}`,
      size: rule.packageSize,
      unit,
      label,
      active: true,
    });
  });
  // A Map keeps insertion order, so the sizes are still sorted by priority.
  return [...sizes.values()];
}
