import { createPrefixedId } from "../../base/ids";
import type { PackageSize } from "../../catalogue/catalogueRecords";
import { coerceStockUnitChoice } from "../../catalogue/purchase/stockUnits";
import type { PantryStockChangeOptions } from "../../stock/stockChangePlan";
import { STOCK_CORRECTION } from "../../stock/transactionRecord";
import { buildPantryItemView } from "../itemViews";
import { placeNewStock } from "../newStock";
import { isMasterPantryProfile } from "../pantryNames";
import type { PantryItem, PantryState } from "../pantryRecords";
import { updatePantryState } from "../pantryState";
import { withStock } from "../stateChanges";
import { convertKgLitreToBaseUnit } from "../stockItems";
import { applyPantryStockUpdate } from "../stockUpdate";
import { applyStockBatch } from "./stockBatch";
import type { PantryStockCsvPreview, PantryStockCsvUpdate, StockImportMode } from "./stockUpdates";

export interface PantryStockCsvImportResult {
  /** Ingredients that were changed. */
  readonly updated: number;
  /** Rows that were refused. */
  readonly skipped: number;
  /** The stock of this file had been added before. */
  readonly alreadyApplied?: boolean;
}

const ADDED: PantryStockChangeOptions = { kind: "manual-adjustment", note: "Stock added from a spreadsheet." };
const COUNTED: PantryStockChangeOptions = { kind: "manual-set", note: "Stock set from a spreadsheet." };

/** Carries out what a preview shows, all of it or nothing. Additions go onto the stock of this moment. */
export function applyPantryStockCsvImport(preview: PantryStockCsvPreview): PantryStockCsvImportResult {
  const { mode, updates, skipped, stockBatchId, stockBatchError } = preview;
  if (stockBatchError) throw new Error(stockBatchError);
  if (stockBatchId) return { ...applyStockBatch(stockBatchId, updates), skipped: 0 };
  const change = mode === "add" ? ADDED : { ...COUNTED, sourceId: createPrefixedId(STOCK_CORRECTION) };
  updatePantryState((state) => applyUpdates(state, updates, mode), change);
  return { updated: new Set(updates.map(({ ingredientId }) => ingredientId)).size, skipped: skipped.length };
}

function applyUpdates(
  state: PantryState,
  updates: readonly PantryStockCsvUpdate[],
  mode: StockImportMode,
): PantryState {
  const stock = new Map(state.stock.map((item) => [item.id, item]));
  const now = new Date().toISOString();
  const changed = new Map<string, PantryItem>();
  const [newlyStocked, taken] = [new Set<string>(), new Set<string>()];
  for (const update of updates) {
    const { ingredientId: id, availableInPantry } = update;
    const before = changed.get(id) ?? buildPantryItemView(stock.get(id), id, now);
    if (!before)
      throw new Error(`${update.ingredientName} no longer exists. Choose the file again. Nothing was changed.`);
    const after = applyUpdate(before, update, mode, now);
    changed.set(id, after);
    if (before.quantity === 0 && after.quantity > 0) newlyStocked.add(id);
    if (availableInPantry === false) taken.add(id);
  }
  const placed = placeNewStock(
    withStock(state, [...changed.values()]),
    [...newlyStocked].filter((id) => !taken.has(id)),
  );
  return taken.size === 0 ? placed : takeOutOfPantries(placed, taken, now);
}

function applyUpdate(item: PantryItem, update: PantryStockCsvUpdate, mode: StockImportMode, now: string): PantryItem {
  const { importValue, resultUnit, minimumStock, roundShoppingToPackageSize, notes } = update;
  const amount = convertKgLitreToBaseUnit(importValue, resultUnit);
  return applyPantryStockUpdate(
    item,
    {
      ...(update.stockChange && {
        quantity: mode === "add" ? item.quantity + amount.quantity : amount.quantity,
        unit: amount.unit,
      }),
      minimumStock,
      roundShoppingToPackageSize,
      notes,
      packageSizes: replaceActivePackage(item, update),
    },
    now,
  );
}

/** The item's sizes with the one that shopping offers changed; nothing where the file has none. */
function replaceActivePackage(
  item: PantryItem,
  { packageSize: size, packageUnit, packageLabel: label = "" }: PantryStockCsvUpdate,
): readonly PackageSize[] | undefined {
  const unit = coerceStockUnitChoice(item, packageUnit);
  if (size === undefined || unit === "") return undefined;
  const sizes = item.packageSizes ?? [];
  const active = sizes.find((known) => known.active) ?? sizes[0];
  const changed = { id: active?.id ?? `csv-package-${item.id}`, size, unit, label, active: true };
  const isSame = (known: PackageSize) => known.size === size && known.unit === unit && known.label === label;
  const others = sizes.filter((known) => known !== active && !isSame(known));
  return [changed, ...others];
}

/** Its stock stays: only the household's pantries no longer list it. */
function takeOutOfPantries(state: PantryState, ids: ReadonlySet<string>, now: string): PantryState {
  const profiles = state.profiles.map((profile) => {
    if (isMasterPantryProfile(profile) || !profile.ingredientIds.some((id) => ids.has(id))) return profile;
    return { ...profile, ingredientIds: profile.ingredientIds.filter((id) => !ids.has(id)), updatedAt: now };
  });
  return { ...state, profiles };
}
