import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";

/** Whether what changes here goes to others, too. A link that can't be read counts. */
export function isInHousehold(): boolean {
  return getDeviceStore()?.getItem(STORAGE_KEYS.syncClientState) != null;
}
