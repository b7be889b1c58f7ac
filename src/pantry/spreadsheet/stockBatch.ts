import { type CsvTable, describeUnclosedRow, parseCsvNumber } from "../../base/csv";
import { isOneOf } from "../../base/guards";
import { roundTo } from "../../base/numbers";
import type { StockLedger } from "../../stock/ledgerFormat";
import { replayStockLedger } from "../../stock/replay";
import { stockChangeKey } from "../../stock/transactionBuilder";
import { writePlanned } from "../../storage/plannedWrite";
import type { PantryTableRow } from "../itemDisplay";
import { buildPantryItemView } from "../itemViews";
import { placeNewStock } from "../newStock";
import type { PantryItem, PantryState } from "../pantryRecords";
import { PANTRY_KEYS, planPantryStateCommit, readStoredPantries } from "../pantryState";
import { withStock } from "../stateChanges";
import { resolvePantryStockCsvUnit } from "./stockColumns";
import { STOCK_SETTING_COLUMNS } from "./stockSettings";
import type { PantryStockCsvPreview, PantryStockCsvUpdate, StockImportMode } from "./stockUpdates";

/** A file whose rows name a batch adds its stock once, however often it is imported. It is imported whole or not at all. */
export function isStockBatch(table: CsvTable): boolean {
  return table.columns.includes("stockBatchId") && table.rows.length > 0;
}

const UNITS = ["g", "ml", "each"] as const;

export function previewStockBatch(
  table: CsvTable,
  known: ReadonlyMap<string, PantryTableRow>,
  mode: StockImportMode,
): PantryStockCsvPreview {
  const { rows } = table;
  const stockBatchId = rows[0]?.get("stockBatchId") ?? "";
  const updates = new Map<string, PantryStockCsvUpdate>();

  const findRefusal = (): string | undefined => {
    if (mode !== "add") return "choose Add to current stock for this file.";
    if (!/^[a-z0-9][a-z0-9._-]{0,127}$/i.test(stockBatchId)) return "the batch identifier is missing or invalid.";
    for (const [index, row] of rows.entries()) {
      const line = `row ${index + 2}`;
      if (row.get("stockBatchId") !== stockBatchId) return "all rows must have the same batch identifier.";
      const ingredient = known.get(row.get("ingredientId") ?? "");
      if (!ingredient || updates.has(ingredient.id)) return `${line} has an unknown or repeated ingredient.`;
      if (STOCK_SETTING_COLUMNS.some((column) => row.get(column))) {
        return "this stock-only file cannot change ingredient settings or notes.";
      }
      const importValue = parseCsvNumber(row.get("newStockValue") ?? "", table.hasDecimalCommas);
      if (!(importValue > 0) || !Number.isFinite(importValue) || roundTo(importValue, 6) !== importValue) {
        return `${line} needs a positive stock addition with at most six decimal places.`;
      }
      const unit = row.get("pantryUnit");
      if (!isOneOf(unit, UNITS) || unit !== resolvePantryStockCsvUnit(ingredient)) {
        return `${line} must use the ingredient's current g, ml or each stock unit.`;
      }
      const currentStock = ingredient.source.quantity;
      const resultStock = roundTo(currentStock + importValue, 6);
      if (!(currentStock >= 0) || !(resultStock > currentStock) || !Number.isFinite(resultStock)) {
        return `${line} has an unsafe stock quantity.`;
      }
      updates.set(ingredient.id, {
        ingredientId: ingredient.id,
        ingredientName: ingredient.name,
        currentStock,
        importValue,
        pantryUnit: unit,
        resultStock,
        resultUnit: unit,
        stockChange: true,
        settingsSummary: [],
      });
    }
    return describeUnclosedRow(table);
  };

  const preview = { mode, rowsFound: rows.length, warnings: [] };
  const refusal = findRefusal();
  if (refusal === undefined) return { ...preview, updates: [...updates.values()], skipped: [], stockBatchId };
  const stockBatchError = `Stock batch was not imported: ${refusal} No stock has changed.`;
  return { ...preview, updates: [], skipped: [stockBatchError], stockBatchError };
}

