import { resolveConnectedMilIngredientId } from "../catalogue/catalogueData";
import {
  filterPackageSizesForUnit,
  getActivePackageSize,
  isSamePackageUnitFamily,
  normalizePackageSizes,
} from "../catalogue/purchase/stockUnits";
import { convertRecipeQuantityToPantryStockUnit } from "../catalogue/units/pantryQuantity";
import { toBaseStockUnit } from "../catalogue/units/unitRegistry";
import { MASTER_PANTRY_ID, MASTER_PANTRY_NAME, MY_PANTRY_ID, MY_PANTRY_NAME } from "../storage/keys";
import { getCatalogueItems } from "./catalogueItems";
import type { CategoryPath, PantryItem, PantryProfileRecord, PantryState, PantryStockItem } from "./pantryRecords";
import { normalizePantryStockItem } from "./stockItems";

/** A kitchen that has stocked nothing yet: the whole catalogue, and an empty pantry of the household's own. */
export function createEmptyPantryState(time = new Date().toISOString()): PantryState {
  const times = { createdAt: time, updatedAt: time };
  return {
    schemaVersion: 3,
    stock: [],
    profiles: [
      {
        id: MASTER_PANTRY_ID,
        name: MASTER_PANTRY_NAME,
        ingredientIds: catalogueIds(),
        customCategoryPaths: [],
        ...times,
      },
      { id: MY_PANTRY_ID, name: MY_PANTRY_NAME, ingredientIds: [], customCategoryPaths: [], ...times },
    ],
    activePantryId: MASTER_PANTRY_ID,
    loadedPantryIds: [MASTER_PANTRY_ID],
    updatedAt: time,
  };
}

/** The state in today's terms: current ids and stock units, nothing twice, both built-in pantries, a valid selection. */
export function canonicalizePantryState(state: PantryState, now = new Date().toISOString()): PantryState {
  const time = state.updatedAt || now;
  const profiles = canonicalProfiles(state.profiles, time);
  const ids = new Set(profiles.map(({ id }) => id));
  const activePantryId = ids.has(state.activePantryId) ? state.activePantryId : MASTER_PANTRY_ID;
  const loadedPantryIds = unique(state.loadedPantryIds).filter((id) => ids.has(id));
  return {
    schemaVersion: 3,
    stock: canonicalStock(state.stock, now),
    profiles,
    activePantryId,
    loadedPantryIds: loadedPantryIds.length > 0 ? loadedPantryIds : [activePantryId],
    ...retiredProfiles(state.retiredBuiltInPantryProfileIds),
    updatedAt: time,
  };
}

/** The member that names retired pantries, or nothing where there are none. */
export function retiredProfiles(
  ...lists: (readonly string[] | undefined)[]
): Pick<PantryState, "retiredBuiltInPantryProfileIds"> {
  const ids = unique(lists.flatMap((list) => list ?? [])).filter(
    (id) => id.trim() !== "" && id !== MASTER_PANTRY_ID && id !== MY_PANTRY_ID,
  );
  return ids.length > 0 ? { retiredBuiltInPantryProfileIds: ids } : {};
}

function canonicalStock(stock: readonly PantryStockItem[], now: string): PantryStockItem[] {
  const kept = new Map<string, { item: PantryStockItem; hadOwnId: boolean }>();
  for (const stored of stock) {
    const id = resolveConnectedMilIngredientId(stored.id);
    const ids = { id, ingredientId: stored.ingredientId === undefined ? undefined : id };
    const item = fitToCatalogue(normalizePantryStockItem({ ...stored, ...ids }, now));
    const hadOwnId = stored.id === id;
    const known = kept.get(item.id);
    const lead = known ? readTime(item) - readTime(known.item) : 1;
    if (lead > 0 || (lead === 0 && hadOwnId && !known?.hadOwnId)) kept.set(item.id, { item, hadOwnId });
  }
  return Array.from(kept.values(), ({ item }) => item);
}

function readTime({ updatedAt }: PantryStockItem): number {
  return Date.parse(updatedAt) || 0;
}

/** A catalogue ingredient is stocked and bought in its catalogue unit's family. */
function fitToCatalogue(item: PantryStockItem): PantryStockItem {
  const template = getCatalogueItems().get(item.id);
  return template ? fitPurchase(fitStockUnit(item, template), template) : item;
}

