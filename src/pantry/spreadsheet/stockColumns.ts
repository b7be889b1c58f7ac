import { toCsvCell } from "../../base/csv";
import { getActivePackageSize } from "../../catalogue/purchase/stockUnits";
import { normalizeStockUnit } from "../../catalogue/units/unitRegistry";
import type { PantryTableRow } from "../itemDisplay";

export const PANTRY_STOCK_CSV_COLUMNS = [
  "ingredientId",
  "ingredientName",
  "category",
  "subcategory",
  "currentStock",
  "pantryUnit",
  "minimumStock",
  "availableInPantry",
  "packageSize",
  "packageUnit",
  "packageLabel",
  "roundShoppingToPackageSize",
  "newStockValue",
  "notes",
] as const;

export const PANTRY_STOCK_CSV_REQUIRED_COLUMNS = [
  "ingredientId",
  "ingredientName",
  "category",
  "subcategory",
  "currentStock",
  "pantryUnit",
  "newStockValue",
  "notes",
] as const satisfies readonly StockColumn[];

export type StockColumn = (typeof PANTRY_STOCK_CSV_COLUMNS)[number];

/** With the amounts of today to correct, or with an empty column to count into. */
export type StockCsvContent = "current" | "blank";

export function buildPantryStockCsv(rows: readonly PantryTableRow[], content: StockCsvContent): string {
  const lines = rows.map((row) => {
    const cells = describeRow(row, content);
    return PANTRY_STOCK_CSV_COLUMNS.map((column) => toCsvCell(cells[column])).join(",");
  });
  // The mark at the start tells spreadsheet programs that the text is UTF-8.
  return `\uFEFF${[PANTRY_STOCK_CSV_COLUMNS.join(","), ...lines].join("\r\n")}`;
}

function describeRow(
  row: PantryTableRow,
  content: StockCsvContent,
): Record<StockColumn, Parameters<typeof toCsvCell>[0]> {
  const { source: item } = row;
  const active = getActivePackageSize(item.packageSizes);
  return {
    ingredientId: item.id,
    ingredientName: item.name,
    category: item.category,
    subcategory: item.subCategory,
    currentStock: item.quantity,
    pantryUnit: resolvePantryStockCsvUnit(row),
    minimumStock: item.minimumStock,
    availableInPantry: item.availableInPantry ?? true,
    packageSize: active?.size,
    packageUnit: active?.unit,
    packageLabel: active?.label,
    roundShoppingToPackageSize: item.roundShoppingToPackageSize ?? true,
    newStockValue: content === "current" ? item.quantity : undefined,
    notes: item.notes,
  };
}

/** The unit in which a row's stock is counted. */
export function resolvePantryStockCsvUnit({ source, unitLabel }: PantryTableRow): string {
  const unit = source.unit || source.defaultPantryUnit || unitLabel;
  return normalizeStockUnit(unit) || unit;
}
