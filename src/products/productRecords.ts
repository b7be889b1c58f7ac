import type { PriceBasisUnit, PurchaseMethod } from "../catalogue/catalogueRecords";

export type ProductKind = "product" | "unbranded";
export type ProductStatus = "ready" | "needs-product-details" | "needs-mil-match";
/** Whether the ingredient is one of the catalogue's or the household's own. */
export type IngredientSource = "mil" | "custom";

/** One package as it is bought, usually with a barcode of its own. */
export interface ProductProfile {
  readonly schemaVersion: 1;
  readonly id: string;
  readonly barcode: string;
  readonly productName: string;
  readonly status: ProductStatus;
  readonly createdAt: string;
  readonly updatedAt: string;
  /** A package of the product that `productGroupId` names. */
  readonly recordKind?: "sku";
  readonly productGroupId?: string;
  readonly inboxListingId?: string;
  readonly ingredientId?: string;
  readonly ingredientName?: string;
  readonly ingredientSource?: IngredientSource;
  readonly packageQuantity?: number;
  readonly packageUnit?: string;
  readonly packageLabel?: string;
  readonly brand?: string;
  readonly productCategory?: string;
  /** The ingredients that are printed on it. */
  readonly commercialIngredientsText?: string;
  /** How the household came to know what it is: "confirmed-guided-stock" once somebody has confirmed it. */
  readonly productLookupSource?: string;
  /** The same for its size, which may be "manual". */
  readonly packageEvidenceSource?: string;
  /** The household's own ingredient that was made for it. */
  readonly ownedCustomIngredientId?: string;
  /** The pictures of its front and its label, each under an id of its own. Another picture has another id. */
  readonly displayImageMediaId?: string;
  readonly labelImageMediaId?: string;
}

/** A brand of one ingredient, or what the household buys of it without a brand. */
export interface ProductDefinition {
  readonly schemaVersion: 2;
  readonly id: string;
  readonly barcode: "";
  readonly recordKind: "pantry-group";
  readonly productGroupId: string;
  readonly inboxListingId?: string;
  readonly productKind: ProductKind;
  /** Empty for what has no brand. */
  readonly productName: string;
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly ingredientSource: IngredientSource;
  readonly packageSizes?: readonly ProductPackageSize[];
  readonly purchaseRule?: ProductPurchaseRule;
  readonly roundShoppingToPackageSize?: boolean;
  readonly notes?: string;
  readonly status: ProductStatus;
  readonly createdAt: string;
  readonly updatedAt: string;
}

export type ProductRecord = ProductProfile | ProductDefinition;

export interface ProductPackageSize {
  readonly id: string;
  readonly size: number;
  readonly unit: string;
  readonly label: string;
  /** Only active sizes are offered to the shopping list. */
  readonly active: boolean;
}

/** How a product is bought. Its limits are in the retail unit. */
export interface ProductPurchaseRule {
  readonly method: PurchaseMethod;
  readonly retailUnit: string;
  readonly minimumPurchase?: number;
  readonly sellingIncrement?: number;
  readonly typicalPurchaseMinimum?: number;
  readonly typicalPurchaseMaximum?: number;
  readonly priceBasisUnit?: PriceBasisUnit;
}