/** Adds the stock of a batch, or finds that it was added before: also by another window, or by another device. */
export function applyStockBatch(
  stockBatchId: string,
  updates: readonly PantryStockCsvUpdate[],
): { readonly updated: number; readonly alreadyApplied: boolean } {
  const sourceId = `stock-csv-batch:${stockBatchId}`;
  const { updated, alreadyApplied } = writePlanned(PANTRY_KEYS, () => {
    const stored = readStoredPantries();
    const { status, value: ledger } = stored.stock.result;
    if (status === "malformed") throw new Error("Stock history could not be read safely. No stock has changed.");
    if (stored.current.status === "malformed") {
      throw new Error("Pantry stock could not be read safely. No stock has changed.");
    }
    if (isApplied(ledger, sourceId, updates)) return { updated: 0, alreadyApplied: true, writes: [] };
    const state = addStock(stored.current.value, ledger, updates);
    const note = "Approved medium-sized test stock added from a stock-only CSV batch.";
    const { writes } = planPantryStateCommit(state, { kind: "import", sourceId, note }, stored);
    return { updated: updates.length, alreadyApplied: false, writes };
  });
  return { updated, alreadyApplied };
}

function isApplied(ledger: StockLedger, sourceId: string, updates: readonly PantryStockCsvUpdate[]): boolean {
  const keyOf = (ingredientId: string) => stockChangeKey("import", sourceId, ingredientId)!;
  const applied = ledger.transactions.filter(
    (row) => row.sourceId === sourceId || row.idempotencyKey.startsWith(keyOf("")),
  );
  if (applied.length === 0) return false;
  const added = new Map(applied.map((row) => [row.idempotencyKey, row]));
  const isSame = updates.every(({ ingredientId, importValue, resultUnit }) => {
    const row = added.get(keyOf(ingredientId));
    return row?.kind === "import" && row.quantityDelta === importValue && row.unit === resultUnit;
  });
  if (isSame && applied.length === updates.length) return true;
  throw new Error(
    "This batch identifier already belongs to a different or incomplete stock import. No stock has changed.",
  );
}

function addStock(state: PantryState, ledger: StockLedger, updates: readonly PantryStockCsvUpdate[]): PantryState {
  const units = new Map(updates.map(({ ingredientId, resultUnit }) => [ingredientId, resultUnit]));
  if (ledger.transactions.some(({ ingredientId, unit }) => (units.get(ingredientId) ?? unit) !== unit)) {
    throw new Error(
      "Stock history uses incompatible units. Review the ingredient units before importing. No stock has changed.",
    );
  }
  const { shortfalls, pendingIngredientIds } = replayStockLedger(ledger);
  const pending = new Set(pendingIngredientIds);
  const stock = new Map(state.stock.map((item) => [item.id, item]));
  const updatedAt = new Date().toISOString();
  const before = updates.map(({ ingredientId }) =>
    buildPantryItemView(stock.get(ingredientId), ingredientId, updatedAt),
  );
  const items = updates.map(({ ingredientId, ingredientName, importValue, resultUnit }, index): PantryItem => {
    const item = before[index];
    if (item?.unit !== resultUnit) {
      throw new Error(`Stock or units changed for ${ingredientName}. Preview the file again. No stock has changed.`);
    }
    if (shortfalls.get(ingredientId) || pending.has(ingredientId)) {
      throw new Error(
        `Stock history for ${ingredientName} needs review before adding this batch. No stock has changed.`,
      );
    }
    const quantity = roundTo(item.quantity + importValue, 6);
    if (quantity <= item.quantity || roundTo(quantity, 4) !== quantity) {
      throw new Error(
        "A stock addition cannot be stored accurately at this ingredient's stock precision. No stock has changed.",
      );
    }
    return { ...item, quantity, updatedAt };
  });
  const isNew = (_item: PantryItem, index: number) => before[index]!.quantity === 0;
  return placeNewStock(
    withStock(state, items),
    items.filter(isNew).map(({ id }) => id),
  );
}
