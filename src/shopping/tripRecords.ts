import type { PlanningSource } from "../plans/planRecords";
import type { PricedProduct, PriceEntryDraft } from "../prices/priceRecords";
import type { BoughtItem } from "../stock/purchaseRecords";

/** A purchase of the past, as far as prices and plans go. The rest is kept as it comes. */
export interface ShoppingTrip {
  readonly id: string;
  /** What its stock was recorded under, where that isn't the id. */
  readonly purchaseOperationId?: string;
  /** As people name it. */
  readonly purchaseNumber?: string;
  readonly purchaseDateTime: string;
  readonly shopId?: string;
  readonly shopName?: string;
  /** What was bought has gone into the pantry: all of it by the user, or each item that says so by itself. */
  readonly stockedToPantry?: boolean;
  /** When something of it came into the pantry last. */
  readonly stockedDateTime?: string | null;
  readonly automaticAiTrip?: boolean;
  readonly items: readonly ShoppingTripItem[];
  /** How far older trips had come. */
  readonly processingStatus?: string;
  readonly tillSlips?: readonly TripSlip[];
  /** What its slips came to. Trips of today have none. */
  readonly spendSummary?: ShoppingSpendSummary;
  /** The till slip that the purchase was made from. */
  readonly receiptIdentity?: {
    readonly version: 1;
    readonly captureGroupId: string;
    readonly imageDigest?: string;
  };
}

/** What was paid for food and for all else, as the slips said it. */
export interface ShoppingSpendSummary {
  readonly currency: string;
  readonly receiptTotal: number;
  readonly foodSpend: number;
  readonly kitchenConsumablesSpend: number;
  readonly otherPurchasesSpend: number;
  readonly ignoredSpend: number;
}

/** What a till slip said when it was confirmed. */
export interface TripSlip {
  readonly id?: string;
  readonly currency?: string;
  readonly total?: number;
  readonly shopName?: string;
  readonly purchaseDateTime?: string;
  readonly capturedAt?: string;
  readonly imageMediaId?: string;
  readonly pageCount?: number;
  readonly lines?: readonly {
    readonly description?: string;
    readonly rawText?: string;
    readonly kind?: string;
    readonly lineTotal?: number;
    readonly discount?: number;
    readonly included?: boolean;
  }[];
}

/** Its place in the trip tells an item from the others. */
export interface ShoppingTripItem {
  readonly itemName: string;
  readonly ingredientId?: string;
  readonly inventoryClass?: string;
  readonly buyQuantity?: number;
  readonly unit?: string;
  /** What the list asked for and advised. */
  readonly neededQuantity?: number;
  readonly neededUnit?: string;
  readonly recommendedBuyQuantity?: number;
  readonly recommendedBuyUnit?: string;
  readonly recipeReferences?: readonly string[];
  /** The row of the list that it was bought for, with the fingerprint that the row had then. */
  readonly sourceShoppingItemId?: string;
  readonly sourceShoppingItemFingerprint?: string;
  readonly checkedAt?: string;
  readonly planningSources?: readonly PlanningSource[];
  /** The line or package that it stands for, where it was photographed. */
  readonly automaticItemId?: string;
  /** When its slip was read or typed. */
  readonly readAt?: string;
  /** It is in the pantry already. */
  readonly automaticStockedAt?: string;
  readonly purchasedPackages?: BoughtItem["purchasedPackages"];
  readonly purchaseCost?: PriceEntryDraft;
  /** The entry in the price history that holds this price. */
  readonly priceLedgerEntryId?: string;
  readonly capture?: PricedProduct & {
    readonly originalProductName?: string;
    readonly matchedIngredientId?: string;
    readonly packageDates?: NonNullable<BoughtItem["capture"]>["packageDates"];
  };
  readonly receiptEvidence?: {
    readonly tillSlipId?: string;
    readonly lineIds?: readonly string[];
    readonly descriptions?: readonly string[];
    readonly kind?: string;
  };
}
