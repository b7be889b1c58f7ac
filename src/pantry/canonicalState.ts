/*
 * Creates a fresh pantry state and brings a stored one to current ids, units and pantries. Stock
 * records are first reduced to one per ingredient and then fitted to the catalogue, while the
 * pantries are rebuilt around the two built-in ones. The selection is checked last against the
 * pantries that result. Finished stock records are remembered by identity across calls and
 * returned untouched, so a change to one must make a new object: an edit in place would not be
 * looked at again.
 */
import { compareAge, compareCodeUnits } from "../base/order";
import { UNKNOWN_TIME } from "../base/unknownTime";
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
export function canonicalizePantryState(state: PantryState): PantryState {
  const profiles = canonicalProfiles(state.profiles);
  // Taken from the rebuilt pantries, so the built-in ones are there even if the stored state
  // lacked them. If the active pantry and the only loaded one are both unknown, the master pantry
  // becomes active and is the only one loaded.
  const ids = new Set(profiles.map(({ id }) => id));
  const activePantryId = ids.has(state.activePantryId) ? state.activePantryId : MASTER_PANTRY_ID;
  const loadedPantryIds = unique(state.loadedPantryIds).filter((id) => ids.has(id));
  return {
    ...state,
    schemaVersion: 3,
    stock: canonicalStock(state.stock),
    profiles,
    activePantryId,
    loadedPantryIds: loadedPantryIds.length > 0 ? loadedPantryIds : [activePantryId],
    ...retiredProfiles(state.retiredBuiltInPantryProfileIds),
    updatedAt: state.updatedAt || UNKNOWN_TIME,
  };
}

/** The member that names retired pantries. Where there are none it has no value. */
export function retiredProfiles(
  ...lists: (readonly string[] | undefined)[]
): Pick<PantryState, "retiredBuiltInPantryProfileIds"> {
  // The built-in pantries can never be listed as retired.
  const ids = unique(lists.flatMap((list) => list ?? [])).filter(
    (id) => id.trim() !== "" && id !== MASTER_PANTRY_ID && id !== MY_PANTRY_ID,
  );
  // The member is present even when undefined, so that spreading it over a state clears an old
  // list. Leaving it out would let the old list through.
  return { retiredBuiltInPantryProfileIds: ids.length > 0 ? ids : undefined };
}

/** Records that are in these terms already stay the same objects, so that a save of one costs no work on all others. */
const canonicalItems = new WeakSet<PantryStockItem>();

/**
 * Picks the winners first and converts only those, since the comparison needs the ids as they were
 * stored. A losing record is dropped whole; its quantity is not added to the winner's.
 */
function canonicalStock(stock: readonly PantryStockItem[]): PantryStockItem[] {
  const kept = new Map<string, PantryStockItem>();
  for (const stored of stock) {
    const id = resolveConnectedMilIngredientId(stored.id);
    const known = kept.get(id);
    if (!known || comparePrecedence(stored, known, id) > 0) kept.set(id, stored);
  }
  return Array.from(kept, ([id, stored]) => {
    if (canonicalItems.has(stored)) return stored;
    // An ingredientId is renewed only where the record had one.
    const ids = { id, ingredientId: stored.ingredientId === undefined ? undefined : id };
    // The stored record is spread first, so members that the normalizing does not return are kept.
    const item = fitToCatalogue({ ...stored, ...normalizePantryStockItem({ ...stored, ...ids }) });
    // The result is marked, not the stored record, so a second pass over the returned state finds
    // every stock record finished.
    canonicalItems.add(item);
    return item;
  });
}

/** Of two records of one ingredient the newer one counts; of equally old ones, that under the ingredient's own id. */
function comparePrecedence(a: PantryStockItem, b: PantryStockItem, ownId: string): number {
  const rank = ({ id }: PantryStockItem) => Number(id === ownId);
  // Each later test counts only when those before it give 0. The code unit order at the end makes
  // the choice between two old ids independent of their order in the list.
  return readTime(a) - readTime(b) || rank(a) - rank(b) || compareCodeUnits(a.id, b.id);
}

function readTime({ updatedAt }: PantryStockItem): number {
  // An unreadable date counts as the oldest. Left as NaN, it would make the time difference falsy,
  // and an undated record could win over a dated one by its id.
  return Date.parse(updatedAt) || 0;
}

/** A catalogue ingredient is stocked and bought in its catalogue unit's family. */
function fitToCatalogue(item: PantryStockItem): PantryStockItem {
  // Ingredients that the catalogue does not know keep their own units and packages.
  const template = getCatalogueItems().get(item.id);
  return template ? fitPurchase(fitStockUnit(item, template), template) : item;
}