function fitStockUnit(item: PantryStockItem, template: PantryItem): PantryStockItem {
  const from = toBaseStockUnit(item.unit);
  const to = toBaseStockUnit(template.defaultPantryUnit || template.unit);
  if (from === "" || to === "") return item;
  if (from === to) return item.unit === to ? item : { ...item, unit: to };
  const convert = (recipeQuantity: number) =>
    recipeQuantity <= 0
      ? 0
      : convertRecipeQuantityToPantryStockUnit({
          recipeQuantity,
          recipeUnit: from,
          pantryStockUnit: to,
          ingredientId: item.id,
          ingredientName: template.name,
          sourceLabel: `${template.name} canonical pantry stock migration`,
        }).convertedQuantity;
  const quantity = convert(item.quantity);
  const minimumStock = convert(item.minimumStock);
  return quantity === null || minimumStock === null ? item : { ...item, quantity, minimumStock, unit: to };
}

function fitPurchase(item: PantryStockItem, template: PantryItem): PantryStockItem {
  const unit = template.defaultPantryUnit || template.unit;
  const own = normalizePackageSizes(item.packageSizes) ?? [];
  const usable = filterPackageSizesForUnit(own, unit) ?? [];
  const ruleFits = !item.purchaseRule || isSamePackageUnitFamily(item.purchaseRule.retailUnit, unit);
  if (usable.length === own.length && ruleFits) return item;

  const packageSizes =
    usable.length > 0 || own.length === 0 ? usable : filterPackageSizesForUnit(template.packageSizes, unit);
  const purchaseRule = ruleFits ? item.purchaseRule : template.purchaseRule;
  const active = getActivePackageSize(packageSizes);
  return {
    ...item,
    package: active?.label || template.packageLabel || template.package || "pack",
    size: active?.size ?? 0,
    defaultPurchaseUnit: active?.unit ?? purchaseRule?.retailUnit ?? unit,
    commonPurchaseSize: active?.size,
    commonPurchaseUnit: active?.unit,
    packageLabel: active?.label ?? template.packageLabel,
    packageSizes: packageSizes?.length ? packageSizes : undefined,
    purchaseRule,
    roundShoppingToPackageSize: active !== undefined && (purchaseRule?.method ?? "fixed-package") === "fixed-package",
  };
}

function canonicalProfiles(stored: readonly PantryProfileRecord[], time: string): PantryProfileRecord[] {
  const profiles = new Map(stored.map((profile) => [profile.id, withCurrentIds(profile)]));
  const master = profiles.get(MASTER_PANTRY_ID);
  const own = profiles.get(MY_PANTRY_ID);
  profiles.delete(MASTER_PANTRY_ID);
  profiles.delete(MY_PANTRY_ID);

  const catalogue = catalogueIds();
  const held = new Set(master?.ingredientIds);
  const isWhole = held.size === catalogue.length && catalogue.every((id) => held.has(id));
  // The catalogue's own pantry holds nothing else: what was put there moves to the household's.
  const rescued = [...held].filter((id) => !getCatalogueItems().has(id));
  return [
    {
      ...master,
      id: MASTER_PANTRY_ID,
      name: MASTER_PANTRY_NAME,
      ingredientIds: catalogue,
      customCategoryPaths: [],
      createdAt: master?.createdAt || time,
      updatedAt: (isWhole && master?.updatedAt) || time,
    },
    {
      ...own,
      id: MY_PANTRY_ID,
      name: MY_PANTRY_NAME,
      ingredientIds: unique([...(own?.ingredientIds ?? []), ...rescued]),
      customCategoryPaths: uniquePaths([
        ...(own?.customCategoryPaths ?? []),
        ...(rescued.length > 0 ? (master?.customCategoryPaths ?? []) : []),
      ]),
      createdAt: own?.createdAt || time,
      updatedAt: (rescued.length === 0 && own?.updatedAt) || time,
    },
    ...profiles.values(),
  ];
}

function withCurrentIds(profile: PantryProfileRecord): PantryProfileRecord {
  const ingredientIds = unique(profile.ingredientIds.map(resolveConnectedMilIngredientId)).filter(
    (id) => id.trim() !== "",
  );
  return { ...profile, ingredientIds, customCategoryPaths: profile.customCategoryPaths ?? [] };
}

export function uniquePaths(paths: readonly CategoryPath[]): CategoryPath[] {
  return [...new Map(paths.map((path) => [JSON.stringify([path.category, path.subCategory]), path])).values()];
}

function catalogueIds(): string[] {
  return [...getCatalogueItems().keys()];
}

function unique<T>(members: readonly T[]): T[] {
  return [...new Set(members)];
}
