import { compareCodeUnits } from "../../base/order";
import type {
  ConnectedMilAlias,
  ConnectedMilConflict,
  ConnectedMilCupSpoonWeight,
  ConnectedMilDefaultWeight,
  ConnectedMilIngredient,
  ConnectedMilPackageRule,
  ConnectedMilPantryCatalogItem,
} from "../catalogueData";
import type { StockUnit } from "../catalogueRecords";
import { consensusDensity, densityFromCupSpoonWeight } from "../units/cupSpoonWeights";
import type { Food, FoodMeasure, FoodPackage, FoodPiece } from "./readFoods";

export interface CatalogueTables {
  readonly ingredients: readonly ConnectedMilIngredient[];
  readonly aliases: readonly ConnectedMilAlias[];
  readonly conflicts: readonly ConnectedMilConflict[];
  readonly packageRules: readonly ConnectedMilPackageRule[];
  readonly cupSpoonWeights: readonly ConnectedMilCupSpoonWeight[];
  readonly defaultWeights: readonly ConnectedMilDefaultWeight[];
  readonly pantryCatalog: readonly ConnectedMilPantryCatalogItem[];
}

/** The catalogue's tables, all in the order of the ingredients' names. */
export function buildTables(foods: readonly Food[]): CatalogueTables {
  const sorted = foods
    .map((food) => ({ food, key: nameOrderKey(food.name) }))
    .sort((a, b) => compareCodeUnits(a.key, b.key))
    .map(({ food }) => food);
  return {
    ingredients: sorted.map(toIngredient),
    aliases: sorted.flatMap(toAliases),
    conflicts: sorted.flatMap(toConflicts),
    packageRules: sorted.flatMap(toPackageRules),
    cupSpoonWeights: sorted.flatMap(toCupSpoonWeights),
    defaultWeights: sorted.flatMap(toDefaultWeights),
    pantryCatalog: sorted.map(toPantryCatalogItem),
  };
}

/** Rows stand by name, letter case and accents aside, character by character. */
function nameOrderKey(name: string): string {
  return name
    .normalize("NFD")
    .replace(/[\u0300-\u036f]/g, "")
    .toLowerCase();
}

const FIRST_RELEASE = "2026-07-10";

export function idOf(food: Food): string {
  return `ING-${String(food.number).padStart(6, "0")}`;
}

/** Where the facts of a food come from, and since when they stand. */
function evidence(food: Food) {
  return { sourceConfidence: food.added ? "high" : "seed-derived", lastReviewed: food.added ?? FIRST_RELEASE };
}

// Thousands of rows are made whenever the app starts: a row without spread members is made ten times as fast.
function toIngredient(food: Food): ConnectedMilIngredient {
  const shopping = food.soldAs ?? packagesInStockUnit(food)[0] ?? food.packages[0];
  const unit = stockUnitOf(food);
  const { sourceConfidence, lastReviewed } = evidence(food);
  return {
    ingredientId: idOf(food),
    ingredientName: food.name,
    category: food.category,
    subcategory: food.subcategory,
    defaultPantryUnit: unit,
    defaultRecipeUnit: unit,
    shoppingPackageLabel: shopping?.label ?? "pack",
    shoppingPackageSize: shopping?.size ?? 1,
    shoppingPackageUnit: shopping?.unit ?? "each",
    isMasterIngredient: true,
    isCustomIngredientAllowed: true,
    householdNonStock: food.nonStock,
    defaultAlwaysInStock: food.alwaysInStock,
    storageLocationSuggestion: food.storage === "freezer" ? undefined : (food.storage ?? "pantry"),
    notes: food.note,
    identityComplete: true,
    aliasReviewed: true,
    unitReviewed: true,
    weightReviewed: true,
    packageReviewed: true,
    densityReviewed: true,
    dietaryReviewed: true,
    diraReady: true,
    needsReview: false,
    sourceConfidence,
    lastReviewed,
    reviewNotes: "Weights and packages as kitchens and shops know them.",
    milVersion: "1",
    ingredientStatus: "active",
    createdAt: lastReviewed,
    updatedAt: lastReviewed,
  };
}

