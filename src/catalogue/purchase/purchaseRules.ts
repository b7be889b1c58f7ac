/*
 * Settles how an item is bought: by which method, in which retail unit, within which limits and at
 * which price basis. An item's own rule wins over one guessed from its category, name, state and
 * package, and either passes through the same normalisation, which also fills the gaps. Changing
 * the retail unit normalises before converting and again afterwards. The functions share only
 * constant tables and patterns, so calls do not affect each other.
 */
import { isOneOf, isPositiveNumber, isText } from "../../base/guards";
import { readNumber } from "../../base/numbers";
import { toPlainWords } from "../../base/text";
import type { PriceBasisUnit, PurchaseMethod, PurchaseRule, StockUnit } from "../catalogueRecords";
import { getMeasurementUnit, normalizeStockUnit, type UnitText } from "../units/unitRegistry";

/** A rule as stored or half edited. */
type PurchaseRuleDraft = { readonly [Field in keyof PurchaseRule]?: unknown };

/**
 * The keys double as the list of methods that normalizePurchaseRule accepts, so a method without a
 * label here would be replaced by fixed packages.
 */
const METHOD_LABELS = new Map<PurchaseMethod, string>([
  ["fixed-package", "Fixed packages"],
  ["loose-by-weight", "Sold loose by weight"],
  ["variable-weight-pack", "Shop-weighed packs"],
]);

/**
 * The keys are also the price bases that a stored rule may keep.
 */
const PRICE_BASIS_LABELS = new Map<PriceBasisUnit, string>([
  ["kg", "per kg"],
  ["100-g", "per 100 g"],
  ["litre", "per litre"],
  ["each", "per item"],
]);

export function purchaseMethodLabel(method: PurchaseMethod | undefined): string {
  return METHOD_LABELS.get(method ?? "fixed-package") ?? "Fixed packages";
}

export function priceBasisLabel(basis: PriceBasisUnit | undefined): string {
  return PRICE_BASIS_LABELS.get(basis ?? "kg") ?? "per kg";
}

/** The units in which shops sell what is measured in a unit. */
export function retailUnitsForUnit(unit: UnitText): readonly StockUnit[] {
  // An unknown unit has no family and is treated like a count, giving "each".
  const family = getMeasurementUnit(unit)?.family;
  if (family === "mass") return ["g", "kg"];
  return family === "volume" ? ["ml", "litre"] : ["each"];
}

/** A complete rule: what is missing or unusable takes its default, and limits that are no amounts are left out. */
export function normalizePurchaseRule(
  rule: PurchaseRuleDraft | null | undefined,
  fallbackUnit?: UnitText,
): PurchaseRule {
  const draft = rule ?? {};
  // An unknown unit normalises to the empty text, hence `||`: the rule's unit is tried first, then
  // the fallback, then grams.
  const retailUnit =
    normalizeStockUnit(isText(draft.retailUnit) ? draft.retailUnit : "") || normalizeStockUnit(fallbackUnit) || "g";
  const minimum = readLimit(draft.typicalPurchaseMinimum);
  const maximum = readLimit(draft.typicalPurchaseMaximum);
  // The limits are swapped only if both are present. A single one stays in its own field.
  const isTurned = minimum !== undefined && maximum !== undefined && minimum > maximum;
  return {
    method: isOneOf(draft.method, [...METHOD_LABELS.keys()]) ? draft.method : "fixed-package",
    retailUnit,
    minimumPurchase: readLimit(draft.minimumPurchase),
    sellingIncrement: readLimit(draft.sellingIncrement),
    typicalPurchaseMinimum: isTurned ? maximum : minimum,
    typicalPurchaseMaximum: isTurned ? minimum : maximum,
    priceBasisUnit: isOneOf(draft.priceBasisUnit, [...PRICE_BASIS_LABELS.keys()])
      ? draft.priceBasisUnit
      : defaultPriceBasis(retailUnit),
  };
}

/**
 * Numbers in text are read, so "250" gives 250. Zero, negative and unreadable values give
 * undefined, meaning no limit.
 */
