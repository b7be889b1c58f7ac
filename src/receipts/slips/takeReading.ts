import type { AutomaticReceiptLineResult, AutomaticReceiptRecognition } from "../../ai/reading/receipts/receiptReading";
import { createPrefixedId } from "../../base/ids";
import { withoutAbsent } from "../../base/recordFields";
import { readPantryProfiles } from "../../pantry/pantryReaders";
import { resolveDefaultStockPantryId } from "../../pantry/writeTarget";
import { descriptionMemoryKey } from "../descriptionMemory";
import { type SlipItemChoice, stockClearItems } from "../purchases/stockSlipItem";
import type { AutomaticReceiptItem, AutomaticShoppingTrip, DriveReceiptReview } from "../receiptRecords";
import { readAutomaticShoppingStrict } from "../tripStore";
import { findPaidPrices, readSlipCurrency } from "./paidPrices";
import { findFoodOfLine } from "./slipFood";
import { describeSlip, toTripItem } from "./slipPurchase";
import { findSupplyKind } from "./slipSupplies";
import { changeSlip } from "./typeSlip";

/** Whether something stands on a slip already. Nobody reads it again then. */
export function isSlipRead({ items, driveReceiptReview }: AutomaticShoppingTrip): boolean {
  return items.length > 0 || driveReceiptReview !== undefined;
}

/**
 * Takes over what readers have made out of a slip, and stocks what is clear. Called within `withStoredData`. What somebody
 * has typed meanwhile stays.
 */
export function takeSlipReading(tripId: string, reading: AutomaticReceiptRecognition): void {
  const { descriptionMemory = {} } = readAutomaticShoppingStrict();
  let isTaken = false;
  const trip = changeSlip(tripId, (before, purchase) => {
    if (isSlipRead(before)) return {};
    isTaken = true;
    const { recognition, purchaseDateTime } = reading;
    const shopName = reading.shopName ?? purchase.shopName;
    const paid = reading.hasAgreedTotal ? findPaidPrices(recognition) : undefined;
    const currency = paid ? readSlipCurrency(recognition) : "";
    const id = createPrefixedId("ai-receipt-line");
    const items = reading.items.map((line) => {
      const known = descriptionMemory[descriptionMemoryKey(shopName, line.line.description)];
      return toItem(line, `${id}:${line.lineIndex}`, known ?? line.food, paid?.get(line.lineIndex));
    });
    const review = withoutAbsent<DriveReceiptReview>({
      rawText: recognition.rawText,
      workingText: recognition.rawText,
      issues: [],
      currency,
      shopName,
      purchaseDateTime,
      confirmedAt: new Date().toISOString(),
    });
    const after: AutomaticShoppingTrip = {
      ...before,
      ...(currency && { currency }),
      items,
      captures: before.captures.map((capture) =>
        capture.purpose === "receipt" ? { ...capture, state: "done" as const } : capture,
      ),
      driveReceiptReview: review,
    };
    return {
      trip: after,
      purchase: {
        ...purchase,
        ...(shopName && { shopName }),
        ...(purchaseDateTime && { purchaseDateTime: new Date(purchaseDateTime).toISOString() }),
        items: items.map((item) => toTripItem(item, after.createdAt)),
        tillSlips: [describeSlip(after, recognition)],
      },
    };
  });
  if (!isTaken) return;
  const pantries = readPantryProfiles().value;
  const isThere = pantries.some(({ id }) => id === trip.pantryId);
  const pantryId = isThere ? trip.pantryId : resolveDefaultStockPantryId(pantries);
  const choices = reading.items.flatMap((line, at): (readonly [string, SlipItemChoice])[] => {
    const item = trip.items[at]!;
    const { ingredientId = "" } = item;
    const { amount, isUnsureTogether } = line;
    // A single reader has nobody who objects, so the line's own words have to name the food.
    const isRemembered = ingredientId !== "" && ingredientId !== line.food?.ingredientId;
    const isSure = isRemembered || reading.isIndependent || findFoodOfLine(line.line.description) === ingredientId;
    return ingredientId && amount && isSure && !isUnsureTogether
      ? [[item.id, { ingredientId, pantryId, ...amount }]]
      : [];
  });
  stockClearItems(tripId, choices);
}

function toItem(
  { line, lineIndex, amount, hasPrice }: AutomaticReceiptLineResult,
  id: string,
  food: AutomaticReceiptLineResult["food"],
  paid: number | undefined,
): AutomaticReceiptItem {
  return withoutAbsent<AutomaticReceiptItem>({
    id,
    lineIndex,
    description: line.description || line.rawText,
    ingredientId: food?.ingredientId,
    ingredientName: food?.ingredientName,
    packageCount: amount?.packageCount ?? line.packageCount,
    lineTotal: hasPrice ? (paid ?? line.lineTotal) : undefined,
    inventoryClass: findSupplyKind(line.description),
    state: "waiting",
    captureIds: [],
    original: withoutAbsent<AutomaticReceiptItem["original"]>({
      packageQuantity: amount?.size,
      packageUnit: amount?.unit,
      variableWeight: line.variableWeight || undefined,
    }),
  });
}
