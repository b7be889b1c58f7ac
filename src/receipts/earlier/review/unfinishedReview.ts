import { isFilledText, isListOf, isOptional, isRecord, isText } from "../../../base/guards";
import { isReviewedSlip, type ReviewedSlip } from "./slipRecords";

export const SLIP_REVIEW = "till-slip-review";

/** A slip under review, with all that was typed. */
export interface SlipReview {
  readonly slip: ReviewedSlip;
  /** As it was read: what others read is compared with it. */
  readonly original: ReviewedSlip;
  /** The trip's items that stay on the receipt without a row. */
  readonly keptItems: readonly number[];
  /** The trip it is for. That of a purchase which isn't saved yet has none. */
  readonly tripId?: string;
  /** The scan with its photos. */
  readonly scanId?: string;
}

export function isSlipReview(value: unknown): value is SlipReview {
  return (
    isRecord(value) &&
    [value.slip, value.original].every(isReviewedSlip) &&
    isListOf(value.keptItems, (at): at is number => Number.isSafeInteger(at)) &&
    isOptional(value.tripId, isFilledText) &&
    isOptional(value.scanId, isText)
  );
}
