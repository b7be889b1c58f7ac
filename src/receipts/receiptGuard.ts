import {
  isFilledText,
  isFiniteNumber,
  isListOf,
  isMoment,
  isOneOf,
  isOptional,
  isRecord,
  isText,
} from "../base/guards";
import { completeFields, type FieldReaders, optional, record, rowsOf } from "../base/recordFields";
import { UNKNOWN_TIME } from "../base/unknownTime";
import { isShoppingListItem, withoutOddMembers } from "../shopping/shoppingGuard";
import {
  type AutomaticShoppingCapture,
  type AutomaticShoppingState,
  type AutomaticShoppingTrip,
  CAPTURE_PURPOSES,
  CAPTURE_STATES,
  type DriveReceiptReview,
  RECEIPT_ITEM_STATES,
  type ReceiptItemOrigin,
  type SlipReader,
  type StoredLine,
  type StoredTask,
} from "./receiptRecords";

/** Whether a value can be the trips of a device. Each of them is judged by itself. */
export function isAutomaticShoppingState(value: unknown): value is AutomaticShoppingState {
  return isRecord(value) && value.version === 1 && Array.isArray(value.trips);
}

export function isStoredTask(value: unknown): value is StoredTask {
  return isRecord(value) && isFilledText(value.id) && isListOf(value.captures, isCapture);
}

export function isStoredLine(value: unknown): value is StoredLine {
  return (
    isRecord(value) &&
    [value.id, value.tripId].every(isFilledText) &&
    isRecord(value.original) &&
    isOneOf(value.state, RECEIPT_ITEM_STATES)
  );
}

const text = (value: unknown) => (isText(value) ? value : "");

const REVIEW: FieldReaders<DriveReceiptReview> = {
  rawText: text,
  workingText: text,
  issues: (value) => (isListOf(value, isText) ? value : []),
  currency: text,
  unprovenCurrency: optional(isText),
  shopName: optional(isText),
  purchaseDateTime: optional(isText),
  manualCaptureId: optional(isText),
  confirmedAt: optional(isFilledText),
};

/** A trip and a line of its slip as their types say: one odd member of a record from elsewhere hides nothing else. */
export const completeTask = (task: StoredTask): StoredTask =>
  completeFields(task, {
    createdAt: (value) => (isMoment(value) ? value : UNKNOWN_TIME),
    pantryId: text,
    currency: text,
    shoppingItems: rowsOf(isShoppingListItem, withoutOddMembers),
    driveReceiptReview: record(REVIEW),
  });

export const completeLine = (line: StoredLine): StoredLine =>
  completeFields(line, {
    description: text,
    lineIndex: (value) => (isFiniteNumber(value) ? value : 0),
    captureIds: (value) => (isListOf(value, isText) ? value : []),
    ingredientId: optional(isText),
    ingredientName: optional(isText),
    quantity: optional(isFiniteNumber),
    packageCount: optional(isFiniteNumber),
    lineTotal: optional(isFiniteNumber),
    original: record<ReceiptItemOrigin>({
      packageQuantity: optional(isFiniteNumber),
      packageUnit: optional(isText),
      labelTotal: optional(isFiniteNumber),
      photoNote: optional(isText),
    }),
  });

export function isSlipReader(value: unknown): value is SlipReader {
  return (
    isRecord(value) &&
    [value.id, value.readingId, value.deviceId].every(isFilledText) &&
    isText(value.deviceName) &&
    isOptional(value.after, isText)
  );
}

function isCapture(value: unknown): value is AutomaticShoppingCapture {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    isOptional(value.mediaId, isText) &&
    isOneOf(value.state, CAPTURE_STATES) &&
    isOneOf(value.purpose, CAPTURE_PURPOSES)
  );
}

const RECEIPT_CAPTURE = "guided-receipt:";

/** The id of a till slip's capture, from that of the scan it came from. */
export const receiptCaptureIdOf = (groupId: string): string => RECEIPT_CAPTURE + groupId;

/** The scans that a trip was made of, each once: its till slips, then its packages. */
export function listTripCaptureGroupIds({ captures, items }: AutomaticShoppingTrip): readonly string[] {
  const slips = captures.flatMap(({ id }) => (id.startsWith(RECEIPT_CAPTURE) ? id.slice(RECEIPT_CAPTURE.length) : []));
  const products = items.flatMap(({ original }) => original.guidedProductCapture?.groupId ?? []);
  return [...new Set([...slips, ...products])];
}