type Family = "gram" | "ml" | "each";
const FAMILIES = { gram: "gram", kg: "gram", ml: "ml", litre: "ml", each: "each" } as const;

export function stockUnitOf(food: Food): Family {
  if (food.stockUnit) return food.stockUnit;
  const first = food.soldAs ?? food.packages[0];
  return first && FAMILIES[first.unit] === "ml" ? "ml" : "gram";
}

/** Only these can be offered as sizes of a pantry item: a head of lettuce is no amount of grams. */
function packagesInStockUnit(food: Food): readonly FoodPackage[] {
  const unit = stockUnitOf(food);
  const fits = (size: FoodPackage) => FAMILIES[size.unit] === unit;
  const sizes = food.packages.filter(fits).sort((a, b) => a.priority - b.priority);
  return sizes.length === 0 && food.soldAs && fits(food.soldAs) ? [food.soldAs] : sizes;
}

/** The kinds of name that a source writes in brackets. */
const ALIAS_KINDS: Record<string, Pick<ConnectedMilAlias, "aliasType" | "region" | "sourceConfidence">> = {
  "": { aliasType: "approved alias", region: "global", sourceConfidence: "seed-derived" },
  regional: { aliasType: "plural/spelling/old term", region: "global", sourceConfidence: "seed-derived" },
  general: { aliasType: "generic-default", sourceConfidence: "high" },
  flavour: { aliasType: "flavour/regional spelling", region: "global", sourceConfidence: "high" },
};

/** The rules for plurals make "browny" of brownies and "quich" of quiches, which is no name. */
const ODD_PLURAL = /(?:ie|che)$/;

function toAliases(food: Food): ConnectedMilAlias[] {
  // "Basil (Dried)" is dried basil, and dry basil to many cooks.
  const [, base, state = ""] = /^(.+) \((\w+)\)$/.exec(food.name) ?? [];
  const states = state === "Dried" ? ["Dried", "Dry"] : [state];
  const derived = base ? states.map((word) => ({ text: `${word} ${base}`, kind: "" })) : [];
  const named = [...derived, ...food.aliases];
  const plurals = [{ text: food.name, kind: "" }, ...named]
    .filter(({ text }) => ODD_PLURAL.test(text))
    .map(({ text, kind }) => ({ text: `${text}s`, kind }));
  return [...named, ...plurals].map(({ text, kind }) => ({
    ingredientId: idOf(food),
    ingredientName: food.name,
    approvedAlias: text,
    safeAutoMatch: true,
    ...(ALIAS_KINDS[kind] ?? ALIAS_KINDS[""]!),
    lastReviewed: food.added ?? FIRST_RELEASE,
  }));
}

function toConflicts(food: Food): ConnectedMilConflict[] {
  return food.conflicts.map(({ text, kind }) => ({
    ingredientId: idOf(food),
    ingredientName: food.name,
    conflictTerm: text,
    ...(kind === "never"
      ? { conflictType: "locked safety rule", decision: "neverMatch", reason: "Mixing the two up spoils the dish." }
      : { conflictType: "seed possible conflict", decision: "relatedNotExact", reason: "A different product." }),
    ...evidence(food),
  }));
}

function toPackageRules(food: Food): ConnectedMilPackageRule[] {
  return food.packages.map(({ label, size, unit, priority }, index) => ({
    ingredientId: idOf(food),
    ingredientName: food.name,
    packageLabel: label,
    packageSize: size,
    packageUnit: unit,
    packagePriority: priority,
    ...(index === 0
      ? { roundingBehaviour: "buyEnoughToCoverShortage", region: "global", ...evidence(food) }
      : { roundingBehaviour: "buyEnough", ...evidence(food), sourceConfidence: "high" }),
  }));
}

function toCupSpoonWeights(food: Food): ConnectedMilCupSpoonWeight[] {
  const rows = food.measures.map((measure): ConnectedMilCupSpoonWeight => {
    const [oneCup, halfCup, quarterCup, tablespoon, teaspoon] = measure.amounts;
    return {
      ingredientId: idOf(food),
      ingredientName: food.name,
      form: measure.form,
      ...{ oneCup, halfCup, quarterCup, tablespoon, teaspoon },
      unit: measure.unit,
      sourceConfidence: "medium",
      lastReviewed: food.added ?? FIRST_RELEASE,
      reviewNotes: describeMeasure(food, measure),
    };
  });
  return markUsualForm(rows).sort((a, b) => compareCodeUnits(a.form, b.form));
}

