import { toMinorUnits } from "../../base/currency";
import { findOwnCurrency, takeFirstCurrency } from "../../prices/ownCurrency";
import { readCapturePreferences, writeCapturePreferences } from "../../settings/capturePreferences";
import { readShoppingHistory } from "../../shopping/shoppingTrips";
import { purchaseList } from "../../stock/purchases/purchaseStore";
import { readAutomaticShopping } from "../tripStore";
import { correctTripPrices, type PriceCorrection } from "./correctPrices";
import { type TripLine, type ViewedTrip, viewTrip } from "./tripLines";

/** Why prices of a slip aren't in Price History: nobody wanted any, or nobody can tell which they are. */
type LeftOutCause = "off" | "currency" | "total" | "unread";

/** What is stocked of a slip without the price that stands on it. */
export interface LeftOutPrices {
  readonly cause: LeftOutCause;
  readonly lines: readonly TripLine[];
  /** What they seem to be in; empty where only the user knows. */
  readonly currency: string;
  readonly viewed: ViewedTrip;
}

/** The prices of a slip that were left out, as its end tells; nothing where all of them are recorded. */
export function findLeftOutPrices(tripId: string): LeftOutPrices | undefined {
  const task = readAutomaticShopping().value.trips.find(({ id }) => id === tripId);
  const trip = readShoppingHistory().value.find(({ id }) => id === tripId);
  const review = task?.driveReceiptReview;
  if (!trip || !review) return undefined;
  const viewed = viewTrip(trip, task, purchaseList.read().value);
  // What was free has no price to record.
  const lines = viewed.lines.filter(
    ({ stockedAt, paid, receiptItem }) => stockedAt && !paid && receiptItem && receiptItem.lineTotal !== 0,
  );
  if (lines.length === 0) return undefined;
  const { currency, unprovenCurrency } = review;
  const told = { lines, viewed, currency: currency || unprovenCurrency || findOwnCurrency() || "" };
  if (!currency) return { ...told, cause: unprovenCurrency === undefined ? "currency" : "total" };
  const printed = lines.filter(({ receiptItem }) => receiptItem?.lineTotal);
  return printed.length > 0 ? { ...told, cause: "off", lines: printed } : { ...told, cause: "unread" };
}

/** Records the prices of a slip that was finished without them. Called within `withStoredData`; answers how many. */
export function recordLeftOutPrices(tripId: string): number {
  const { lines = [], currency = "" } = findLeftOutPrices(tripId) ?? {};
  const corrections = lines.flatMap(({ id: lineId, paid: before, receiptItem }): PriceCorrection[] => {
    const { lineTotal = 0 } = receiptItem ?? {};
    return toMinorUnits(lineTotal, currency) ? [{ lineId, before, lineTotal, currency }] : [];
  });
  return recordSlipPrices(tripId, corrections);
}

/** Whoever records the prices of a finished slip wants those of the next ones, too. One that was emptied isn't counted. */
export function recordSlipPrices(tripId: string, corrections: readonly PriceCorrection[]): number {
  if (corrections.length > 0) correctTripPrices(tripId, corrections);
  takeFirstCurrency(corrections[0]?.currency ?? "");
  if (!areSlipPricesRecorded()) writeCapturePreferences({ pricing: true, shop: true, purchaseDate: true });
  return corrections.filter(({ lineTotal }) => lineTotal).length;
}

/** What can't be read begins anew with the next choice. */
export function areSlipPricesRecorded(): boolean {
  try {
    return readCapturePreferences().pricing;
  } catch {
    return false;
  }
}
