import { toCsvCell } from "../../base/csv";
import type { ConnectedMilIngredient } from "../catalogueData";
import { CONNECTED_MIL_INGREDIENTS } from "../catalogueTables";
import { getIngredientStockClass } from "../purchase/stockUnits";

const COLUMNS = [
  "ingredientId",
  "ingredientName",
  "category",
  "subcategory",
  "liquidStatus",
  "defaultPantryUnit",
  "defaultRecipeUnit",
  "shoppingPackageLabel",
  "shoppingPackageSize",
  "shoppingPackageUnit",
  "isMasterIngredient",
  "isCustomIngredientAllowed",
  "defaultAlwaysInStock",
  "householdNonStock",
  "storageLocationSuggestion",
  "notes",
  "identityComplete",
  "aliasReviewed",
  "unitReviewed",
  "weightReviewed",
  "packageReviewed",
  "densityReviewed",
  "dietaryReviewed",
  "diraReady",
  "needsReview",
  "sourceConfidence",
  "lastReviewed",
  "reviewNotes",
  "milVersion",
  "ingredientStatus",
  "createdAt",
  "updatedAt",
  "deprecatedByIngredientId",
] as const;

/** The whole ingredient table as a spreadsheet for people who review the catalogue. Nothing reads it back. */
export function buildMilReferenceCsv(
  ingredients: readonly ConnectedMilIngredient[] = CONNECTED_MIL_INGREDIENTS,
): string {
  const rows = ingredients.map((ingredient) => {
    const liquidStatus = getIngredientStockClass(ingredient) === "liquid" ? "LIQUID" : "NON_LIQUID";
    const row = { ...ingredient, liquidStatus };
    return COLUMNS.map((column) => toCsvCell(row[column])).join(",");
  });
  // The mark at the start tells spreadsheet programs that the text is UTF-8.
  return `\uFEFF${[COLUMNS.join(","), ...rows].join("\r\n")}\r\n`;
}
