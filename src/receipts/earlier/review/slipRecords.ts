import { isFilledText, isListOf, isRecord, isText } from "../../../base/guards";
import type { InventoryClass } from "../../../products/scans/scanRecords";
import type { TillSlipRecognition, TillSlipRecognitionLine } from "../../text/slipTextRecords";

// These are type aliases so that a slip and its lines are plain records, too: trips keep them as they come.

/** A till slip of an earlier version's trip, as somebody checks it and as its trip keeps it. */
export type ReviewedSlip = {
  readonly id: string;
  readonly capturedAt: string;
  readonly processedAt: string;
  readonly currency: string;
  readonly pageCount: number;
  /** As they were read. They never change. */
  readonly recognitionLines?: readonly TillSlipRecognitionLine[];
  readonly lines: readonly SlipRow[];
  readonly imageMediaId?: string;
  readonly sourceNativeScanId?: string;
} & Partial<Omit<TillSlipRecognition, "lines" | "currency">>;

/** One product of it. */
export type SlipRow = Omit<TillSlipRecognitionLine, "expectedItemIndex"> & {
  readonly id: string;
  /** Whether it counts as bought. */
  readonly included: boolean;
  /** The trip's item that it was bought for, such as "item:0", "extra" or "ignore". */
  readonly matchTarget: string;
  readonly expectedItemIndex?: number;
  readonly purchaseClass?: InventoryClass | "ignore";
  readonly classificationSource?: string;
  readonly productLabelEvidence?: LabelEvidence;
};

/** The saved product that a row's label has led to. */
export type LabelEvidence = {
  readonly sourceNativeScanId: string;
  readonly capturedAt: string;
  readonly productProfileId: string;
  readonly scanInboxItemId: string;
  readonly imageCount: number;
  readonly ingredientId?: string;
  readonly ingredientName?: string;
  readonly barcode?: string;
  readonly barcodeFormat?: string;
  readonly name: string;
  readonly brand?: string;
  readonly packageCount: number;
  readonly packageQuantity?: string;
  readonly packageUnit?: string;
  readonly unitPrice?: string;
  readonly unitPriceBasis?: string;
  readonly totalPrice?: string;
  readonly currency?: string;
  readonly variableWeight: boolean;
};

export function isReviewedSlip(value: unknown): value is ReviewedSlip {
  return isRecord(value) && isFilledText(value.id) && isText(value.currency) && isListOf(value.lines, isSlipRow);
}

const isSlipRow = (value: unknown): value is SlipRow =>
  isRecord(value) && [value.id, value.description, value.rawText, value.matchTarget].every(isText);
