import { isRecord, type PlainRecord } from "../base/guards";

/** How much of everything a backup holds. */
export type FullBackupSummary = Readonly<Record<(typeof COUNTED)[number][0], number>>;

/** What is counted, where it lies in the data, and what the user calls it. Those without a name aren't shown. */
const COUNTED = [
  ["pantryStockRecords", "pantryState/stock", "stock records"],
  ["pantryProfiles", "pantryState/profiles", ""],
  ["recipes", "recipes", "recipes"],
  ["recipeBooks", "recipeBooks", "custom recipe books"],
  ["recipeOccasions", "recipeOccasions", "occasions"],
  ["shoppingItems", "shoppingItems", ""],
  ["shoppingTrips", "shoppingHistory", "shopping trips"],
  ["productProfiles", "productCatalogue", ""],
  ["productScanMediaRecords", "productScanMedia", "saved product photo sets"],
  ["recipeDisplayMediaRecords", "recipeDisplayMedia", "recipe display images"],
  ["recipeSourceMediaRecords", "recipeSourceMedia", "original recipe photo sets"],
  ["pendingNativeScans", "nativeScans", "pending phone scans"],
  ["nativeScanMediaRecords", "nativeScanMedia", "pending scan photo sets"],
  ["scannedInboxItems", "scannedItemsInbox", ""],
  ["householdSupplies", "householdSupplies", ""],
  ["priceLedgerEntries", "ingredientPriceLedger", "price records"],
  ["savedShops", "savedShops", "shops"],
] as const;

export function summarizeFullBackupData(data: PlainRecord): FullBackupSummary {
  const count = (place: string) => {
    const value = place.split("/").reduce<unknown>((part, name) => (isRecord(part) ? part[name] : undefined), data);
    if (Array.isArray(value)) return value.length;
    return isRecord(value) ? Object.keys(value).length : 0;
  };
  return Object.fromEntries(COUNTED.map(([name, place]) => [name, count(place)])) as FullBackupSummary;
}

export function formatBackupSummary(summary: FullBackupSummary): string {
  return COUNTED.flatMap(([name, , label]) => (label ? [`${summary[name]} ${label}`] : [])).join(" | ");
}
