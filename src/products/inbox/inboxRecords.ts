/** A scanned product that waits for a decision, or has had one. Only phones and shopping of earlier releases make some. */
export interface ScannedInboxRecord extends InboxLabel {
  readonly schemaVersion: 1;
  readonly id: string;
  readonly source: "pantry" | "shopping";
  readonly status: InboxStatus;
  readonly barcode: string;
  readonly productName: string;
  readonly packageCount: number;
  readonly createdAt: string;
  readonly updatedAt: string;
  readonly productProfileId?: string;
  readonly ingredientId?: string;
  readonly ingredientName?: string;
  readonly packageLabel?: string;
  readonly destinationPantryProfileId?: string;
  /** A saved package whose food was corrected: nothing came in with that. All others stand for packages that did. */
  readonly isCorrection?: boolean;
  /** When it was stocked, or needed no more. */
  readonly resolvedAt?: string;
}

export const INBOX_STATUS_LABELS = {
  "needs-product-details": "Package details needed",
  "needs-mil-match": "Ingredient match needed",
  "ready-to-stock": "Ready to stock",
  "pending-purchase": "Waiting for purchase",
  "purchased-awaiting-stock": "Finish in Shopping trip",
  stocked: "Stocked",
  dismissed: "Dismissed",
} as const;
export type InboxStatus = keyof typeof INBOX_STATUS_LABELS;

/** What a package's label says, and what of it somebody has to look at. */
export interface InboxLabel {
  readonly barcode?: string;
  readonly productName?: string;
  readonly packageQuantity?: number;
  readonly packageUnit?: string;
  readonly unitPrice?: number;
  /** As printed, such as "per kg". */
  readonly unitPriceUnit?: string;
  /** Of all packages that the record names. */
  readonly totalPrice?: number;
  readonly currency?: string;
  readonly shopName?: string;
  readonly shopBranch?: string;
  readonly recognitionReviewRequired?: boolean;
  readonly recognitionMissingFields?: readonly string[];
  /** A pack that the shop has weighed. */
  readonly isVariableWeightLabel?: boolean;
  /** The decimals that the weight is printed with. */
  readonly packageQuantityPrecision?: number;
}

/** Takes one entry off the lists of scans, on all devices. What the entry stands for stays. */
export interface ScanListRemoval {
  readonly schemaVersion: 1;
  readonly id: string;
  readonly recordKind: "scan-list-removal";
  readonly removalTarget: ScanListTarget;
  readonly source: "pantry";
  readonly status: "dismissed";
  readonly barcode: "";
  readonly productName: string;
  readonly packageCount: 1;
  readonly createdAt: string;
  readonly updatedAt: string;
}

export interface ScanListTarget {
  readonly type: "native-scan" | "inbox-record" | "product-profile";
  readonly id: string;
  /** Of a saved product: the listing that is removed. Scanned anew, it is listed again. */
  readonly listingId?: string;
}

export type InboxRow = ScannedInboxRecord | ScanListRemoval;
