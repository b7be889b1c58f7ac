import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { withStoredData } from "../../storage/withStoredData";

const SAVED_ACCOUNTS_KEY = STORAGE_KEYS.savedAiAccounts;

/** Pages can't see what the app's server keeps in this browser, so they remember whether there is anything. */
export function hasSavedAccounts(): boolean {
  return getDeviceStore()?.getItem(SAVED_ACCOUNTS_KEY) === "yes";
}

export async function noteSavedAccounts(areSaved: boolean): Promise<void> {
  const store = getDeviceStore();
  if (!store || areSaved === hasSavedAccounts()) return;
  const note = () => (areSaved ? store.setItem(SAVED_ACCOUNTS_KEY, "yes") : store.removeItem(SAVED_ACCOUNTS_KEY));
  await withStoredData(note).catch(() => undefined);
}
