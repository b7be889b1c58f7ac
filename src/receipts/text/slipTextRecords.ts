/** What was read of a till slip, whoever read it. What isn't known is empty or absent. */
export interface TillSlipRecognition {
  readonly shopName: string;
  readonly branch: string;
  readonly receiptNumber: string;
  /** As printed: a day, and the time where there is one. */
  readonly purchaseDateTime: string;
  readonly currency: string;
  readonly subtotal?: number;
  readonly discountTotal?: number;
  readonly taxTotal?: number;
  readonly total?: number;
  readonly rawText: string;
  readonly lines: readonly TillSlipRecognitionLine[];
}

export interface TillSlipRecognitionLine {
  readonly sourcePage: number;
  readonly sourceOrder?: number;
  /** The text that the line was read from. */
  readonly rawText: string;
  readonly description: string;
  readonly productCode?: string;
  readonly kind: "product" | "discount" | "subtotal" | "tax" | "total" | "payment" | "other";
  readonly quantity?: number;
  readonly unit?: string;
  readonly packageCount?: number;
  readonly packageQuantity?: number;
  readonly packageUnit?: string;
  readonly unitPrice?: number;
  readonly priceBasis?: string;
  readonly lineTotal?: number;
  readonly discount?: number;
  readonly taxRate?: string;
  readonly variableWeight?: boolean;
  readonly expectedItemIndex?: number;
  readonly confidence: "high" | "medium" | "low";
}

export type PrintedTotals = Pick<TillSlipRecognition, "subtotal" | "discountTotal" | "taxTotal" | "total">;

/** The slip's text, with what could not be paired safely, as sentences. */
export interface ParsedTillSlipText extends Omit<TillSlipRecognition, "rawText"> {
  readonly productPairingIssues: readonly string[];
  /** All that may be meant by its sums: what the user puts right may make up another one. */
  readonly possibleTotals: readonly PrintedTotals[];
}

/** What is said of a slip on which nothing was bought. */
export const ONLY_REFUNDS =
  "This till slip lists only refunds, so there is nothing to stock. You can delete it in the Scanned Product Inbox.";