function fitStockUnit(item: PantryStockItem, template: PantryItem): PantryStockItem {
  const from = toBaseStockUnit(item.unit);
  const to = toBaseStockUnit(template.defaultPantryUnit || template.unit);
  if (from === "" || to === "") return item;
  if (from === to) return item.unit === to ? item : { ...item, unit: to };
  // Zero and negative amounts become 0 without a conversion, so an ingredient with no minimum set
  // cannot fail on that amount.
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
  // Both amounts share one unit, so they change together or not at all. If either cannot be
  // converted, the record keeps its old unit and figures.
  return quantity === null || minimumStock === null ? item : { ...item, quantity, minimumStock, unit: to };
}

function fitPurchase(item: PantryStockItem, template: PantryItem): PantryStockItem {
  const unit = template.defaultPantryUnit || template.unit;
  const own = normalizePackageSizes(item.packageSizes) ?? [];
  const usable = filterPackageSizesForUnit(own, unit) ?? [];
  const ruleFits = !item.purchaseRule || isSamePackageUnitFamily(item.purchaseRule.retailUnit, unit);
  // Nothing is rewritten when every package size and the rule fit, which includes a record that
  // has neither.
  if (usable.length === own.length && ruleFits) return item;

  // Sizes of the item's own that fit win. If one of three fits, only that one stays; if none of
  // three fits, the catalogue's sizes step in. An item that had none gets none.
  const packageSizes =
    usable.length > 0 || own.length === 0 ? usable : filterPackageSizesForUnit(template.packageSizes, unit);
  const purchaseRule = ruleFits ? item.purchaseRule : template.purchaseRule;
  const active = getActivePackageSize(packageSizes);
  // The package members all follow from the active size, so they cannot contradict each other.
  // With no active size, the size is 0 and rounding is off; a rule that names no method counts as
  // «fixed-package».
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

/** Both built-in pantries, then the others by age. */
function canonicalProfiles(stored: readonly PantryProfileRecord[]): PantryProfileRecord[] {
  // Ids are renewed before anything is compared with the catalogue, or an ingredient under an old
  // id would pass for one of the household's own. Of two pantries with the same id the later one
  // stays.
  const profiles = new Map(stored.map((profile) => [profile.id, withCurrentIds(profile)]));
  const master = profiles.get(MASTER_PANTRY_ID);
  const own = profiles.get(MY_PANTRY_ID);
  // Both are taken out here so that they do not appear a second time among the others below.
  profiles.delete(MASTER_PANTRY_ID);
  profiles.delete(MY_PANTRY_ID);

  const catalogue = catalogueIds();
  // The catalogue's own pantry holds nothing else: what was put there moves to the household's.
  const rescued = (master?.ingredientIds ?? []).filter((id) => !getCatalogueItems().has(id));
  // The stored pantry is spread first, so the fixed id, name and contents override it. The
  // master's category paths move along only if at least one ingredient does. A second pass finds
  // nothing to move, because the master then lists catalogue ids alone.
  return [
    {
      ...master,
      id: MASTER_PANTRY_ID,
      name: MASTER_PANTRY_NAME,
      ingredientIds: catalogue,
      customCategoryPaths: [],
      createdAt: master?.createdAt || UNKNOWN_TIME,
      updatedAt: master?.updatedAt || UNKNOWN_TIME,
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
      createdAt: own?.createdAt || UNKNOWN_TIME,
      updatedAt: own?.updatedAt || UNKNOWN_TIME,
    },
    ...[...profiles.values()].sort(compareAge),
  ];
}

function withCurrentIds(profile: PantryProfileRecord): PantryProfileRecord {
  // Duplicates are removed after the renaming, since two old ids may lead to the same current one.
  const ingredientIds = unique(profile.ingredientIds.map(resolveConnectedMilIngredientId)).filter(
    (id) => id.trim() !== "",
  );
  return { ...profile, ingredientIds, customCategoryPaths: profile.customCategoryPaths ?? [] };
}

export function uniquePaths(paths: readonly CategoryPath[]): CategoryPath[] {
  // The pair is written as JSON so that no separator inside a name can make two different paths
  // look alike. Of equal paths the last object stays, in the place of the first.
  return [...new Map(paths.map((path) => [JSON.stringify([path.category, path.subCategory]), path])).values()];
}

function catalogueIds(): string[] {
  return [...getCatalogueItems().keys()];
}

function unique<T>(members: readonly T[]): T[] {
  return [...new Set(members)];
}
