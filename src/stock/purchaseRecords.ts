import type { StockTransaction } from "./transactionRecord";

/** What is known of the packages in which an item was bought. */
export interface BoughtItem {
  readonly itemName: string;
  readonly purchasedPackages?: readonly { readonly size: number; readonly quantity: number; readonly unit: string }[];
  readonly capture?: {
    readonly originalProductName?: string;
    readonly packageCount?: number;
    /** Of one package. */
    readonly packageQuantity?: number;
    readonly packageUnit?: string;
    readonly packageDates?: readonly DatedPackages[];
  };
}

/** Packages of one item with the same dates. */
export interface DatedPackages
  extends Pick<StockTransaction, "bestBeforeDate" | "sellByDate" | "expiryDate" | "packagedDate"> {
  /** Of all its packages together. */
  readonly quantity: number;
  readonly unit: string;
  readonly packageCount?: number;
  readonly confidence?: StockTransaction["dateConfidence"];
  readonly ocrText?: string;
}
