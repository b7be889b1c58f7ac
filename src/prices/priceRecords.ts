/** The units in which prices are compared: those in which ingredients are stocked. */
export type PriceUnit = "g" | "ml" | "each";

export type PriceLedgerSource =
  | "receipt"
  | "product-scan"
  | "manual-pic"
  | "spreadsheet-import"
  | "manual-correction"
  | "legacy-shopping-history"
  | "manual-shopping";

/** The product that a price was paid for. */
export interface PricedProduct {
  readonly productLabel?: string;
  readonly brand?: string;
  readonly barcode?: string;
  readonly barcodeFormat?: string;
  readonly productProfileId?: string;
  readonly productGroupId?: string;
  readonly scanInboxItemId?: string;
  readonly packageCount?: number;
  /** The size of one package. */
  readonly packageQuantity?: number;
  readonly packageUnit?: string;
  readonly packageLabel?: string;
}

/**
 * One price that the household has paid. It is never changed: a correction is a new entry that names the one before it,
 * and both stay.
 */
export interface PriceLedgerEntry extends PricedProduct {
  readonly id: string;
  readonly ingredientId: string;
  readonly ingredientName: string;
  /** Where the price comes from: a source has one price that counts. */
  readonly sourceEvidenceId?: string;
  readonly receiptId?: string;
  readonly receiptLineIds?: readonly string[];
  readonly receiptDescriptions?: readonly string[];
  readonly shopId?: string;
  readonly shopName?: string;
  readonly purchasedAt: string;
  /** What was bought, as it was entered. */
  readonly purchasedQuantity: number;
  readonly purchasedUnit: string;
  /** The same in the ingredient's own unit. */
  readonly canonicalQuantity: number;
  readonly canonicalUnit: PriceUnit;
  /** What was paid for all of it, in whole cents of `minorUnitDigits` digits. */
  readonly lineTotalMinor: number;
  readonly currency: string;
  readonly minorUnitDigits: number;
  readonly source?: PriceLedgerSource;
  readonly shoppingTripId?: string;
  readonly shoppingTripItemIndex?: number;
  readonly supersedesEntryId?: string;
  readonly supersededByEntryId?: string;
  /** The price was withdrawn. */
  readonly voidedAt?: string;
  readonly recordedAt: string;
}

/** A price before it is recorded. Complete it names its ingredient and an amount in the ingredient's unit. */
export interface PriceEntryDraft {
  readonly lineTotalMinor: number;
  readonly currency: string;
  readonly minorUnitDigits: number;
  readonly purchasedQuantity: number;
  readonly purchasedUnit: string;
  readonly ingredientId?: string;
  readonly ingredientName?: string;
  readonly canonicalQuantity?: number;
  readonly canonicalUnit?: PriceUnit;
  readonly source?: string;
  readonly recordedAt?: string;
}
