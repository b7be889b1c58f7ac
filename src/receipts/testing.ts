import { readShoppingHistory } from "../shopping/shoppingTrips";
import { MY_PANTRY_ID } from "../storage/keys";
import { writeStorageBatch } from "../storage/storedValues";
import { receiptCaptureIdOf } from "./receiptGuard";
import type { AutomaticShoppingTrip } from "./receiptRecords";
import { applySlipText, confirmSlipPairs, startManualReceiptReview } from "./slips/typeSlip";
import { planTripWrite } from "./stockTrip";
import { planAutomaticShoppingWrite, readAutomaticShoppingStrict, withTrip } from "./tripStore";

/** A photographed slip that nobody has read yet. Its photos aren't there. */
export function keepSlip(id: string, createdAt = new Date().toISOString(), members?: Partial<AutomaticShoppingTrip>) {
  const capture = {
    id: receiptCaptureIdOf(id),
    purpose: "receipt",
    mediaId: `photos-${id}`,
    capturedAt: createdAt,
  } as const;
  const task: AutomaticShoppingTrip = {
    id,
    pantryId: MY_PANTRY_ID,
    currency: "NAD",
    createdAt,
    receiptCaptured: true,
    items: [],
    captures: [{ ...capture, state: "staged", pageCount: 1 }],
    ...members,
  };
  const purchaseOperationId = `operation-${id}`;
  const trip = {
    id,
    purchaseNumber: id,
    purchaseDateTime: createdAt,
    purchaseOperationId,
    automaticAiTrip: true,
    items: [],
  };
  writeStorageBatch([
    planAutomaticShoppingWrite(withTrip(readAutomaticShoppingStrict(), task)),
    planTripWrite(readShoppingHistory().value, trip),
  ]);
}

/** Somebody types a slip and confirms what it says. */
export function typeSlip(id: string, text: string, shopName = "Market", purchaseDateTime = ""): AutomaticShoppingTrip {
  startManualReceiptReview(id);
  const { items } = applySlipText(id, text, "");
  return confirmSlipPairs(id, items, { expectedWorkingText: text, currency: "NAD", shopName, purchaseDateTime });
}
