import { isFilledText, isListOf, isOptional, isRecord, isText } from "../base/guards";
import type { ReviewForm } from "./reviewForm";

export const UNFINISHED_REVIEW = "product-review";

/** An ingredient of the household's own, and the pantries that keep it. */
export interface OwnIngredient {
  /** As long as nobody types one, it is called like its product, which may still be read. */
  readonly name?: string;
  readonly pantryIds: readonly string[];
}

/** What was typed of a product when its page ended. */
export interface UnfinishedReview {
  readonly profileId: string;
  readonly recordId?: string | undefined;
  readonly scanId?: string | undefined;
  readonly form: ReviewForm;
  readonly picture?: Blob | undefined;
  /** It becomes this, since the catalogue has nothing like it. */
  readonly own?: OwnIngredient | undefined;
}

export function isUnfinishedReview(value: unknown): value is UnfinishedReview {
  return (
    isRecord(value) &&
    isFilledText(value.profileId) &&
    isOptional(value.recordId, isText) &&
    isOptional(value.scanId, isText) &&
    isRecord(value.form) &&
    Object.values(value.form).every((text) => isOptional(text, isText)) &&
    isOptional(value.own, isOwnIngredient)
  );
}

const isOwnIngredient = (value: unknown): value is OwnIngredient =>
  isRecord(value) && isOptional(value.name, isText) && isListOf(value.pantryIds, isText);
