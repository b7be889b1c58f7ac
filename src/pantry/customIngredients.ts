import { isFiniteNumber } from "../base/guards";
import { createPrefixedId } from "../base/ids";
import { UNKNOWN_TIME } from "../base/unknownTime";
import type { PackageSize, PurchaseRule } from "../catalogue/catalogueRecords";
import { inferPurchaseRule, normalizePurchaseRule } from "../catalogue/purchase/purchaseRules";
import { getActivePackageSize, normalizePackageSizes } from "../catalogue/purchase/stockUnits";
import { toBaseStockUnit } from "../catalogue/units/unitRegistry";
import { uniquePaths } from "./canonicalState";
import { resolveMinimumStock } from "./minimumStock";
import { createPantryProfile } from "./pantryEditing";
import { getProtectedPantryNameConflict, isMasterPantryProfile } from "./pantryNames";
import type { CategoryPath, PantryItem, PantryProfile, PantryStockItem } from "./pantryRecords";
import { editPantryProfiles, editPantryState } from "./pantryState";
import { resolveDefaultStockPantryId } from "./writeTarget";

/** Where an own ingredient stands until its household says otherwise. */
export const OWN_CATEGORY = "Custom Ingredients";
export const OWN_SUBCATEGORY = "User Added";

/** An ingredient that the household adds, as its form has it. */
export interface CustomPantryItemInput {
  readonly name: string;
  readonly unit: string;
  readonly quantity?: number;
  /** Absent while nobody has chosen one: the usual minimum holds. */
  readonly minimumStock?: number | undefined;
  readonly category?: string;
  readonly subCategory?: string;
  readonly packageSizes?: readonly PackageSize[];
  readonly purchaseRule?: PurchaseRule;
  readonly alwaysInStock?: boolean;
  readonly availableInPantry?: true;
  readonly roundShoppingToPackageSize?: boolean;
  readonly storageLocation?: string;
  readonly imageUrl?: string;
  readonly notes?: string;
  /** The pantries that hold it; without any, the one that takes new stock. */
  readonly targetPantryProfileIds?: readonly string[];
  /** A pantry to create for it. */
  readonly newPantryName?: string;
}

/** Adds an ingredient of the household's own, with its first stock. Throws the sentence that refuses it. */
export function saveCustomPantryItemToProfiles(input: CustomPantryItemInput): {
  readonly item: PantryItem;
  readonly profiles: readonly PantryProfile[];
  readonly pantryItems: readonly PantryItem[];
  readonly targetPantryProfileIds: readonly string[];
} {
  const item = createCustomItem(input, new Date().toISOString());
  const newName = input.newPantryName?.trim();
  const { answer: targetIds, profiles } = editPantryProfiles((current) => {
    const conflict = newName && getProtectedPantryNameConflict(newName, current);
    if (conflict) throw new Error(conflict);
    const created = newName ? [createPantryProfile(newName)] : [];
    const profiles = [...current, ...created];
    const wanted = [...(input.targetPantryProfileIds ?? []), ...created.map(({ id }) => id)];
    const usable = profiles.filter((profile) => !isMasterPantryProfile(profile)).map(({ id }) => id);
    const found = [...new Set(wanted)].filter((id) => usable.includes(id));
    const answer = found.length > 0 ? found : [resolveDefaultStockPantryId(profiles)];
    return {
      answer,
      profiles: profiles.map((profile) => (answer.includes(profile.id) ? withItem(profile, item) : profile)),
    };
  });
  const firstTarget = profiles.find(({ id }) => targetIds.includes(id));
  return { item, profiles, pantryItems: firstTarget?.items ?? [], targetPantryProfileIds: targetIds };
}

function withItem(profile: PantryProfile, item: PantryItem): PantryProfile {
  const path = { category: item.category, subCategory: item.subCategory };
  return {
    ...profile,
    items: [...profile.items, item],
    customCategoryPaths: uniquePaths([...(profile.customCategoryPaths ?? []), path]),
    updatedAt: item.updatedAt,
  };
}

/** The ingredient as pantries hold it. Its id may have been given before. */
export function createCustomItem(
  input: CustomPantryItemInput,
  now: string,
  id = createPrefixedId("pantry-custom"),
): PantryItem {
  const item = describeCustomItem(input, now, id);
  const { minimumStock, alwaysInStock = false } = input;
  // A record without either has the usual minimum, whatever its packages become. Beside the tick, 0 would be a choice.
  if (minimumStock === undefined && !alwaysInStock) return { ...item, minimumStock: 0 };
  return { ...item, minimumStock: readAmount(minimumStock ?? resolveMinimumStock(item)), alwaysInStock };
}

