import { isFilledText, isListOf, isOneOf, isOptional, isRecord, isText } from "../base/guards";
import {
  type AutomaticShoppingCapture,
  type AutomaticShoppingState,
  type AutomaticShoppingTrip,
  CAPTURE_PURPOSES,
  CAPTURE_STATES,
  RECEIPT_ITEM_STATES,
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
