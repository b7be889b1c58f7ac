import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";

/** Where Shop runs: the installed Android app can do more. */
export type ShoppingMode = "installed-android-shopping" | "desktop-planning";

const DISMISSED = "dismissed";

/** The key that remembers that somebody has put the notice away. */
export const shopWorkflowNoticeKey = (mode: ShoppingMode): string => STORAGE_KEYS.shopWorkflowNotice + mode;

export const isWorkflowNoticeDismissed = (mode: ShoppingMode): boolean =>
  getDeviceStore()?.getItem(shopWorkflowNoticeKey(mode)) === DISMISSED;

export function dismissWorkflowNotice(mode: ShoppingMode): void {
  getDeviceStore()?.setItem(shopWorkflowNoticeKey(mode), DISMISSED);
}
