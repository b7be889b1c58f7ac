// The catalogue's terms that stored records are written in.

/** A unit in which pantries hold stock. */
export type BaseStockUnit = "g" | "ml" | "each";
/** A unit in which pantries hold and buy stock. */
export type StockUnit = BaseStockUnit | "kg" | "litre";

/** One size in which a pantry item is bought. */
export interface PackageSize {
  readonly id: string;
  readonly size: number;
  readonly unit: StockUnit;
  readonly label: string;
  readonly active: boolean;
}

export type PurchaseMethod = "fixed-package" | "loose-by-weight" | "variable-weight-pack";
export type PriceBasisUnit = "kg" | "100-g" | "litre" | "each";

/** How a pantry item is bought. The four limits are in the retail unit. */
export interface PurchaseRule {
  readonly method: PurchaseMethod;
  readonly retailUnit: StockUnit;
  readonly minimumPurchase?: number;
  /** The step in which a loose item is sold. */
  readonly sellingIncrement?: number;
  /** The usual weights of a pack that the shop weighs. */
  readonly typicalPurchaseMinimum?: number;
  readonly typicalPurchaseMaximum?: number;
  /** The amount that a shelf price refers to. */
  readonly priceBasisUnit: PriceBasisUnit;
}
