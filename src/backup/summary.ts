import { isRecord, type PlainRecord } from "../base/guards";
import { countOf } from "../base/text";
import { countBackedUpFood } from "../pantry/backedUpFood";
import { readPlace } from "./places";

/** How much of everything a backup holds. */
export type FullBackupSummary = Readonly<Record<(typeof COUNTED)[number][0], number>>;

/** What is counted in the file, and where it lies in the data. */
const COUNTED = [
  ["pantryStockRecords", "pantryState/stock"],
  ["pantryProfiles", "pantryState/profiles"],
  ["recipes", "recipes"],
  ["recipeBooks", "recipeBooks"],
  ["recipeOccasions", "recipeOccasions"],
  ["shoppingItems", "shoppingItems"],
  ["shoppingTrips", "shoppingHistory"],
  ["productProfiles", "productCatalogue"],
  ["productScanMediaRecords", "productScanMedia"],
  ["recipeDisplayMediaRecords", "recipeDisplayMedia"],
  ["recipeSourceMediaRecords", "recipeSourceMedia"],
  ["pendingNativeScans", "nativeScans"],
  ["nativeScanMediaRecords", "nativeScanMedia"],
  ["scannedInboxItems", "scannedItemsInbox"],
  ["householdSupplies", "householdSupplies"],
  ["priceLedgerEntries", "ingredientPriceLedger"],
  ["savedShops", "savedShops"],
] as const;

export function summarizeFullBackupData(data: PlainRecord): FullBackupSummary {
  const count = (place: string) => {
    const value = readPlace(data, place);
    if (Array.isArray(value)) return value.length;
    return isRecord(value) ? Object.keys(value).length : 0;
  };
  return Object.fromEntries(COUNTED.map(([name, place]) => [name, count(place)])) as FullBackupSummary;
}

/** What people count of a kitchen, in their words. */
const TOLD: readonly (readonly [count: (data: PlainRecord) => number, one: string, several?: string])[] = [
  [rowsAt("recipes"), "recipe"],
  [countBackedUpFood, "food in Pantry", "foods in Pantry"],
  // The built-in ones are listed where they were renamed or deleted.
  [rowsAt("recipeBooks", ({ kind }) => kind === "custom"), "recipe book"],
  [rowsAt("recipeOccasions"), "plan"],
  [rowsAt("shoppingItems"), "item to buy", "items to buy"],
  [rowsAt("shoppingHistory"), "purchase"],
  [rowsAt("productCatalogue"), "saved product"],
  [rowsAt("householdSupplies"), "supply", "supplies"],
  [rowsAt("savedShops"), "shop"],
  [rowsAt("ingredientPriceLedger"), "price"],
];

function rowsAt(place: string, isCounted: (row: PlainRecord) => boolean = () => true) {
  return (data: PlainRecord): number => {
    const rows = readPlace(data, place);
    return Array.isArray(rows) ? rows.filter((row) => isRecord(row) && isCounted(row)).length : 0;
  };
}

/** "24 recipes, 17 foods in Pantry, 1 recipe book". */
export function formatBackupSummary(data: PlainRecord): string {
  const parts = TOLD.flatMap(([countIn, one, several]) => {
    const count = countIn(data);
    return count > 0 ? [countOf(count, one, several)] : [];
  });
  return parts.join(", ") || "An empty kitchen";
}

/** "1 Jan 2027, 19:20", as the user's clock had it. */
export function formatBackupTime({ createdAt }: { readonly createdAt: string }): string {
  const time = new Date(createdAt);
  if (Number.isNaN(time.getTime())) return "an unknown day";
  return time.toLocaleString("en-GB", {
    day: "numeric",
    month: "short",
    year: "numeric",
    hour: "2-digit",
    minute: "2-digit",
  });
}
