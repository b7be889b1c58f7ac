import { readDeviceProfile } from "../../device/deviceProfile";
import { readSyncClientState, type SyncClientState } from "./clientState";

/** This device's link, when it belongs to a household. */
export function readLink(): SyncClientState | undefined {
  const state = readSyncClientState();
  return state && state.householdId === readDeviceProfile().linkedHouseholdId ? state : undefined;
}

/** Whether the household's kitchen and this device's are one. Devices that joined with an earlier release are asked first. */
export function isSharingKitchen(link = readLink()): boolean {
  return link !== undefined && (link.agreedAt !== undefined || readDeviceProfile().role === "home-base");
}
