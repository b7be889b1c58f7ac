import { readWrittenTime } from "../base/calendarDate";
import { groupBy } from "../base/groups";
import { memoizeByObject } from "../base/memo";
import { compareCodeUnits, compareNames } from "../base/order";
import { countOf } from "../base/text";
import { priceLedgerEntryUnitCost } from "./priceDraft";
import { changePercent } from "./priceHistory";
import type { IngredientPriceProfiles } from "./priceProfiles";
import type { PriceLedgerEntry } from "./priceRecords";

// What Prices & Costs tells of the recorded prices. Unreadable dates change a figure and never break one.

type Prices = readonly PriceLedgerEntry[];

/** When a price was paid, else when it was recorded. */
function priceEntryEffectiveTime({ purchasedAt, recordedAt }: PriceLedgerEntry): number {
  const time = readWrittenTime(purchasedAt);
  return Number.isNaN(time) ? Date.parse(recordedAt) || Number.NEGATIVE_INFINITY : time;
}

/** Of prices that were paid on one day, the one that was recorded last comes first. */
export function sortByEffectiveTime(entries: Prices): Prices {
  return [...entries].sort(
    (a, b) => priceEntryEffectiveTime(b) - priceEntryEffectiveTime(a) || compareCodeUnits(b.recordedAt, a.recordedAt),
  );
}

const NO_SHOP = "unrecorded";

function priceEntryShopKey({ shopName = "" }: PriceLedgerEntry): string {
  const name = shopName.trim().toLocaleLowerCase();
  return name === "" ? NO_SHOP : `shop:${name}`;
}

export interface PriceCoverage {
  readonly confirmed: number;
  readonly reference: number;
  readonly priced: number;
  readonly percent: number;
}

/** How many of the ingredients have a price. */
export function computePriceCoverage(
  ingredients: readonly { readonly id: string }[],
  profiles: IngredientPriceProfiles,
): PriceCoverage {
  const priced = ingredients.flatMap(({ id }) => profiles.get(id) ?? []);
  const confirmed = priced.filter(({ evidenceKind }) => evidenceKind === "confirmed-purchase").length;
  return {
    confirmed,
    reference: priced.length - confirmed,
    priced: priced.length,
    percent: ingredients.length > 0 ? Math.round((priced.length / ingredients.length) * 100) : 0,
  };
}

/** Two shops ask the same when their prices differ by less than this. */
const SAME_COST = 1e-6;

/** The shop whose latest price is the lowest for most ingredients. Each is compared in its latest price's unit. */
export function buildBestShop(entries: Prices): { readonly name: string; readonly bestPriceCount: number } | undefined {
  const scores = new Map<string, { name: string; bestPriceCount: number; latest: number }>();
  const comparable = entries.filter(
    (entry) => priceEntryShopKey(entry) !== NO_SHOP && priceLedgerEntryUnitCost(entry) > 0,
  );
  for (const prices of groupBy(comparable, ({ ingredientId }) => ingredientId).values()) {
    const sorted = sortByEffectiveTime(prices);
    const alike = sorted.filter(({ canonicalUnit }) => canonicalUnit === sorted[0]!.canonicalUnit);
    const latest = Array.from(groupBy(alike, priceEntryShopKey).values(), ([first]) => first!);
    const lowest = Math.min(...latest.map(priceLedgerEntryUnitCost));
    for (const entry of latest) {
      if (priceLedgerEntryUnitCost(entry) - lowest > SAME_COST) continue;
      const key = priceEntryShopKey(entry);
      const score = scores.get(key);
      scores.set(key, {
        name: entry.shopName!.trim(),
        bestPriceCount: (score?.bestPriceCount ?? 0) + 1,
        latest: Math.max(score?.latest ?? Number.NEGATIVE_INFINITY, priceEntryEffectiveTime(entry)),
      });
    }
  }
  const [best] = [...scores.values()].sort(
    (a, b) => b.bestPriceCount - a.bestPriceCount || b.latest - a.latest || compareNames(a.name, b.name),
  );
  return best && { name: best.name, bestPriceCount: best.bestPriceCount };
}

export interface PriceChange {
  readonly latest: PriceLedgerEntry;
  readonly previous: PriceLedgerEntry;
  /** Above 0 when it became dearer. */
  readonly percent: number;
}

