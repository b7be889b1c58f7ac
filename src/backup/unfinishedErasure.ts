import type { KeptValue } from "../shell/kept";
import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";

/** Whether the browser has ended while this device was being erased. */
export const isErasureUnfinished = () => getDeviceStore()?.getItem(STORAGE_KEYS.unfinishedErase) != null;

/** Why it couldn't be finished at this start. */
export const erasureTrouble: KeptValue<string> = { initial: "" };
