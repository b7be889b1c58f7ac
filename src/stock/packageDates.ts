import { validCalendarDate } from "../base/calendarDate";
import { isFilledText, isText } from "../base/guards";
import type { StockTransaction } from "./transactionRecord";

/** The dates of a package that count now. */
export interface PackageDates {
  readonly bestBeforeDate?: string;
  readonly expiryDate?: string;
  /** "original:" and the transaction for the printed dates, else the transaction that last changed them. */
  readonly revision: string;
}

export interface PackageDateChange {
  readonly targetId: string;
  readonly dates: PackageDates;
  readonly removed: boolean;
}

const CORRECTION = "pantry-date-correction-v1:";
const REMOVAL = "pantry-date-removal-v2:";
/** The first form of a removal: still replayed, no longer written. */
const OLDER_REMOVAL = "pantry-date-removal-v1:";

export function packageDateCorrectionSourceId(targetId: string, changeId: string): string {
  return `${CORRECTION}${encodeURIComponent(targetId)}:${changeId}`;
}

export function packageDateRemovalSourceId(targetId: string, changeId: string): string {
  return `${REMOVAL}${encodeURIComponent(targetId)}:${changeId}`;
}

export function isPackageDateChangeSourceId(value: unknown): value is string {
  return isText(value) && [CORRECTION, REMOVAL, OLDER_REMOVAL].some((marker) => value.startsWith(marker));
}

export function isOlderDateRemoval(row: StockTransaction): boolean {
  return row.sourceId?.startsWith(OLDER_REMOVAL) ?? false;
}

/** The dates as printed on the package that a transaction added. */
export function originalPackageDates(row: StockTransaction): PackageDates {
  return packageDates(
    validCalendarDate(row.bestBeforeDate),
    validCalendarDate(row.expiryDate),
    `original:${row.transactionId}`,
  );
}

/** What a change of package dates does, or undefined where the transaction is no such change. */
export function parsePackageDateChange(row: StockTransaction): PackageDateChange | undefined {
  const marker = [REMOVAL, OLDER_REMOVAL, CORRECTION].find((prefix) => row.sourceId?.startsWith(prefix));
  if (marker === undefined || !isPlainDateChange(row, marker)) return undefined;
  const [encodedTarget = "", ...changeId] = (row.sourceId ?? "").slice(marker.length).split(":");
  const targetId = decodeId(encodedTarget);
  if (!targetId || targetId !== targetId.trim() || targetId.length > 500) return undefined;
  if (targetId === row.transactionId || !isFilledText(changeId.join(":"))) return undefined;

  const keepsDates = marker === CORRECTION;
  const dates = packageDates(
    keepsDates ? row.bestBeforeDate : undefined,
    keepsDates ? row.expiryDate : undefined,
    row.transactionId,
  );
  return { targetId, dates, removed: dates.bestBeforeDate === undefined && dates.expiryDate === undefined };
}

/** Whether the transaction changes nothing but dates, as its marker promises. */
function isPlainDateChange(row: StockTransaction, marker: string): boolean {
  return (
    row.kind === "manual-adjustment" &&
    row.quantityDelta === 0 &&
    (marker === OLDER_REMOVAL || row.previousQuantity === row.resultingQuantity) &&
    [
      row.absoluteQuantity,
      row.productAllocations,
      row.productAbsoluteQuantity,
      row.openedLotIds,
      row.reverseTransactionIds,
    ].every((part) => part === undefined) &&
    [row.occurredAt, row.recordedAt].every(isIsoTime) &&
    [row.bestBeforeDate, row.expiryDate].every((date) => date === undefined || validCalendarDate(date) === date)
  );
}

function packageDates(bestBeforeDate: string | undefined, expiryDate: string | undefined, revision: string) {
  return { bestBeforeDate: bestBeforeDate || undefined, expiryDate: expiryDate || undefined, revision };
}

function isIsoTime(value: string): boolean {
  return /^\d{4}-\d\d-\d\dT\d\d:\d\d/.test(value) && !Number.isNaN(Date.parse(value));
}

/** The id of a package as the source of a change names it; nothing for a damaged one. */
export function decodeId(text: string): string | undefined {
  try {
    return decodeURIComponent(text);
  } catch {
    return undefined;
  }
}
