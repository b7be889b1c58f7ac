/**
 * What one line of a till slip shall bring into the stock, or that it shall bring nothing any more. It never changes: a
 * correction, an undo and another try are records of their own, each naming the one that its device saw last.
 */
export interface PurchaseTargetRevision {
  readonly id: string;
  readonly version: 1;
  readonly action: "stock-target" | "undo-target";
  readonly originDeviceId: string;
  /** The device's own order of its stock actions. */
  readonly localOrder: number;
  /** The order that the household gave it. */
  readonly canonicalOrder?: number;
  readonly requestedAt: string;
  readonly source: PurchaseTargetSource;
  readonly facts: PurchaseTargetFacts;
  readonly observesRevisionId?: string;
  readonly entry?: PurchaseEntry;
  /** How much of it the amount on its supply card holds already. Only purchases of earlier versions have it. */
  readonly heldByCard?: number;
  /** Why nobody can say how much that is, as a sentence: it can't be undone then. */
  readonly unproven?: string;
}

/** The line that was bought. It says all that counts, since the trip may be gone or on another device. */
export interface PurchaseTargetSource {
  readonly tripId: string;
  readonly purchaseOperationId: string;
  /** The item's place in its trip. */
  readonly lineIndex: number;
  /** Begins with the id of the reading that the line is from. */
  readonly itemId: string;
  /** The till slip, and the line's place among all that is printed on it. */
  readonly captureId: string;
  readonly printedLineIndex: number;
  readonly captureGroupId?: string;
  readonly imageDigest?: string;
}

export interface PurchaseTargetFacts {
  readonly inventoryClass: "food" | "kitchen-consumable" | "other";
  /** Food goes into a pantry. */
  readonly pantryId?: string;
  readonly ingredientId?: string;
  /** Anything else belongs to a supply card. */
  readonly supplyId?: string;
  readonly itemName: string;
  /** Of all packages together. */
  readonly quantity: number;
  readonly unit: string;
  readonly packages: readonly PurchaseTargetPackage[];
  readonly price?: PurchaseTargetPrice;
}

export interface PurchaseTargetPackage {
  /** Counted from 1. */
  readonly ordinal: number;
  readonly quantity: number;
  readonly unit: string;
  readonly productId?: string;
  readonly profileId?: string;
  readonly productName?: string;
  readonly bestBeforeDate?: string;
  readonly expiryDate?: string;
  readonly sellByDate?: string;
  readonly packagedDate?: string;
}

export interface PurchaseTargetPrice {
  /** What was paid after discounts, in the currency's smallest unit. */
  readonly lineTotalMinor: number;
  readonly currency: string;
  readonly purchaseDateTime: string;
}

/** What was typed, to be shown again. */
export interface PurchaseEntry {
  readonly packageCount: number;
  /** Pieces that were counted and are stocked by weight. */
  readonly count?: { readonly amountPerPackage: number; readonly size: "small" | "medium" | "large" };
  readonly dateGroups?: readonly {
    readonly packageCount: number;
    readonly bestBeforeDate?: string;
    readonly expiryDate?: string;
  }[];
}
