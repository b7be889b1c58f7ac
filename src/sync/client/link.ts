import { readDeviceProfile } from "../../device/deviceProfile";
import { readSyncClientState, type SyncClientState } from "./clientState";
import { readSyncServiceCredentials } from "./credentials";

/** This device's link, when it belongs to a household. */
export function readLink(): SyncClientState | undefined {
  const state = readSyncClientState();
  return state && state.householdId === readDeviceProfile().linkedHouseholdId ? state : undefined;
}

/** The household has taken this device out, or it has lost what it speaks with. Only a new code helps. */
export function isLockedOut({ transport, householdId }: SyncClientState): boolean {
  return transport === "http-service" && readSyncServiceCredentials()?.householdId !== householdId;
}

/** Whether the household's kitchen and this device's are one. Devices that joined with an earlier release are asked first. */
export function isSharingKitchen(link = readLink()): boolean {
  return link !== undefined && (link.agreedAt !== undefined || readDeviceProfile().role === "home-base");
}
