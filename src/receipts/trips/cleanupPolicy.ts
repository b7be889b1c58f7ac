import { isRecord } from "../../base/guards";
import { parseShoppingTripCleanupSettings, type ShoppingTripCleanupPolicy } from "../../shopping/tripCleanupPolicy";
import { STORAGE_KEYS } from "../../storage/keys";
import { readStoredValue } from "../../storage/storedValues";

export const NO_CLEANUP: ShoppingTripCleanupPolicy = { enabled: false, daysToKeep: null, maxCompletedTrips: null };

/** The household's policy as it is stored. Settings that can't be read are no reason to delete by others. */
export function readCleanupPolicy(): ShoppingTripCleanupPolicy {
  const { value, status } = readStoredValue<object>(STORAGE_KEYS.householdSettings, {}, { validate: isRecord });
  if (status === "malformed") {
    throw new Error("Shared cleanup settings could not be read safely. No trips were removed.");
  }
  const read = parseShoppingTripCleanupSettings(value);
  if (read.state === "invalid") throw new Error(read.error);
  return read.state === "valid" ? read.policy : NO_CLEANUP;
}
