import type { KeyValueStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";
import type { StockSources } from "./replay";

/** The order of this device's next stock action: above the saved counter, every stock row and every purchase. */
export function nextStockActionOrder(
  { transactions, purchases = [] }: StockSources,
  store: Pick<KeyValueStore, "getItem"> | null,
): number {
  const saved = Number(store?.getItem(STORAGE_KEYS.stockActionOrder) ?? 0);
  const highestOf = (records: readonly { readonly localOrder?: number }[]) =>
    records.reduce((highest, { localOrder = 0 }) => Math.max(highest, localOrder), saved);
  const next = Math.max(highestOf(transactions), highestOf(purchases)) + 1;
  if (!Number.isSafeInteger(saved) || saved < 0 || !Number.isSafeInteger(next)) {
    throw new Error("The saved stock action order could not be read safely. Stock was kept unchanged.");
  }
  return next;
}