/**
 * A plain "1 cup" means the form written first. The rows must say so unless they come to that by themselves, and not
 * just about: forms at the very edge of one density would part in some units and not in others.
 */
function markUsualForm(rows: ConnectedMilCupSpoonWeight[]): ConnectedMilCupSpoonWeight[] {
  const densities = rows.flatMap((row) => (row.unit === "gram" ? (densityFromCupSpoonWeight(row) ?? []) : []));
  if (densities.length < 2 || consensusDensity(densities, 1.12) === densities[0]) return rows;
  return rows.map((row, index) => ({ ...row, isDefault: index === 0 }));
}

const MEASURE_WORDS = ["cup", "half cup", "quarter cup", "tablespoon", "teaspoon"];

/** Users read this as the reason of a conversion. */
function describeMeasure(food: Food, { form, unit, amounts }: FoodMeasure): string {
  const index = amounts.findIndex((amount) => amount !== undefined);
  const name = form === "as sold" ? food.name : `${food.name} (${form})`;
  return `1 ${MEASURE_WORDS[index]} of ${name} ${amountOf(amounts[index], unit)}.`;
}

function amountOf(amount: number | undefined, unit: "gram" | "ml"): string {
  return unit === "gram" ? `weighs about ${amount} g` : `is about ${amount} ml`;
}

function toDefaultWeights(food: Food): ConnectedMilDefaultWeight[] {
  return food.pieces.map((piece) => {
    const unit = piece.unit ?? (stockUnitOf(food) === "ml" ? "ml" : "gram");
    const { sizes, weight, form } = piece;
    const [smallWeight, mediumWeight, largeWeight] = sizes.length === 2 ? [sizes[0], weight, sizes[1]] : sizes;
    return {
      ingredientId: idOf(food),
      ingredientName: food.name,
      formOrUnit: form,
      ...{ smallWeight, mediumWeight, largeWeight },
      defaultWeight: weight,
      weightUnit: unit,
      sourceConfidence: "medium",
      lastReviewed: food.added ?? FIRST_RELEASE,
      reviewNotes: `${describePiece(food, piece)} ${amountOf(weight, unit)}.`,
    };
  });
}

function describePiece(food: Food, { form }: FoodPiece): string {
  if (form === "each" || form === "default") return `One ${food.name}`;
  if (form === "baby") return `One baby ${food.name}`;
  return form.endsWith(" of 1") ? `The ${form} ${food.name}` : `One ${form} of ${food.name}`;
}

const STOCK_LABELS: Record<Family, StockUnit> = { gram: "g", ml: "ml", each: "each" };
const UNIT_TYPES = { gram: "weight", ml: "volume", each: "count" } as const;

function toPantryCatalogItem(food: Food): ConnectedMilPantryCatalogItem {
  const id = idOf(food);
  const unit = stockUnitOf(food);
  const packageSizes = packagesInStockUnit(food).map((size, index) => ({
    id: `${id}-pkg-${index + 1}`,
    size: size.size,
    unit: size.unit === "gram" ? ("g" as const) : size.unit,
    label: size.label,
    active: true,
  }));
  const usual = packageSizes[0];
  return {
    id,
    ingredientId: id,
    name: food.name,
    category: food.category,
    subCategory: food.subcategory,
    defaultPantryUnit: STOCK_LABELS[unit],
    defaultPurchaseUnit: usual?.unit ?? STOCK_LABELS[unit],
    preferredDisplayUnit: STOCK_LABELS[unit],
    unitType: UNIT_TYPES[unit],
    ...(usual && { commonPurchaseSize: usual.size }),
    commonPurchaseUnit: usual?.unit ?? STOCK_LABELS[unit],
    packageLabel: usual?.label ?? food.soldAs?.label ?? food.packages[0]?.label ?? "pack",
    packageSizes,
    storageLocationSuggestion: food.storage ?? "pantry",
    defaultAlwaysInStock: food.alwaysInStock,
  };
}
