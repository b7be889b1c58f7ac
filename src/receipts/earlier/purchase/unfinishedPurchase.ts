import { fingerprintCanonicalValue } from "../../../base/fingerprint";
import { isFilledText, isListOf, isMoment, isRecord, isText, membersOf, type PlainRecord } from "../../../base/guards";
import { resolveConnectedMilIngredientId } from "../../../catalogue/catalogueData";
import { planShoppingListWrite, readShoppingItems, shoppingList } from "../../../shopping/shoppingList";
import type { ShoppingListItem } from "../../../shopping/shoppingRecords";
import { getNeed, shoppingItemSources } from "../../../shopping/shoppingSources";
import { readShoppingHistory, tripList } from "../../../shopping/shoppingTrips";
import type { ShoppingTrip, ShoppingTripItem } from "../../../shopping/tripRecords";
import { STORAGE_KEYS } from "../../../storage/keys";
import { writePlanned } from "../../../storage/plannedWrite";
import { readStoredValue, type StorageBatchEntry } from "../../../storage/storedValues";
import type { ConfirmedSlip } from "../attachSlip";

export const PURCHASE_KEY = STORAGE_KEYS.pendingShoppingPurchase;

/** A purchase that an earlier version of the installed app had begun on this device. */
export interface UnfinishedPurchase {
  readonly schemaVersion: 1;
  readonly shopId: string;
  /** The rows that were bought, in the order of the list. */
  readonly shoppingItemIds: readonly string[];
  readonly shoppingItemFingerprints?: Readonly<Record<string, string>>;
  readonly startedAt: string;
  /** The trip saved for it has the same. */
  readonly operationId?: string;
  readonly confirmedTillSlip?: ConfirmedSlip;
  readonly committedSessionId?: string;
}

const MOST_ROWS = 1000;

function isUnfinishedPurchase(value: unknown): value is UnfinishedPurchase {
  if (!isRecord(value) || value.schemaVersion !== 1) return false;
  const { shopId, shoppingItemIds, startedAt, operationId, committedSessionId, confirmedTillSlip: slip } = value;
  return (
    isFilledText(shopId) &&
    isListOf(shoppingItemIds, isFilledText) &&
    shoppingItemIds.length > 0 &&
    shoppingItemIds.length <= MOST_ROWS &&
    isMoment(startedAt) &&
    [operationId, committedSessionId].every((id) => id === undefined || isFilledText(id)) &&
    (slip === undefined || (isRecord(slip) && isText(slip.id) && Array.isArray(slip.lines)))
  );
}

export function readUnfinishedPurchase(): UnfinishedPurchase | undefined {
  const { value } = readStoredValue<unknown>(PURCHASE_KEY, undefined);
  if (value === lastRead.value) return lastRead.purchase;
  const purchase = isUnfinishedPurchase(value) ? value : undefined;
  lastRead = { value, purchase };
  return purchase;
}

/** The same record for the same stored value. */
let lastRead: { readonly value: unknown; readonly purchase: UnfinishedPurchase | undefined } = {
  value: undefined,
  purchase: undefined,
};

/** Ends the record in the batch that needs it no more. An empty list stands for none. */
export const planPurchaseWrite = (purchase?: UnfinishedPurchase): StorageBatchEntry => ({
  key: PURCHASE_KEY,
  serializedValue: JSON.stringify(purchase ?? []),
});

export function findItsTrip(
  { operationId, committedSessionId }: UnfinishedPurchase,
  trips: readonly ShoppingTrip[],
): ShoppingTrip | undefined {
  return (
    trips.find(({ purchaseOperationId }) => operationId && purchaseOperationId === operationId) ??
    trips.find(({ id }) => id === committedSessionId)
  );
}

const DAY_MS = 24 * 60 * 60_000;

/** Without a slip it is forgotten after a day, unless it was stocked without one. */
export function isForgotten(purchase: UnfinishedPurchase, trips: readonly ShoppingTrip[], now: number): boolean {
  const age = now - Date.parse(purchase.startedAt);
  if (purchase.confirmedTillSlip || (age >= 0 && age <= DAY_MS)) return false;
  return !membersOf(findItsTrip(purchase, trips)).basicCompletion;
}

/** Ends the purchase of a trip that is stocked without a slip: its rows leave the list, but for those changed since. */
export function planBasicPurchaseEnd(trip: ShoppingTrip): readonly StorageBatchEntry[] {
  const purchase = readUnfinishedPurchase();
  const list = readShoppingItems();
  const isItsTrip = purchase && findItsTrip(purchase, readShoppingHistory().value)?.id === trip.id;
  const isBasic = !purchase?.confirmedTillSlip && membersOf(trip).basicCompletion;
  if (!isItsTrip || !isBasic || list.status === "malformed") return [];
  const left = list.value.filter((row) => {
    const item = trip.items[purchase.shoppingItemIds.indexOf(row.id)];
    if (!row.checked || !item || (item.sourceShoppingItemId && item.sourceShoppingItemId !== row.id)) return true;
    const now = fingerprintCanonicalValue(row);
    const then = purchase.shoppingItemFingerprints?.[row.id];
    return then ? now !== then : now !== item.sourceShoppingItemFingerprint && !isSameWish(row, item);
  });
  const isShorter = left.length < list.value.length;
  return [planPurchaseWrite(), ...(isShorter ? [planShoppingListWrite(left)] : [])];
}

/** Whether a row that no recipe asks for still says what was bought for it. */
function isSameWish(row: ShoppingListItem, item: ShoppingTripItem): boolean {
  const { neededQuantity, neededUnit } = getNeed(row);
  const { sourceNote, recipeSources } = item as object as PlainRecord;
  const idOf = ({ ingredientId, capture }: PlainRecord) => {
    const id = ingredientId ?? membersOf(capture).matchedIngredientId;
    return isText(id) ? resolveConnectedMilIngredientId(id) : undefined;
  };
  const [wanted, bought] = [idOf(row as object as PlainRecord), idOf(item as object as PlainRecord)];
  const isAsked = [row.planningSources, item.planningSources, item.recipeReferences, recipeSources].some(
    (sources) => Array.isArray(sources) && sources.length > 0,
  );
  return (
    !isAsked &&
    shoppingItemSources(row).length === 0 &&
    (!wanted || !bought || wanted === bought) &&
    neededQuantity === item.neededQuantity &&
    isSameText(neededUnit, item.neededUnit ?? item.unit) &&
    isSameText(row.name, item.itemName) &&
    row.notes === (sourceNote ?? "")
  );
}

const isSameText = (a: string, b = "") => a.trim().toLowerCase() === b.trim().toLowerCase();

/** Ends a purchase that was stocked since, or that nobody went on with for a day. Called within `withStoredData`. */
export function endOldPurchase(now: number): void {
  writePlanned([PURCHASE_KEY, shoppingList.key, tripList.key], () => {
    const purchase = readUnfinishedPurchase();
    const { value: trips, status } = readShoppingHistory();
    if (!purchase || status === "malformed") return { writes: [] };
    if (isForgotten(purchase, trips, now)) return { writes: [planPurchaseWrite()] };
    const trip = findItsTrip(purchase, trips);
    return { writes: trip?.stockedToPantry ? planBasicPurchaseEnd(trip) : [] };
  });
}
