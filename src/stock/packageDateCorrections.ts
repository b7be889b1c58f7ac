import { validCalendarDate } from "../base/calendarDate";
import { createPrefixedId } from "../base/ids";
import { planDeviceProfileWrites } from "../device/deviceProfile";
import { getDeviceStore } from "../storage/deviceStore";
import { writePlanned } from "../storage/plannedWrite";
import { nextStockActionOrder } from "./actionOrder";
import type { StockLedger } from "./ledgerFormat";
import { packageDatesOf, type StockLot } from "./lots";
import {
  isPackageDateChangeSourceId,
  type PackageDates,
  packageDateCorrectionSourceId,
  packageDateRemovalSourceId,
  parsePackageDateChange,
} from "./packageDates";
import { listStockRows, replayStockLedger, type StockReplayResult } from "./replay";
import { planPantryStockLedgerRead, planStockLedgerWrite, STOCK_KEYS } from "./stockLedger";
import { buildStockTransaction } from "./transactionBuilder";
import type { StockTransaction } from "./transactionRecord";

export interface PackageDateCorrection {
  /** The transaction that added the package. */
  readonly transactionId: string;
  /** A date that is absent or empty is none. */
  readonly bestBeforeDate?: string;
  readonly expiryDate?: string;
  /** The dates that the user saw: when others count by now, nothing is changed. */
  readonly expectedDates?: Partial<PackageDates>;
}

interface CorrectionOutcome {
  readonly changed: boolean;
  readonly ledger: StockLedger;
}

/**
 * Gives a package in stock other dates, or none. The purchase stays as it was recorded: a transaction that changes no
 * amount says what its dates are from now on. Throws the sentence that refuses it.
 */
export function correctPackageDates(correction: PackageDateCorrection): CorrectionOutcome {
  return writePlanned(STOCK_KEYS, () => planCorrection(correction, false));
}

/** Leaves a package without dates. All that was read of its dates goes with them. */
export function removePackageDates(transactionId: string): { readonly removed: boolean; readonly ledger: StockLedger } {
  const { changed, ledger } = writePlanned(STOCK_KEYS, () => planCorrection({ transactionId }, true));
  return { removed: changed, ledger };
}

function planCorrection(correction: PackageDateCorrection, isRemoval: boolean) {
  const bestBeforeDate = checkDate(correction.bestBeforeDate, "best-before");
  const expiryDate = checkDate(correction.expiryDate, "expiry");
  const read = planPantryStockLedgerRead().result;
  if (read.status !== "available") {
    throw new Error("Stock history could not be read safely. Package dates were not changed.");
  }
  const ledger = read.value;
  const replayed = replayStockLedger(ledger);
  const { lot, row } = findPackage(correction.transactionId.trim(), ledger, replayed);
  const current = packageDatesOf(lot);
  const isSame = bestBeforeDate === (current.bestBeforeDate ?? "") && expiryDate === (current.expiryDate ?? "");
  const hidesDetails = isRemoval && !lot.dateRemoved && hasOtherDateDetails(row);
  if (isSame && !hidesDetails) return { changed: false, ledger, writes: [] };
  if (correction.expectedDates) refuseOutdated(correction.expectedDates, current);

  const quantity = replayed.quantities.get(row.ingredientId);
  if (quantity === undefined) {
    throw new Error("This ingredient's stock unit needs review. Package dates were not changed.");
  }
  const isDated = bestBeforeDate !== "" || expiryDate !== "";
  const time = new Date(findNextTime(ledger)).toISOString();
  const markSource = isDated ? packageDateCorrectionSourceId : packageDateRemovalSourceId;
  const { profile, writes } = planDeviceProfileWrites();
  const marker = buildStockTransaction({
    ingredientId: row.ingredientId,
    kind: "manual-adjustment",
    quantityDelta: 0,
    unit: row.unit,
    previousQuantity: quantity,
    resultingQuantity: quantity,
    sourceId: markSource(row.transactionId, createPrefixedId("date-correction")),
    bestBeforeDate,
    expiryDate,
    note: `Package dates ${isDated ? "corrected" : "removed"} without changing the original stock record.`,
    originDeviceId: profile.deviceId,
    occurredAt: time,
    recordedAt: time,
    localOrder: nextStockActionOrder(ledger, getDeviceStore()),
  });
  const next: StockLedger = { ...ledger, transactions: [...ledger.transactions, marker], updatedAt: time };
  if (signStock(replayStockLedger(next), row.ingredientId) !== signStock(replayed, row.ingredientId)) {
    throw new Error("Stock changed during the package-date check. Package dates were not changed.");
  }
  return { changed: true, ledger: next, writes: [...writes, planStockLedgerWrite(next)] };
}

