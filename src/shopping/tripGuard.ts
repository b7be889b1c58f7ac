import { isFilledText, isFiniteNumber, isListOf, isOptional, isRecord, isText } from "../base/guards";
import type { ShoppingTrip, ShoppingTripItem } from "./tripRecords";

export function isShoppingTrip(value: unknown): value is ShoppingTrip {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    isText(value.purchaseDateTime) &&
    isListOf(value.items, isTripItem) &&
    isOptional(value.shopName, isText) &&
    isOptional(value.tillSlips, (slips): slips is object[] => isListOf(slips, isRecord))
  );
}

function isTripItem(value: unknown): value is ShoppingTripItem {
  return (
    isRecord(value) &&
    isFilledText(value.itemName) &&
    isOptional(value.purchaseCost, isCost) &&
    isOptional(value.capture, isRecord) &&
    isOptional(value.receiptEvidence, isRecord)
  );
}

function isCost(value: unknown): value is object {
  return (
    isRecord(value) &&
    [value.lineTotalMinor, value.minorUnitDigits, value.purchasedQuantity].every(isFiniteNumber) &&
    [value.currency, value.purchasedUnit].every(isText)
  );
}
