import { isFilledText, isFiniteNumber, isOneOf, isOptional, isRecord, isText } from "../base/guards";
import { isProductGroupId } from "../products/productGuard";
import type { PriceLedgerEntry, PriceUnit } from "./priceRecords";

export const PRICE_UNITS: readonly PriceUnit[] = ["g", "ml", "each"];

export function isPriceLedgerEntry(value: unknown): value is PriceLedgerEntry {
  return (
    isIngredientPriceProductMetadata(value) &&
    [value.id, value.ingredientId, value.ingredientName].every(isFilledText) &&
    [value.purchasedAt, value.purchasedUnit, value.currency, value.recordedAt].every(isText) &&
    [value.purchasedQuantity, value.canonicalQuantity, value.lineTotalMinor, value.minorUnitDigits].every(
      isFiniteNumber,
    ) &&
    isOneOf(value.canonicalUnit, PRICE_UNITS) &&
    [value.supersedesEntryId, value.supersededByEntryId, value.voidedAt, value.shopId, value.shopName].every((member) =>
      isOptional(member, isText),
    )
  );
}

/** Whether the product that a price names can be one: its id travels between devices. */
export function isIngredientPriceProductMetadata(value: unknown): value is Record<string, unknown> {
  return isRecord(value) && isOptional(value.productGroupId, isProductGroupId);
}
