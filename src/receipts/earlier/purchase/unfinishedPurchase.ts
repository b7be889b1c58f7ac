import { fingerprintCanonicalValue } from "../../../base/fingerprint";
import { isFilledText, isListOf, isMoment, isRecord, isText, membersOf } from "../../../base/guards";
import type { ShoppingListItem } from "../../../shopping/shoppingRecords";
import { readShoppingHistory } from "../../../shopping/shoppingTrips";
import type { ShoppingTrip } from "../../../shopping/tripRecords";
import { STORAGE_KEYS } from "../../../storage/keys";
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

/** The list without the rows of a purchase that was stocked without a slip. What was changed since stays. */
export function planBasicPurchaseEnd(
  trip: ShoppingTrip,
  rows: readonly ShoppingListItem[],
): { readonly rows: readonly ShoppingListItem[]; readonly writes: readonly StorageBatchEntry[] } {
  const purchase = readUnfinishedPurchase();
  const isItsTrip = purchase && findItsTrip(purchase, readShoppingHistory().value)?.id === trip.id;
  if (!isItsTrip || purchase.confirmedTillSlip || !membersOf(trip).basicCompletion) return { rows, writes: [] };
  const left = rows.filter((row) => {
    const at = purchase.shoppingItemIds.indexOf(row.id);
    const item = trip.items[at];
    if (!row.checked || !item || (item.sourceShoppingItemId && item.sourceShoppingItemId !== row.id)) return true;
    const then = purchase.shoppingItemFingerprints?.[row.id] ?? item.sourceShoppingItemFingerprint;
    return fingerprintCanonicalValue(row) !== then;
  });
  return { rows: left.length === rows.length ? rows : left, writes: [planPurchaseWrite()] };
}
