import { isFilledText, isRecord } from "../../base/guards";
import type { ProductDetails } from "../../products/scans/productDetails";

export const UNFINISHED_PRODUCT = "scanned-product";

/** What was typed of a scanned package when its page ended. */
export interface UnfinishedProduct {
  readonly groupId: string;
  readonly details: ProductDetails;
}

export function isUnfinishedProduct(value: unknown): value is UnfinishedProduct {
  return isRecord(value) && isFilledText(value.groupId) && isRecord(value.details);
}
