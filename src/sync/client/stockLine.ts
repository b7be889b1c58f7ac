import { compareStockPlaces, type StockPlace } from "../../stock/replayOrder";
import { STOCK_KEYS } from "../../stock/stockLedger";
import { buildSyncRecordKey } from "../service/recordKeys";
import { noteInOutbox, type RecordChange } from "./noteChanges";
import { readRecordIndex } from "./recordIndex";
import { readSyncOutbox, type SyncOutbox, type WaitingChange } from "./waitingChanges";

// A household replays its stock in the order in which it came. So a kitchen that is new to it comes in the order that
// counted until now, or it would have other amounts there.

export const isStock = ({ key }: { readonly key: string }) => STOCK_KEYS.includes(key);

/** What the household lacks of the stock, first what counts first. */
export function lineUpStock(changes: readonly RecordChange[]): readonly RecordChange[] {
  // The list of what waits has it in its order already.
  if (changes.every(isWaiting)) return [];
  return changes.toSorted((a, b) => compareStockPlaces(a.next as StockPlace, b.next as StockPlace));
}

/** Lets the stock of a kitchen go out in its order. What changes meanwhile follows behind. */
export function createStockLine() {
  const called = new Set<string>();
  const isHeldBack = ({ storageKey, recordKey }: WaitingChange) =>
    isStock({ key: storageKey }) && !called.has(recordKey);
  return {
    isHeldBack,
    /** The list of what waits with these changes, whose turn has come. */
    call(changes: readonly RecordChange[]): SyncOutbox {
      const stock = new Set(changes.filter(({ store }) => isStock(store)).map(keyOf));
      for (const recordKey of stock) called.add(recordKey);
      const outbox = readSyncOutbox();
      const later = outbox.changes.filter(isHeldBack);
      const others = outbox.changes.filter((change) => !stock.has(change.recordKey) && !isHeldBack(change));
      const noted = noteInOutbox({ ...outbox, changes: others }, readRecordIndex(), changes);
      return { ...noted, changes: [...noted.changes, ...later] };
    },
  };
}

export const keyOf = ({ store, record, recordId }: RecordChange) =>
  buildSyncRecordKey(store.domain, record.recordType, recordId);

export function isWaiting(change: RecordChange): boolean {
  const recordKey = keyOf(change);
  return readSyncOutbox().changes.some((one) => one.recordKey === recordKey);
}