function checkDate(date: string | undefined, label: string): string {
  if (date === undefined || date === "") return "";
  if (date.trim() === "") throw new Error(`Enter a full ${label} date as YYYY-MM-DD, or leave it blank.`);
  const valid = validCalendarDate(date);
  if (!valid) throw new Error(`Enter a valid full ${label} date as YYYY-MM-DD.`);
  return valid;
}

/** The package in stock, once everything that is known of its ingredient's dates can be understood. */
function findPackage(
  id: string,
  ledger: StockLedger,
  { lots, pendingIngredientIds }: StockReplayResult,
): { lot: StockLot; row: StockTransaction } {
  const transactions = listStockRows(ledger);
  const lot = lots.find(({ transaction, quantity }) => transaction.transactionId === id && quantity > 0);
  const row = lot?.transaction ?? transactions.find(({ transactionId }) => transactionId === id);
  if (!row || isPackageDateChangeSourceId(row.sourceId)) {
    throw new Error("The original package is unavailable. Reopen its details before changing dates.");
  }
  const own = transactions.filter(({ ingredientId }) => ingredientId === row.ingredientId);
  const changes = own.filter(({ sourceId }) => isPackageDateChangeSourceId(sourceId));
  if (changes.length > 0) {
    const known = new Map(transactions.map((other) => [other.transactionId, other]));
    if (!changes.every((change) => isUnderstood(change, known))) {
      throw new Error("A package-date change could not be read safely. Package dates were not changed.");
    }
  }
  if (pendingIngredientIds.includes(row.ingredientId)) {
    throw new Error("Some stock changes are still syncing. Wait for sync, then retry.");
  }
  if (!lot) throw new Error("This package has no remaining stock. Reopen its current details before changing dates.");
  return { lot, row };
}

function isUnderstood(change: StockTransaction, known: ReadonlyMap<string, StockTransaction>): boolean {
  const parsed = parsePackageDateChange(change);
  if (!parsed) return false;
  const target = known.get(parsed.targetId);
  return (
    !target ||
    (target.ingredientId === change.ingredientId &&
      target.unit === change.unit &&
      !isPackageDateChangeSourceId(target.sourceId))
  );
}

function hasOtherDateDetails({ sellByDate, packagedDate, dateOcrText, dateConfidence }: StockTransaction): boolean {
  return [sellByDate, packagedDate, dateOcrText, dateConfidence].some(Boolean);
}

function refuseOutdated(expected: Partial<PackageDates>, current: PackageDates): void {
  const isCurrent =
    checkDate(expected.bestBeforeDate, "original best-before") === (current.bestBeforeDate ?? "") &&
    checkDate(expected.expiryDate, "original expiry") === (current.expiryDate ?? "") &&
    (expected.revision ?? current.revision) === current.revision;
  if (!isCurrent) {
    throw new Error("Package dates changed while Edit was open. Reopen Edit to review the current dates.");
  }
}

/** After everything recorded, also where this device's clock is behind. */
function findNextTime(ledger: StockLedger): number {
  let latest = Date.now();
  for (const { occurredAt, recordedAt } of listStockRows(ledger)) {
    latest = Math.max(latest, Date.parse(occurredAt) || 0, Date.parse(recordedAt) || 0);
  }
  return latest + 1;
}

/** The same for as long as an ingredient's stock is. */
function signStock({ lots, quantities, shortfalls }: StockReplayResult, id: string): string {
  const held = lots.filter(({ ingredientId }) => ingredientId === id);
  return JSON.stringify([
    held.map(({ lotId, productId, profileId, unit, quantity }) => [lotId, productId, profileId, unit, quantity]),
    quantities.get(id),
    shortfalls.get(id),
  ]);
}
