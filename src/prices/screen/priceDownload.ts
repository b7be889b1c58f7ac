import { formatLocalIsoDate } from "../../base/calendarDate";
import { countOf } from "../../base/text";
import { buildPantryProfileViews } from "../../pantry/itemViews";
import { readPantryState } from "../../pantry/pantryState";
import { downloadFile } from "../../shell/dataTools/downloadFile";
import { readIngredientPriceLedger } from "../priceLedger";
import { buildIngredientPricingCsv, type PricingExportScope } from "../spreadsheet/priceExport";

/** Hands out the prices of a pantry, of all of them or of some ingredients, and says what was exported. */
export function downloadIngredientPrices(scope: PricingExportScope, currency: string): string {
  const pantries = readPantryState();
  const prices = readIngredientPriceLedger();
  if (pantries.status === "malformed") throw new Error("Your pantries could not be read safely. Nothing was exported.");
  if (prices.status === "malformed") throw new Error("Price History could not be read safely.");
  const { csv, fileName, scopeLabel, ingredientCount, historyCount } = buildIngredientPricingCsv({
    ...scope,
    pantryProfiles: buildPantryProfileViews(pantries.value),
    priceHistory: prices.value,
    currency,
    exportDate: formatLocalIsoDate(),
  });
  downloadFile(new Blob([csv], { type: "text/csv;charset=utf-8" }), fileName);
  const found = `${countOf(ingredientCount, "ingredient")} and ${countOf(historyCount, "Price History record")}`;
  return `Pricing spreadsheet exported for ${scopeLabel}: ${found}.`;
}