/** Whatever is smaller than this shows as no change. */
const SMALLEST_CHANGE = 0.05;

/** The latest change of each ingredient's price, newest first. */
export function buildRecentPriceChanges(entries: Prices): PriceChange[] {
  const changes = Array.from(groupBy(entries, ({ ingredientId }) => ingredientId).values(), (prices) => {
    const [latest, ...earlier] = sortByEffectiveTime(prices.filter((entry) => priceLedgerEntryUnitCost(entry) > 0));
    const previous = earlier.find(({ canonicalUnit }) => canonicalUnit === latest?.canonicalUnit);
    return latest && previous ? [{ latest, previous, percent: changePercent(previous, latest) }] : [];
  }).flat();
  return changes
    .filter(({ percent }) => Math.abs(percent) >= SMALLEST_CHANGE - 1e-9)
    .sort((a, b) => priceEntryEffectiveTime(b.latest) - priceEntryEffectiveTime(a.latest));
}

/** What a text is sought in, made once for a list: a long history is filtered with every letter. */
const indexTexts = memoizeByObject((entries: Prices) => {
  const texts = entries.map(({ ingredientName, productLabel = "" }) =>
    `${ingredientName} ${productLabel}`.toLocaleLowerCase(),
  );
  const ingredients = new Map<string, { id: string; label: string; name: string; text: string; count: number }>();
  entries.forEach(({ ingredientId: id, ingredientName }, at) => {
    const label = ingredientName.trim();
    const { count = 0, text = "" } = ingredients.get(id) ?? {};
    const known = text.includes(texts[at]!) ? text : `${text} ${texts[at]}`;
    ingredients.set(id, { id, label, name: label.toLocaleLowerCase(), text: known, count: count + 1 });
  });
  return { texts, ingredients: [...ingredients.values()].sort((x, y) => compareNames(x.label, y.label)) };
});

/** The ingredients whose prices a text finds, those that begin with it first. */
export function buildPriceHistoryIngredientSuggestions(entries: Prices, text: string) {
  const query = text.trim().toLocaleLowerCase();
  if (query === "") return [];
  return indexTexts(entries)
    .ingredients.filter((ingredient) => ingredient.text.includes(query))
    .sort((a, b) => rank(a.name, query) - rank(b.name, query))
    .map(({ id, label, count }) => ({ id, label, detail: countOf(count, "confirmed price record") }));
}

function rank(name: string, query: string): number {
  if (name === query) return 0;
  if (name.startsWith(query)) return 1;
  return name.includes(query) ? 2 : 3;
}

/** Every shop of the prices by name, and last those without one. */
export function buildPriceHistoryShopOptions(entries: Prices): (readonly [value: string, label: string])[] {
  const names = new Map(entries.map((entry) => [priceEntryShopKey(entry), entry.shopName?.trim() ?? ""]));
  const shops = [...names].filter(([key]) => key !== NO_SHOP).sort((a, b) => compareNames(a[1], b[1]));
  return names.has(NO_SHOP) ? [...shops, [NO_SHOP, "Shop not recorded"]] : shops;
}

export interface PriceHistoryFilters {
  readonly text: string;
  /** "all" or the key of a shop. */
  readonly shop: string;
  /** Days "YYYY-MM-DD"; empty for no limit. */
  readonly from: string;
  readonly to: string;
}

export function filterPriceHistoryEntries(entries: Prices, { text, shop, from, to }: PriceHistoryFilters): Prices {
  const query = text.trim().toLocaleLowerCase();
  const first = from ? new Date(`${from}T00:00:00`).getTime() : Number.NEGATIVE_INFINITY;
  const last = to ? new Date(`${to}T23:59:59.999`).getTime() : Number.POSITIVE_INFINITY;
  const isInTime = ({ purchasedAt }: PriceLedgerEntry) => {
    if (from === "" && to === "") return true;
    const time = readWrittenTime(purchasedAt);
    return Number.isNaN(time) ? from === "" : time >= first && time <= last;
  };
  const { texts } = indexTexts(entries);
  return entries.filter(
    (entry, at) =>
      (shop === "all" || priceEntryShopKey(entry) === shop) && texts[at]!.includes(query) && isInTime(entry),
  );
}
