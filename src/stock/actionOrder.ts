import type { KeyValueStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";

/** The order of this device's next stock action: above the saved counter and above every record given. */
export function nextStockActionOrder(
  records: readonly { readonly localOrder?: number }[],
  store: Pick<KeyValueStore, "getItem"> | null,
): number {
  const saved = Number(store?.getItem(STORAGE_KEYS.stockActionOrder) ?? 0);
  const next = records.reduce((highest, { localOrder = 0 }) => Math.max(highest, localOrder), saved) + 1;
  if (!Number.isSafeInteger(saved) || saved < 0 || !Number.isSafeInteger(next)) {
    throw new Error("The saved stock action order could not be read safely. Stock was kept unchanged.");
  }
  return next;
}