function readLimit(value: unknown): number | undefined {
  const limit = readNumber(value);
  return isPositiveNumber(limit) ? limit : undefined;
}

function defaultPriceBasis(unit: StockUnit): PriceBasisUnit {
  const family = getMeasurementUnit(unit)?.family;
  if (family === "volume") return "litre";
  return family === "count" ? "each" : "kg";
}

/** The rule in another retail unit. Limits are converted, or dropped where the unit measures something else. */
export function changePurchaseRuleRetailUnit(rule: PurchaseRuleDraft, unit: UnitText): PurchaseRule {
  const current = normalizePurchaseRule(rule);
  const retailUnit = normalizeStockUnit(unit) || current.retailUnit;
  const from = getMeasurementUnit(current.retailUnit)!;
  const to = getMeasurementUnit(retailUnit)!;
  // Only the method is carried over. The old price basis has to be left out, because normalisation
  // would keep any basis it knows, such as "100-g" for a rule now in millilitres.
  if (from.family !== to.family) return normalizePurchaseRule({ method: current.method, retailUnit });
  // From g to kg the factor is 1/1000, so 250 becomes 0.25. Rounding to 12 significant digits
  // removes floating-point residue, so that converting back gives 250 again. An undefined limit
  // passes through.
  const convert = (limit: number | undefined) =>
    limit && Number((limit * (from.toBaseFactor / to.toBaseFactor)).toPrecision(12));
  return normalizePurchaseRule({
    ...current,
    retailUnit,
    minimumPurchase: convert(current.minimumPurchase),
    sellingIncrement: convert(current.sellingIncrement),
    typicalPurchaseMinimum: convert(current.typicalPurchaseMinimum),
    typicalPurchaseMaximum: convert(current.typicalPurchaseMaximum),
  });
}

/** What tells how an item is bought. Pantry items are passed as they are. */
export interface PurchasedItem {
  readonly name?: string | undefined;
  readonly category?: string | undefined;
  /**
   * Read for meat only, together with the name.
   */
  readonly subCategory?: string | undefined;
  /**
   * Read for produce only.
   */
  readonly state?: string | undefined;
  readonly packageLabel?: string | undefined;
  readonly package?: string | undefined;
  readonly defaultPantryUnit?: UnitText;
  readonly unit?: UnitText;
}

/** The item's own rule, else the one its kind suggests, else fixed packages. */
export function resolvePurchaseRule(
  item: PurchasedItem & { readonly purchaseRule?: PurchaseRuleDraft | null; readonly defaultPurchaseUnit?: UnitText },
): PurchaseRule {
  // Inferred even when the item has its own rule, since its retail unit serves as the fallback for
  // that rule.
  const inferred = inferPurchaseRule(item);
  const fallbackUnit =
    inferred?.retailUnit ??
    [item.defaultPurchaseUnit, item.defaultPantryUnit, item.unit].map(normalizeStockUnit).find((unit) => unit !== "");
  // The two rules are not merged: an own rule without a method gets fixed packages, not the
  // inferred method.
  return normalizePurchaseRule(item.purchaseRule ?? inferred, fallbackUnit);
}

/** Fresh meat is packed by weight and fresh produce sold loose, as far as they are stocked by weight. */
export function inferPurchaseRule(item: PurchasedItem): PurchaseRule | undefined {
  const method = inferMethod(item);
  // Takes the first weight unit of the two, so an item stocked in ml or by count gets no inferred
  // rule.
  const retailUnit = [item.defaultPantryUnit, item.unit]
    .map(normalizeStockUnit)
    .find((unit) => unit === "g" || unit === "kg");
  return method && retailUnit ? normalizePurchaseRule({ method, retailUnit, priceBasisUnit: "kg" }) : undefined;
}

/**
 * Entries must be written as toKey returns them: "Meat, Poultry & Deli" is looked up as "meat
 * poultry and deli".
 */
