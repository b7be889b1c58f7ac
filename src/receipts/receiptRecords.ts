import type { BaseStockUnit } from "../catalogue/catalogueRecords";
import type { ScanPhotoRole } from "../products/scans/scanRecords";
import type { ShoppingListItem } from "../shopping/shoppingRecords";

/** What was photographed after shopping, and what became of it. */
export interface AutomaticShoppingState {
  readonly version: 1;
  /** The newest first. */
  readonly trips: readonly AutomaticShoppingTrip[];
  readonly readers?: readonly SlipReader[];
  /** What the words of a till slip have meant, by `descriptionMemoryKey`. */
  readonly descriptionMemory?: Readonly<Record<string, RememberedDescription>>;
}

export interface RememberedDescription {
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly confirmedByUser: true;
}

/** One purchase. The shopping history has its other half under the same id, with an item for each of these. */
export interface AutomaticShoppingTrip {
  readonly id: string;
  /** Where its food goes. */
  readonly pantryId: string;
  readonly currency: string;
  readonly createdAt: string;
  readonly receiptCaptured: boolean;
  readonly items: readonly AutomaticReceiptItem[];
  /** In the order taken. */
  readonly captures: readonly AutomaticShoppingCapture[];
  /** The shopping list as it was then. What was bought goes off the list, and comes back from here. */
  readonly shoppingItems?: readonly ShoppingListItem[];
  /** The slip's text, until its items are confirmed and after. */
  readonly driveReceiptReview?: DriveReceiptReview;
  /** Its stock and prices stay, and nothing else may change. */
  readonly historyDeletedAt?: string;
}

/** What stands on a till slip: typed by somebody, returned by a reader as plain text, or agreed on by several. */
export interface DriveReceiptReview {
  /** As it was at first. */
  readonly rawText: string;
  readonly workingText: string;
  readonly issues: readonly string[];
  /** Empty while nobody knows it. */
  readonly currency: string;
  /** What readers took the prices for that don't make up the total. None of them counts; empty where they name none. */
  readonly unprovenCurrency?: string;
  readonly shopName?: string;
  readonly purchaseDateTime?: string;
  /** The photos that the user types from. */
  readonly manualCaptureId?: string;
  readonly confirmedAt?: string;
}

/** A line of a till slip, or a scanned package. */
export interface AutomaticReceiptItem {
  readonly id: string;
  /** Its trip. It is noted when the item is stored. */
  readonly tripId?: string;
  /** When the slip was read or typed, for lines of one. */
  readonly readAt?: string;
  /** Its place on the slip. */
  readonly lineIndex: number;
  readonly description: string;
  readonly barcode?: string;
  readonly ingredientId?: string;
  readonly ingredientName?: string;
  /** Of all packages together. */
  readonly quantity?: number;
  readonly unit?: BaseStockUnit;
  readonly packageCount?: number;
  readonly lineTotal?: number;
  /** Without one it is food. */
  readonly inventoryClass?: "food" | "kitchen-consumable" | "other";
  readonly state: ReceiptItemState;
  readonly captureIds: readonly string[];
  /** What was read at first, and what belongs to one kind of item alone. */
  readonly original: ReceiptItemOrigin;
}

export const RECEIPT_ITEM_STATES = [
  "waiting",
  "queued",
  "processing",
  "paused",
  "review",
  "stocked",
  "later",
  "undone",
] as const;
export type ReceiptItemState = (typeof RECEIPT_ITEM_STATES)[number];

export interface ReceiptItemOrigin {
  /** The scan of the package that the item stands for. */
  readonly guidedProductCapture?: {
    readonly version: 1;
    readonly groupId: string;
    readonly photoRoles: readonly ScanPhotoRole[];
  };
  /** Its food is in the pantry for the sake of such packages alone. */
  readonly isNewFood?: boolean;
  /** The line stays on the slip, and nothing of it is stocked. */
  readonly receiptItemDeletedAt?: string;
  /** What the line's own words say of one package. */
  readonly packageQuantity?: number;
  readonly packageUnit?: string;
  /** The shop has weighed it: its price label says how much it is. */
  readonly variableWeight?: boolean;
  /** What its price label says, where the slip takes something off. */
  readonly labelTotal?: number;
  /** Its food is beyond doubt: a photo of another one is that of another package. */
  readonly isIdentified?: boolean;
  /** What came of the latest photo of its package, as a sentence. */
  readonly photoNote?: string;
}

/** Photos of a purchase. */
export interface AutomaticShoppingCapture {
  readonly id: string;
  /** Absent for a till slip. */
  readonly itemId?: string;
  readonly purpose: CapturePurpose;
  /** Absent once they are lost: a backup names no photos that it lacks. */
  readonly mediaId?: string;
  readonly capturedAt: string;
  readonly state: CaptureState;
  readonly pageCount?: number;
  /** The SHA-256 of its photos' data URLs, one a line, in lower-case hexadecimal digits. */
  readonly imageDigest?: string;
  /** How often a reader that keeps its readings has failed at it. */
  readonly readingAttempt?: number;
}

export const CAPTURE_PURPOSES = ["receipt", "variable-label", "barcode", "front", "size", "date"] as const;
export type CapturePurpose = (typeof CAPTURE_PURPOSES)[number];

export const CAPTURE_STATES = ["staged", "queued", "processing", "done", "failed"] as const;
export type CaptureState = (typeof CAPTURE_STATES)[number];

// How open tasks are stored and shared: each line is a record of its own, so that several people can work on one slip.

export type StoredTask = Omit<AutomaticShoppingTrip, "items">;
export type StoredLine = AutomaticReceiptItem & { readonly tripId: string };

export interface StoredShopping extends Omit<AutomaticShoppingState, "trips"> {
  readonly trips: readonly unknown[];
  readonly lines: readonly unknown[];
}

/** Which device of the household reads a slip, so that nobody pays for it twice. */
export interface SlipReader {
  /** That of the trip. */
  readonly id: string;
  readonly readingId: string;
  /** The reading that this one takes over from. The household takes no other. */
  readonly after?: string;
  readonly deviceId: string;
  readonly deviceName: string;
  /** Nobody is at it any more. */
  readonly isOver?: boolean;
}