/** The minimum that holds for such an ingredient while its household chooses none. */
export function findUsualMinimum(input: CustomPantryItemInput): number {
  return resolveMinimumStock(describeCustomItem(input, UNKNOWN_TIME, ""));
}

function describeCustomItem(input: CustomPantryItemInput, now: string, id: string): PantryItem {
  const baseUnit = toBaseStockUnit(input.unit) || "g";
  if (baseUnit === "each") {
    throw new Error(
      "Custom ingredients must use grams for non-liquids or millilitres for liquids. Only built-in egg entries can use each.",
    );
  }
  const packageSizes = normalizePackageSizes(input.packageSizes);
  const active = getActivePackageSize(packageSizes);
  const identity = {
    name: input.name.trim() || "Custom Ingredient",
    category: input.category?.trim() || OWN_CATEGORY,
    subCategory: input.subCategory?.trim() || OWN_SUBCATEGORY,
    unit: baseUnit,
    defaultPantryUnit: baseUnit,
    package: active?.label || "pack",
    packageLabel: active?.label,
  };
  const purchaseRule = input.purchaseRule
    ? normalizePurchaseRule(input.purchaseRule, input.unit)
    : inferPurchaseRule(identity);
  const inPackages = (purchaseRule?.method ?? "fixed-package") === "fixed-package";
  return {
    ...identity,
    id,
    quantity: readAmount(input.quantity),
    availableInPantry: true,
    preferredDisplayUnit: baseUnit,
    unitType: baseUnit === "ml" ? "volume" : "weight",
    unitSystem: "original",
    size: active?.size ?? 0,
    defaultPurchaseUnit: (inPackages ? active?.unit : purchaseRule?.retailUnit) ?? baseUnit,
    commonPurchaseSize: active?.size,
    commonPurchaseUnit: active?.unit,
    packageSizes,
    purchaseRule,
    imageUrl: input.imageUrl,
    roundShoppingToPackageSize: input.roundShoppingToPackageSize ?? !purchaseRule,
    storageLocation: input.storageLocation || "pantry",
    state: "packaged",
    notes: input.notes?.trim() || "User custom pantry ingredient.",
    createdAt: now,
    updatedAt: now,
  };
}

function readAmount(value: number | undefined): number {
  return isFiniteNumber(value) ? Math.max(0, value) : 0;
}

interface IngredientDeletion {
  readonly deleted: boolean;
  readonly removedFromPantryCount: number;
  readonly reason?: string;
}

/** Deletes an ingredient of the household's own from every pantry. Its stock history stays. */
export function deleteCustomPantryIngredient(ingredientId: string): IngredientDeletion {
  const id = ingredientId.trim();
  return editPantryState<IngredientDeletion>(
    ({ status, value: state }) => {
      const item = state.stock.find((one) => one.id === id);
      const reason = findDeletionRefusal(id, status !== "malformed", item);
      if (reason) return { answer: { deleted: false, removedFromPantryCount: 0, reason } };
      const updatedAt = new Date().toISOString();
      const stock = state.stock.filter((one) => one.id !== id);
      const path = item && findOrphanedPath(item, stock);
      const profiles = state.profiles.map((profile) => ({
        ...profile,
        ingredientIds: profile.ingredientIds.filter((held) => held !== id),
        customCategoryPaths: profile.customCategoryPaths?.filter((one) => !path || !isSamePath(one, path)),
        updatedAt,
      }));
      const removedFromPantryCount = state.profiles.filter(({ ingredientIds }) => ingredientIds.includes(id)).length;
      return { answer: { deleted: true, removedFromPantryCount }, state: { ...state, stock, profiles } };
    },
    { kind: "manual-adjustment", note: "User permanently deleted a custom pantry ingredient.", sourceId: id },
  ).answer;
}

function findDeletionRefusal(id: string, isReadable: boolean, item: PantryStockItem | undefined): string | undefined {
  if (id === "") return "Ingredient not found.";
  if (!isReadable) return "Pantry data is unavailable.";
  if (item?.isCustom) return undefined;
  return "Built-in entries in All ingredients cannot be deleted. To remove one from a custom pantry, untick it there.";
}

/** The category path that nothing else of the household's own uses any more. */
function findOrphanedPath(
  { customCategory, customSubCategory }: PantryStockItem,
  others: readonly PantryStockItem[],
): CategoryPath | undefined {
  if (!customCategory || !customSubCategory) return undefined;
  const path = { category: customCategory, subCategory: customSubCategory };
  const isUsed = others.some(
    (other) =>
      other.isCustom &&
      isSamePath({ category: other.customCategory ?? "", subCategory: other.customSubCategory ?? "" }, path),
  );
  return isUsed ? undefined : path;
}

function isSamePath(a: CategoryPath, b: CategoryPath): boolean {
  return a.category === b.category && a.subCategory === b.subCategory;
}
