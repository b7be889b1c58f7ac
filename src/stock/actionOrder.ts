import type { KeyValueStore } from "../storage/deviceStore";

/** The highest order of a stock action that a writer of this counter has handed out on this device. */
export const STOCK_ACTION_ORDER_KEY = "provendi-ai.stock-action-order.v1";

/** The order of this device's next stock action: above the saved counter and above every record given. */
export function nextStockActionOrder(
  records: readonly { readonly localOrder?: number }[],
  store: Pick<KeyValueStore, "getItem"> | null,
): number {
  const saved = Number(store?.getItem(STOCK_ACTION_ORDER_KEY) ?? 0);
  const next = records.reduce((highest, { localOrder = 0 }) => Math.max(highest, localOrder), saved) + 1;
  if (!Number.isSafeInteger(saved) || saved < 0 || !Number.isSafeInteger(next)) {
    throw new Error("The saved stock action order could not be read safely. Stock was kept unchanged.");
  }
  return next;
}
