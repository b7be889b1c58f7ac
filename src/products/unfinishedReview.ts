import { isFilledText, isOptional, isRecord, isText } from "../base/guards";
import type { ReviewForm } from "./reviewForm";

export const UNFINISHED_REVIEW = "product-review";

/** What was typed of a product when its page ended. */
export interface UnfinishedReview {
  readonly profileId: string;
  readonly recordId?: string | undefined;
  readonly scanId?: string | undefined;
  readonly form: ReviewForm;
  readonly picture?: Blob | undefined;
}

export function isUnfinishedReview(value: unknown): value is UnfinishedReview {
  return (
    isRecord(value) &&
    isFilledText(value.profileId) &&
    isOptional(value.recordId, isText) &&
    isOptional(value.scanId, isText) &&
    isRecord(value.form) &&
    Object.values(value.form).every((text) => isOptional(text, isText))
  );
}
