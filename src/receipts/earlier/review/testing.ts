import type { ShoppingTrip } from "../../../shopping/tripRecords";
import type { TillSlipRecognition, TillSlipRecognitionLine } from "../../text/slipTextRecords";
import type { SlipAnswer } from "./compare/slipAnswer";
import type { ReviewedSlip, SlipRow } from "./slipRecords";

export const readLine = (
  description: string,
  lineTotal?: number,
  more: Partial<TillSlipRecognitionLine> = {},
): TillSlipRecognitionLine => ({
  sourcePage: 1,
  rawText: description,
  description,
  kind: "product",
  confidence: "high",
  ...(lineTotal !== undefined && { lineTotal }),
  ...more,
});

export const readSlip = (
  lines: readonly TillSlipRecognitionLine[],
  head: Partial<TillSlipRecognition> = {},
): TillSlipRecognition => ({
  shopName: "",
  branch: "",
  receiptNumber: "",
  purchaseDateTime: "",
  currency: "",
  rawText: "",
  ...head,
  lines,
});

export const slipRow = (id: string, more: Partial<SlipRow> = {}): SlipRow => ({
  ...readLine(id, 10),
  id,
  included: true,
  matchTarget: "extra",
  quantity: 1,
  unit: "kg",
  purchaseClass: "ignore",
  ...more,
});

export const reviewedSlip = (lines: readonly SlipRow[], more: Partial<ReviewedSlip> = {}): ReviewedSlip => ({
  id: "slip",
  capturedAt: "2026-11-02T10:00:00.000Z",
  processedAt: "2026-11-02T10:00:00.000Z",
  currency: "NAD",
  pageCount: 1,
  ...more,
  lines,
});

export const tripOf = (...items: ShoppingTrip["items"]): ShoppingTrip => ({
  id: "trip",
  purchaseDateTime: "2026-11-02T10:00:00.000Z",
  shopName: "Spar",
  items,
});

/** What a saved label leaves on its row. */
export const LABEL = {
  sourceNativeScanId: "scan",
  capturedAt: "2026-11-02T10:00:00.000Z",
  productProfileId: "product",
  scanInboxItemId: "record",
  imageCount: 1,
  name: "Label",
  barcode: "6001120000011",
  packageCount: 1,
  variableWeight: false,
};

/** A model that has said nothing. */
export const slipAnswer = (more: Partial<SlipAnswer>): SlipAnswer => ({
  id: "answer",
  reviewKey: "slip",
  evidenceFingerprint: "sha256-1",
  source: "openrouter",
  providerId: "m",
  providerName: "M",
  requestedModelId: "m",
  actualModelId: "m",
  status: "failure",
  recordedAt: "2026-11-02T10:00:00.000Z",
  rawResponse: "{}",
  ...more,
});
