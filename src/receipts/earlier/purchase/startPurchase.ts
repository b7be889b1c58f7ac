import { createPrefixedId } from "../../../base/ids";
import { viewStockItems } from "../../../pantry/itemViews";
import { readPantryState } from "../../../pantry/pantryState";
import { readActiveShopId, readSavedShops } from "../../../shopping/savedShops";
import { readShoppingItems, shoppingList } from "../../../shopping/shoppingList";
import { readShoppingHistory } from "../../../shopping/shoppingTrips";
import type { ShoppingTrip } from "../../../shopping/tripRecords";
import { STORAGE_KEYS } from "../../../storage/keys";
import { writePlanned } from "../../../storage/plannedWrite";
import type { ConfirmedSlip } from "../attachSlip";
import { buildTrip } from "./finishPurchase";
import { findItsRows, listWeighedPlaces } from "./nextStep";
import { PURCHASE_KEY, planPurchaseWrite, readUnfinishedPurchase } from "./unfinishedPurchase";

// A purchase that begins with its slip. Until that is confirmed, the list knows nothing of it.

/** Notes what is ticked, and throws the sentence that says why it can't be bought. Called within `withStoredData`. */
export function startPurchase(): void {
  writePlanned([PURCHASE_KEY, shoppingList.key, STORAGE_KEYS.activeShopId], () => {
    const shoppingItemIds = readShoppingItems()
      .value.filter(({ checked }) => checked)
      .map(({ id }) => id);
    const { value: shopId } = readActiveShopId();
    if (shoppingItemIds.length === 0) {
      throw new Error("Check at least one Shopping item before selecting Purchased.");
    }
    if (!readSavedShops().value.some(({ id }) => id === shopId)) {
      throw new Error("Select a Shop before starting the purchase.");
    }
    const purchase = {
      schemaVersion: 1,
      shopId,
      shoppingItemIds,
      startedAt: new Date().toISOString(),
      operationId: createPrefixedId("shopping-purchase"),
    } as const;
    return { writes: [planPurchaseWrite(purchase)] };
  });
}

export interface PurchasePreview {
  readonly trip: ShoppingTrip;
  /** The places of what a shop weighs. */
  readonly weighed: readonly number[];
}

/** The trip that the purchase will be, as long as all its rows are on the list. */
export function previewPurchase(): PurchasePreview | undefined {
  const purchase = readUnfinishedPurchase();
  const rows = purchase ? findItsRows(purchase, readShoppingItems().value) : [];
  if (!purchase || purchase.confirmedTillSlip || rows.length < purchase.shoppingItemIds.length) return undefined;
  const pantryItems = viewStockItems(readPantryState().value);
  const around = { trips: readShoppingHistory().value, shops: readSavedShops().value, pantryItems };
  return {
    trip: buildTrip(purchase, rows, new Map(), around, purchase.startedAt),
    weighed: listWeighedPlaces(rows, pantryItems),
  };
}

/** Gives the purchase its slip: from here on it goes on by itself. Called within `withStoredData`. */
export function planPurchaseSlip(slip: ConfirmedSlip) {
  const purchase = readUnfinishedPurchase();
  if (!purchase || !previewPurchase()) {
    throw new Error(
      "The saved Android purchase no longer matches the active Shopping list. Return to the list and start Purchased again; no purchase was recorded.",
    );
  }
  return planPurchaseWrite({ ...purchase, confirmedTillSlip: slip });
}

/** Forgets a purchase whose slip nobody has confirmed. Called within `withStoredData`. */
export function cancelPurchase(): void {
  writePlanned([PURCHASE_KEY], () => ({
    writes: readUnfinishedPurchase()?.confirmedTillSlip ? [] : [planPurchaseWrite()],
  }));
}
