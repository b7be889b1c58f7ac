import { viewPantryItem } from "../pantry/itemViews";
import { changeMembers } from "../pantry/membership";
import { planPantryStateCommit, readStoredPantries } from "../pantry/pantryState";
import { withStock } from "../pantry/stateChanges";
import { readShoppingHistory } from "../shopping/shoppingTrips";
import type { ShoppingTrip } from "../shopping/tripRecords";
import { roundStockQuantity } from "../stock/lots";
import { purchaseLineIdOf } from "../stock/purchaseLots";
import type { StockTransaction } from "../stock/transactionRecord";
import { writePlanned } from "../storage/plannedWrite";
import { withStoredData } from "../storage/withStoredData";
import { descriptionMemoryKey, withoutDescription } from "./descriptionMemory";
import type { AutomaticReceiptItem, AutomaticShoppingTrip } from "./receiptRecords";
import { planTripWrite, TRIP_STOCK_KEYS } from "./stockTrip";
import {
  planAutomaticShoppingWrite,
  readAutomaticShoppingStrict,
  requireAutomaticTrip,
  TRIPS_KEY,
  withTrip,
} from "./tripStore";

/** Takes one purchase out of the stock again, and no other. Refuses once something of it was used. */
export function undoAutomaticShoppingItemWithLock(tripId: string, itemId: string): Promise<AutomaticShoppingTrip> {
  return withStoredData(() => writePlanned([...TRIP_STOCK_KEYS, TRIPS_KEY], () => planUndo(tripId, itemId)).trip);
}

function planUndo(tripId: string, itemId: string) {
  const tasks = readAutomaticShoppingStrict();
  const trip = requireAutomaticTrip(tasks, tripId);
  const at = trip.items.findIndex(({ id }) => id === itemId);
  const item = trip.items[at];
  if (item?.state !== "stocked") return { trip, writes: [] };
  const { value: history, status } = readShoppingHistory();
  const purchase = history.find(({ id }) => id === tripId);
  if (status === "malformed" || !purchase) {
    throw new Error("This shopping trip is unavailable. Nothing was undone.");
  }
  const stored = readStoredPantries();
  const { ingredientId = "", quantity = 0 } = item;
  const ingredient = viewPantryItem(stored.current.value, ingredientId);
  const lineId = purchaseLineIdOf(purchase.purchaseOperationId ?? tripId, at);
  // The oldest rows name their line by its place alone.
  const places = [tripId, purchase.purchaseOperationId ?? tripId].map((id) => `${id}:ai-lines:${at}:lot:`);
  const reverseTransactionIds = stored.stock.result.value.transactions
    .filter(
      ({ purchaseLineId, sourceId = "" }) =>
        purchaseLineId === lineId || places.some((place) => sourceId.startsWith(place)),
    )
    .map(({ transactionId }) => transactionId);
  if (!ingredient || reverseTransactionIds.length === 0) {
    throw new Error("This purchase's original saved input is unavailable. Its stock was kept.");
  }
  const left = { ...ingredient, quantity: roundStockQuantity(ingredient.quantity - quantity) };
  const after = withStock(stored.current.value, [left]);
  const wasOnlyMistaken =
    item.original.isNewFood === true &&
    left.quantity === 0 &&
    isAllReversed(stored.stock.result.value.transactions, left.id, reverseTransactionIds);
  const commit = planPantryStateCommit(
    wasOnlyMistaken ? changeMembers(after, trip.pantryId, (ids) => ids.filter((id) => id !== left.id)) : after,
    {
      kind: "manual-adjustment",
      sourceId: `${tripId}:undo:${itemId}`,
      note: "Undo automatic purchase; original receipt and price audit retained.",
      reverseTransactionIds,
    },
    stored,
  );
  const undone: AutomaticReceiptItem = { ...item, state: "undone" };
  const undoneTrip = { ...trip, items: trip.items.with(at, undone) };
  const known = withoutDescription(tasks, descriptionMemoryKey(purchase.shopName, item.description), ingredientId);
  return {
    trip: undoneTrip,
    writes: [
      ...commit.writes,
      planAutomaticShoppingWrite(withTrip(known, undoneTrip)),
      planTripWrite(history, withoutStock(purchase, at)),
    ],
  };
}

/** Whether nothing was ever done with a food but purchases that are undone. */
function isAllReversed(
  transactions: readonly StockTransaction[],
  ingredientId: string,
  reversed: readonly string[],
): boolean {
  const own = transactions.filter((one) => one.ingredientId === ingredientId);
  const gone = new Set([...reversed, ...own.flatMap(({ reverseTransactionIds = [] }) => reverseTransactionIds)]);
  return own.every(({ transactionId, reverseTransactionIds }) => reverseTransactionIds || gone.has(transactionId));
}

function withoutStock(purchase: ShoppingTrip, itemIndex: number): ShoppingTrip {
  const items = purchase.items.map((item, at) => {
    if (at !== itemIndex) return item;
    const { automaticStockedAt: _time, ...open } = item;
    return open;
  });
  return { ...purchase, items, stockedToPantry: false, stockedDateTime: null };
}
