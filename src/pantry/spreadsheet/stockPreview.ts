import { type CsvRow, type CsvTable, describeUnclosedRow, isThousandOrOne, parseCsvNumber } from "../../base/csv";
import { roundTo } from "../../base/numbers";
import { resolveConnectedMilIngredientId } from "../../catalogue/catalogueData";
import { coerceStockUnitChoice } from "../../catalogue/purchase/stockUnits";
import { normalizeStockUnit } from "../../catalogue/units/unitRegistry";
import { buildPantryTableRows, mergeCatalogueWithPantryItems, type PantryTableRow } from "../itemDisplay";
import { isMasterPantryProfile } from "../pantryNames";
import type { PantryItem, PantryProfile } from "../pantryRecords";
import { convertKgLitreToBaseUnit } from "../stockItems";
import { isStockBatch, previewStockBatch } from "./stockBatch";
import { resolvePantryStockCsvUnit } from "./stockColumns";
import { readStockSettings } from "./stockSettings";
import type { PantryStockCsvPreview, PantryStockCsvUpdate, StockImportMode } from "./stockUpdates";

/** Every ingredient that the spreadsheet lists: the whole catalogue, and all that the household has added. */
export function listStockCsvRows(
  stocked: readonly PantryItem[],
  profiles: readonly PantryProfile[],
): readonly PantryTableRow[] {
  const own = profiles.filter((profile) => !isMasterPantryProfile(profile));
  const held = new Set(own.flatMap(({ items }) => items.map(({ id }) => id)));
  const items = mergeCatalogueWithPantryItems(stocked);
  return buildPantryTableRows(
    items.map((item) => ({ ...item, availableInPantry: held.has(item.id) ? true : undefined })),
  );
}

/** Whether most amounts are still those that the file was downloaded with: added, they would double the stock. */
export function repeatsPresentStock(table: CsvTable): boolean {
  if (isStockBatch(table)) return false;
  const filled = table.rows.filter((row) => row.get("newStockValue"));
  return filled.filter((row) => isUntouched(row, table)).length > filled.length / 2;
}

function isUntouched(row: CsvRow, { hasDecimalCommas }: CsvTable): boolean {
  const [was, is] = ["currentStock", "newStockValue"].map((column) =>
    parseCsvNumber(row.get(column) ?? "", hasDecimalCommas),
  );
  return was === is;
}

export function previewPantryStockCsvImport(
  table: CsvTable,
  rows: readonly PantryTableRow[],
  mode: StockImportMode,
): PantryStockCsvPreview {
  const byId = new Map(rows.map((row) => [row.id, row]));
  if (isStockBatch(table)) return previewStockBatch(table, byId, mode);
  const updates: PantryStockCsvUpdate[] = [];
  const skipped: string[] = [];
  const warnings: string[] = [];
  // A second row of an ingredient goes on from the first.
  const planned = new Map<string, Stock>();
  for (const [index, row] of table.rows.entries()) {
    const id = row.get("ingredientId") ?? "";
    const ingredient = byId.get(resolveConnectedMilIngredientId(id));
    if (!ingredient) {
      skipped.push(`Row ${index + 2}: ${id === "" ? "missing ingredientId." : `unknown ingredientId "${id}".`}`);
      continue;
    }
    const item = ingredient.source;
    const before = planned.get(item.id) ?? { quantity: item.quantity, unit: resolvePantryStockCsvUnit(ingredient) };
    const { stock, value = 0, refusal, warning } = readStock(row, item, before, table, mode);
    if (warning) warnings.push(`${item.name}: ${warning}`);
    if (refusal) {
      skipped.push(`Row ${index + 2}: ${refusal}`);
      continue;
    }
    const { settings, settingsSummary, warnings: remarks } = readStockSettings(row, item, table.hasDecimalCommas);
    warnings.push(...remarks);
    if (stock && mode === "replace" && planned.has(item.id)) {
      warnings.push(`${item.name}: row ${index + 2} replaces the amount of an earlier row.`);
    }
    if (stock) planned.set(item.id, stock);
    if (!stock && settingsSummary.length === 0) continue;
    const after = stock ?? before;
    updates.push({
      ingredientId: item.id,
      ingredientName: item.name,
      currentStock: before.quantity,
      importValue: value,
      pantryUnit: before.unit,
      resultStock: after.quantity,
      resultUnit: after.unit,
      stockChange: stock !== undefined,
      ...settings,
      settingsSummary,
    });
  }
  const unclosed = describeUnclosedRow(table);
  return {
    mode,
    rowsFound: table.rows.length,
    updates,
    skipped: unclosed ? [unclosed, ...skipped] : skipped,
    warnings,
  };
}

interface Stock {
  readonly quantity: number;
  readonly unit: string;
}

interface StockReading {
  /** What there is afterwards; nothing where that is as much as before. */
  readonly stock?: Stock;
  readonly value?: number;
  /** Why the row is refused. */
  readonly refusal?: string;
  readonly warning?: string;
}

function readStock(row: CsvRow, item: PantryItem, before: Stock, table: CsvTable, mode: StockImportMode): StockReading {
  const written = row.get("pantryUnit") ?? "";
  const unit = normalizeStockUnit(written);
  const isUnknown = written !== "" && unit === "";
  const changesUnit = unit !== "" && unit !== before.unit;
  const cell = row.get("newStockValue") ?? "";
  if (cell === "") {
    return changesUnit || isUnknown ? { warning: "unit change skipped because newStockValue is blank." } : {};
  }

  // What the file had before somebody typed into it is clear.
  const isUnclear = isThousandOrOne(cell, table.hasDecimalCommas) && cell !== row.get("currentStock");
  const value = isUnclear ? Number.NaN : parseCsvNumber(cell, table.hasDecimalCommas);
  if (!Number.isFinite(value)) return { refusal: `invalid stock value "${cell}".` };
  if (value < 0) return { refusal: "negative stock value skipped." };
  if (mode === "add" && changesUnit && before.quantity > 0) {
    const change = `pantry unit change from ${before.unit} to ${unit}`;
    return {
      refusal: "pantry unit change requires review.",
      warning: `${change} requires Replace mode or a zero current stock row.`,
    };
  }
  // 300 ml of flour are not 300 g.
  if (isUnknown || (changesUnit && coerceStockUnitChoice(item, unit) === "")) {
    return { refusal: `invalid pantry unit "${written}".`, warning: `Invalid pantry unit: ${written}.` };
  }

  const resultUnit = unit || before.unit;
  if (mode === "add") {
    if (value === 0) return {};
    return {
      value,
      stock: { quantity: roundTo(before.quantity + value, 4), unit: resultUnit },
      ...(changesUnit && { warning: `Pantry unit changed from ${before.unit || "not set"} to ${unit}.` }),
    };
  }
  if (toBaseQuantity({ quantity: value, unit: resultUnit }) === toBaseQuantity(before)) return {};
  if (!changesUnit && isUntouched(row, table)) {
    return { warning: "left as it is, since its stock has changed after this file was made." };
  }
  return { value, stock: { quantity: value, unit: resultUnit } };
}

const toBaseQuantity = ({ quantity, unit }: Stock) => convertKgLitreToBaseUnit(quantity, unit).quantity;
