import { lazy } from "../../base/lazy";
import { roundTo } from "../../base/numbers";
import { CONNECTED_MIL_INGREDIENTS } from "../../catalogue/catalogueTables";
import { getCatalogueItems } from "../../pantry/catalogueItems";
import type { PantryItem } from "../../pantry/pantryRecords";
import { convertToPriceUnit, getPriceUnit } from "../priceDraft";
import type { PriceUnit } from "../priceRecords";
import { PRICE_ESTIMATES } from "./estimates";

/**
 * A rough price of an ingredient's first pack, for a household that hasn't paid for it yet. It is Provendi's own judgement
 * in rand, which the Namibian dollar equals, and no shop's price.
 */
export interface ReferencePriceEntry {
  readonly id: string;
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly packageLabel: string;
  readonly packageQuantity: number;
  readonly packageUnit: string;
  /** The pack in the ingredient's own unit. */
  readonly canonicalQuantity: number;
  readonly canonicalUnit: PriceUnit;
  readonly estimatedPackagePriceMinor: number;
  readonly minorUnitDigits: 2;
  readonly asOf: string;
  /** What the price was judged by. */
  readonly modelRuleId: string;
  readonly confidence: "high" | "medium" | "low";
}

const REFERENCE_PRICES_AS_OF = "2026-08-01";

export function isReferencePriceCurrency(currency: string): boolean {
  return ["NAD", "ZAR"].includes(currency.trim().toUpperCase());
}

export function findReferencePrice(ingredientId: string): ReferencePriceEntry | undefined {
  return getModel().get(ingredientId);
}

/** All of them, by the names of their ingredients. */
export function listReferencePrices(): readonly ReferencePriceEntry[] {
  return [...getModel().values()];
}

export function referencePackagePrice({ estimatedPackagePriceMinor }: ReferencePriceEntry): number {
  return estimatedPackagePriceMinor / 100;
}

/** For one g, ml or piece. */
export function referenceUnitPrice(entry: ReferencePriceEntry): number {
  return referencePackagePrice(entry) / entry.canonicalQuantity;
}

/** The day as the reader's language writes it, whatever the device's time zone. */
export function formatReferencePriceDate(date: string): string {
  const time = Date.parse(`${date}T00:00:00Z`);
  if (Number.isNaN(time)) return date;
  return new Intl.DateTimeFormat(undefined, { dateStyle: "medium", timeZone: "UTC" }).format(time);
}

type Judged = Pick<
  ReferencePriceEntry,
  | "packageLabel"
  | "packageQuantity"
  | "packageUnit"
  | "canonicalQuantity"
  | "estimatedPackagePriceMinor"
  | "modelRuleId"
  | "confidence"
>;

/** Packs that were looked at one by one. */
const KNOWN_PACKS: readonly (readonly [
  id: string,
  ...pack: [string, number, string, number, number, string, "high" | "medium" | "low"],
])[] = [
  ["ING-000001", "packet", 500, "gram", 500, 1399, "flour-starch", "high"],
  ["ING-000002", "packet", 1, "kg", 1000, 3399, "rice", "high"],
  ["ING-000161", "packet", 1, "each", 700, 2399, "bread", "high"],
  ["ING-000087", "tray", 500, "gram", 500, 2299, "liquid-stock-broth", "medium"],
  ["ING-000228", "tub", 1, "litre", 600, 3299, "frozen-dessert", "medium"],
  ["ING-000052", "packet", 1, "each", 400, 4199, "prepared-food", "low"],
];

const getModel = lazy((): ReadonlyMap<string, ReferencePriceEntry> => {
  const known = new Map(
    KNOWN_PACKS.map(([id, packageLabel, packageQuantity, packageUnit, canonicalQuantity, price, rule, confidence]) => [
      id,
      {
        packageLabel,
        packageQuantity,
        packageUnit,
        canonicalQuantity,
        estimatedPackagePriceMinor: price,
        modelRuleId: rule,
        confidence,
      },
    ]),
  );
  const neverStocked = new Set(
    CONNECTED_MIL_INGREDIENTS.filter(({ householdNonStock }) => householdNonStock).map(
      ({ ingredientId }) => ingredientId,
    ),
  );
  const rules = readRules(PRICE_ESTIMATES);
  const entries = [...getCatalogueItems().values()].flatMap((item): ReferencePriceEntry[] => {
    const canonicalUnit = getPriceUnit(item);
    if (!canonicalUnit || neverStocked.has(item.id)) return [];
    const judged = known.get(item.id) ?? judgeFirstPack(item, canonicalUnit, rules);
    if (!judged) return [];
    return [
      {
        id: `provendi-estimate:${item.id}:${REFERENCE_PRICES_AS_OF}`,
        ingredientId: item.id,
        ingredientName: item.name,
        ...judged,
        canonicalUnit,
        minorUnitDigits: 2,
        asOf: REFERENCE_PRICES_AS_OF,
      },
    ];
  });
  return new Map(entries.map((entry) => [entry.ingredientId, entry]));
});

interface PriceRule {
  readonly id: string;
  /** For one kg, litre or egg. */
  readonly price: number;
}

function judgeFirstPack(
  item: PantryItem,
  canonicalUnit: PriceUnit,
  rules: ReadonlyMap<string, PriceRule>,
): Judged | undefined {
  const subcategory = `${item.category} / ${item.subCategory}`;
  const rule = rules.get(item.name) ?? rules.get(subcategory);
  if (!rule) return undefined;
  const { size, unit, label } = item.packageSizes?.[0] ?? HEAD;
  const canonicalQuantity = convertToPriceUnit(size, unit, canonicalUnit, item);
  if (!canonicalQuantity) return undefined;
  const measured = canonicalUnit === "each" ? canonicalQuantity : canonicalQuantity / 1000;
  return {
    packageLabel: label,
    packageQuantity: size,
    packageUnit: unit,
    canonicalQuantity: roundTo(canonicalQuantity, 4),
    estimatedPackagePriceMinor: Math.round(100 * measured * rule.price),
    modelRuleId: rule.id,
    confidence: "low",
  };
}

/** For the lettuce that the catalogue knows no pack of. */
const HEAD = { size: 150, unit: "g", label: "head" };

/** The rule of each subcategory by its path, and those of single ingredients by their names. */
function readRules(text: string): ReadonlyMap<string, PriceRule> {
  const rules = new Map<string, PriceRule>();
  for (const line of text.trim().split("\n")) {
    const at = line.lastIndexOf(": ");
    const [before, after] = [line.slice(0, at).trim(), line.slice(at + 2)];
    if (line.startsWith(" ")) {
      for (const name of after.split(", ")) rules.set(name, { id: name, price: Number(before) });
    } else {
      rules.set(before, { id: before, price: Number(after) });
    }
  }
  return rules;
}