const MEAT_CATEGORIES = new Set(["meat", "poultry", "meat poultry and deli"]);
const PRODUCE_CATEGORIES = new Set(["fresh produce", "vegetables", "fruit", "herbs", "fresh vegetables and herbs"]);
/**
 * Compared with the whole label, so "packet" and "bag" do not count as containers.
 */
const CONTAINERS = new Set(["bottle", "box", "can", "jar", "tin", "tub", "tube"]);
const PRESERVED_STATES = new Set(["canned", "bottled", "dried"]);

const PRESERVED_MEAT = anyWord("canned, luncheon, pate, pâté, preserved, rillette, rillettes, spread, terrine, tinned");
/**
 * A cut outweighs a container but not a word for preserved meat: wings in a box are fresh, canned
 * wings are not.
 */
const MEAT_CUT = anyWord(
  "bavette, breast, brisket, chop, chops, chuck, cutlet, drumstick, fillet, filet, flank, hanger, leg, loin, mince, " +
    "neck, oxtail, rib, ribs, rump, shank, shoulder, sirloin, skirt, steak, tenderloin, thigh, tripe, wing, wings",
);
/**
 * Matched as whole words, which is why singular and plural are both listed and "Seedless Cucumber"
 * is not caught by "seed".
 */
const PROCESSED_PRODUCE = anyWord(
  "baked, broth, canned, chunk, chunks, chutney, coarse, concentrate, crisp, crisps, crushed, dehydrated, diced, " +
    "dried, extract, flake, flakes, frozen, gnocchi, granule, granules, ground, heart, herbs de provence, instant, " +
    "jam, jarred, jelly, juice, kernel, kernels, mashed, mirepoix, mixed, oil, paste, peel, pesto, pickle, pickled, " +
    "pickles, powder, preserved, puree, purée, relish, roasted, salt, sauce, seasoning, seed, seeds, shoot, shoots, " +
    "slice, slices, smoked, sprout, sprouts, starch, stock, syrup, tinned, wedge, wedges, zest",
);
/**
 * Whole phrases, so that a name with just "pepper" in it can still be fresh produce.
 */
const SPICE = anyWord(
  "aleppo pepper, ancho chilli, ancho chili, black pepper, cayenne pepper, chipotle chilli, chipotle chili, " +
    "hibiscus flower, kashmiri chilli, kashmiri chili, white pepper",
);

function inferMethod(item: PurchasedItem): PurchaseMethod | undefined {
  const category = toKey(item.category);
  const isContained = CONTAINERS.has(toKey(item.packageLabel || item.package));
  // Composes accents into single characters, as the word lists have them; otherwise "pâté" with
  // separate accents would be missed.
  const name = (item.name ?? "").normalize();
  if (MEAT_CATEGORIES.has(category)) {
    const text = `${name} ${(item.subCategory ?? "").normalize()}`;
    const isPreserved = PRESERVED_MEAT.test(text) || (isContained && !MEAT_CUT.test(text));
    return isPreserved ? undefined : "variable-weight-pack";
  }
  if (PRODUCE_CATEGORIES.has(category)) {
    const isPreserved =
      isContained || PRESERVED_STATES.has(toKey(item.state)) || PROCESSED_PRODUCE.test(name) || SPICE.test(name);
    return isPreserved ? undefined : "loose-by-weight";
  }
  return undefined;
}

/**
 * The spaces around "and" keep words apart when "&" stands between them without any.
 */
function toKey(text: string | undefined): string {
  return toPlainWords((text ?? "").replaceAll("&", " and "));
}

/** Finds one of the words as a whole word. `\b` would end a word before an accented letter. */
function anyWord(words: string): RegExp {
  // The words go into the pattern unescaped, so they must not contain characters special to
  // regular expressions. The `u` flag is needed for `\p`, and without a `g` flag `test` keeps no
  // position between calls, so one pattern can be reused.
  return new RegExp(`(?:^|[^\\p{L}\\p{N}])(?:${words.split(", ").join("|")})(?![\\p{L}\\p{N}])`, "iu");
}
