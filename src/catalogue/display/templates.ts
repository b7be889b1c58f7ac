import { lazy } from "../../base/lazy";
import { type ConnectedMilPantryCatalogItem, resolveConnectedMilIngredientId } from "../catalogueData";
import type { PackageSize, PurchaseRule } from "../catalogueRecords";
import { CONNECTED_MIL_PANTRY_CATALOG } from "../catalogueTables";
import { normalizeConnectedMilKey } from "../identity/keys";
import { inferPurchaseRule } from "../purchase/purchaseRules";
import { connectedMilUnitToAppUnit } from "../units/unitRegistry";

/** A pantry item as far as the catalogue can fill it. Pantries add what only the household knows. */
interface CataloguePantryItem {
  readonly id: string;
  readonly name: string;
  readonly category: string;
  readonly subCategory: string;
  readonly quantity: number;
  readonly unit: string;
  readonly minimumStock?: number | undefined;
  /** Absent is not false: the ingredient's own default then counts. */
  readonly alwaysInStock?: boolean | undefined;
  readonly unitSystem: string;
  readonly package: string;
  readonly size: number;
  readonly storageLocation: string;
  readonly state: string;
  readonly defaultPantryUnit: string;
  readonly defaultPurchaseUnit: string;
  readonly preferredDisplayUnit: string;
  readonly unitType: "weight" | "volume" | "count";
  readonly commonPurchaseSize?: number | undefined;
  readonly commonPurchaseUnit: string;
  readonly packageLabel: string;
  readonly packageSizes: readonly PackageSize[];
  readonly purchaseRule?: PurchaseRule | undefined;
  readonly roundShoppingToPackageSize: boolean;
  readonly notes: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}

/** The empty pantry item of a catalogue ingredient; undefined for a household's own ingredient. */
export function createConnectedMilPantryItem(ingredientId: string, now = timestamp()): CataloguePantryItem | undefined {
  const template = findPantryTemplate(resolveConnectedMilIngredientId(ingredientId));
  return template && connectedMilTemplateToPantryItem(template, now);
}

/** Every catalogue ingredient as an empty pantry item, by name. Callers that need it again keep it. */
export function createZeroQuantityConnectedMilPantryCatalog(now = timestamp()): CataloguePantryItem[] {
  return CONNECTED_MIL_PANTRY_CATALOG.map((template) => connectedMilTemplateToPantryItem(template, now));
}

/** The whole catalogue filled with test stock. */
export function createReasonablyStockedConnectedMilPantryCatalog(now = timestamp()): CataloguePantryItem[] {
  return createZeroQuantityConnectedMilPantryCatalog(now).map((item) => ({
    ...item,
    quantity: getReasonableConnectedMilTestStock(item),
    minimumStock: item.unitType === "count" ? 2 : 250,
  }));
}

const getTemplatesById = lazy(() => new Map(CONNECTED_MIL_PANTRY_CATALOG.map((template) => [template.id, template])));

export function findPantryTemplate(id: string): ConnectedMilPantryCatalogItem | undefined {
  return getTemplatesById().get(id);
}

export function connectedMilTemplateToPantryItem(
  template: ConnectedMilPantryCatalogItem,
  now: string,
): CataloguePantryItem {
  const item = {
    id: template.id,
    name: template.name,
    category: template.category,
    subCategory: template.subCategory,
    quantity: 0,
    unit: template.defaultPantryUnit || "g",
    alwaysInStock: template.defaultAlwaysInStock,
    unitSystem: "metric",
    package: template.packageLabel || "pack",
    size: template.commonPurchaseSize ?? 0,
    storageLocation: template.storageLocationSuggestion || "pantry",
    state: "packaged",
    defaultPantryUnit: template.defaultPantryUnit,
    defaultPurchaseUnit: template.defaultPurchaseUnit,
    preferredDisplayUnit: template.preferredDisplayUnit,
    unitType: template.unitType,
    commonPurchaseSize: template.commonPurchaseSize,
    commonPurchaseUnit: template.commonPurchaseUnit,
    packageLabel: template.packageLabel,
    packageSizes: template.packageSizes.map((size) => ({ ...size })),
    notes: "",
    createdAt: now,
    updatedAt: now,
  };
  const purchaseRule = inferPurchaseRule(item);
  // What is bought by weight is never rounded to its packages.
  return { ...item, purchaseRule, roundShoppingToPackageSize: !purchaseRule && item.packageSizes.length > 0 };
}

function timestamp(): string {
  return new Date().toISOString();
}

/** Words of an item's category and the stock it gets, in the item's own unit. The first row that fits decides. */
const TEST_STOCK: Record<"each" | "volume" | "mass", readonly (readonly [words: RegExp, quantity: number])[]> = {
  each: [
    [/\beggs?\b/, 30],
    [/^/, 12],
  ],
  volume: [
    [/\b(?:milk|cream|juice|broth|stock|water|beverage|drink)s?\b/, 2000],
    [/\b(?:oil|vinegar|sauce|condiment|extract)s?\b/, 1000],
    [/^/, 1500],
  ],
  mass: [
    [/\b(?:meats?|poultry|seafood|fish|game|sausages?|deli)\b/, 3000],
    [/\bfrozen\b/, 2000],
    [/\bherbs?\b/, 250],
    [/\b(?:fresh|vegetables?|fruits?|leafy)\b/, 1500],
    [/\b(?:spice|seasoning|salt|pepper|powder|seed)s?\b/, 250],
    [/\b(?:rice|(?:flour|sugar|pasta|grain|cereal|bean|legume|meal)s?)\b/, 5000],
    [/\b(?:dairy|(?:nut|cheese|yoghurt|yogurt|butter)s?)\b/, 1000],
    [/\b(?:canned|jarred|pickled)\b/, 1600],
    [/^/, 1000],
  ],
};

/** A plausible amount of any pantry item for trying the app out. */
export function getReasonableConnectedMilTestStock(
  item: Pick<CataloguePantryItem, "defaultPantryUnit" | "unit" | "category" | "subCategory">,
): number {
  const unit = connectedMilUnitToAppUnit(item.defaultPantryUnit || item.unit);
  const kind = unit === "each" ? "each" : unit === "ml" || unit === "litre" ? "volume" : "mass";
  const words = `${normalizeConnectedMilKey(item.category)} ${normalizeConnectedMilKey(item.subCategory)}`;
  return TEST_STOCK[kind].find(([pattern]) => pattern.test(words))![1];
}

/** Whether the household added the ingredient itself. */
export function isCustomPantryIngredient(item: {
  readonly id: string;
  readonly category?: string | undefined;
  readonly subCategory?: string | undefined;
}): boolean {
  const category = item.category?.trim().toLowerCase();
  const subCategory = item.subCategory?.trim().toLowerCase();
  return (
    item.id.startsWith("pantry-custom") ||
    category === "custom" ||
    category === "custom ingredients" ||
    subCategory === "custom" ||
    subCategory === "user added"
  );
}
