import { readWrittenTime } from "../../base/calendarDate";
import { groupBy } from "../../base/groups";
import { lazy } from "../../base/lazy";
import { compareNames } from "../../base/order";
import { formatPantryQuantity } from "../../pantry/itemDisplay";
import { activeIngredientPriceLedgerEntries } from "../priceLedger";
import type { PriceLedgerEntry, PriceLedgerSource } from "../priceRecords";

/** The day of a moment as the reader's language writes it; what is no date stands as it is. */
export function formatPriceDate(value: string): string {
  const time = readWrittenTime(value);
  return Number.isNaN(time) ? value : getDateFormat().format(time);
}

/** Making one takes longer than a screen of dates. */
const getDateFormat = lazy(() => new Intl.DateTimeFormat(undefined, { dateStyle: "medium" }));

const SOURCE_LABELS = new Map<PriceLedgerSource | undefined, string>([
  ["receipt", "Till slip"],
  ["product-scan", "Product scan"],
  ["manual-pic", "Ingredient card"],
  ["spreadsheet-import", "Pricing spreadsheet"],
  ["manual-correction", "Corrected"],
  ["legacy-shopping-history", "Imported"],
]);

export function labelPriceSource({ source }: PriceLedgerEntry): string {
  return SOURCE_LABELS.get(source) ?? "Manual";
}

const REVIEWED_LABELS = new Map<PriceLedgerSource | undefined, string>([
  ["receipt", "Reviewed till slip"],
  ["product-scan", "Reviewed product scan"],
  ["manual-correction", "Corrected shopping price"],
  ["legacy-shopping-history", "Imported shopping history"],
]);

export function labelReviewedSource({ source }: PriceLedgerEntry): string {
  return REVIEWED_LABELS.get(source) ?? "Manually confirmed";
}

/** What the history of a currency leaves out: "No prices in NAD yet. 5 are recorded in GBP.", "1 more is recorded in EUR." */
export function describeOtherPrices(priceHistory: readonly PriceLedgerEntry[], currency: string): string {
  const prices = groupBy(activeIngredientPriceLedgerEntries(priceHistory), (entry) => entry.currency);
  const hasOwn = prices.delete(currency);
  const others = [...prices].sort(([a, some], [b, more]) => more.length - some.length || compareNames(a, b));
  if (others.length === 0) return hasOwn ? "" : "No confirmed prices recorded yet.";
  const more = hasOwn ? " more" : "";
  const told = others.map(([code, { length }], at) =>
    at === 0 ? `${length}${more} ${length === 1 ? "is" : "are"} recorded in ${code}` : `${length} in ${code}`,
  );
  return `${hasOwn ? "" : `No prices in ${currency} yet. `}${told.join(", ")}.`;
}

/** What was bought for a price: the product and its packages, else the plain amount. */
export function describePurchase(entry: PriceLedgerEntry): string {
  const { productLabel, brand, barcode, packageCount = 1, packageQuantity, packageUnit, packageLabel = "" } = entry;
  const size = packageQuantity && packageUnit && formatPantryQuantity(packageQuantity, packageUnit).text;
  const packages = size && `${packageCount > 1 ? `${packageCount} x ` : ""}${size} ${packageLabel}`.trim();
  const purchased = `${formatPantryQuantity(entry.purchasedQuantity, entry.purchasedUnit).text} purchased`;
  return [productLabel || purchased, brand, packages, barcode && `Barcode ${barcode}`].filter(Boolean).join(" - ");
}
