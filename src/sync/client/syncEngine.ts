import { isQuotaError } from "../../base/errors";
import { readDeviceProfile } from "../../device/deviceProfile";
import { SYNC_ENGINE_LOCK, withNamedLock } from "../../storage/locks";
import { hasErrorCode } from "../service/protocol";
import { type ConnectionState, readSyncClientState } from "./clientState";
import { createHttpHouseholdTransport } from "./httpTransport";
import { getLocalProvendiHouseholdTransport } from "./localTransport";
import type { HouseholdTransport } from "./transport";

/** The way to the household's service that this device uses now. */
export function getProvendiHouseholdTransport(): HouseholdTransport {
  const { syncTransport, syncServiceUrl } = readDeviceProfile();
  const kind = readSyncClientState()?.transport ?? syncTransport;
  return kind === "http-service" ? createHttpHouseholdTransport(syncServiceUrl) : getLocalProvendiHouseholdTransport();
}

/** What changes this device's link, or exchanges records over it, is done by one window at a time. */
export function withSyncEngineLock<Result>(operation: () => Promise<Result>): Promise<Result> {
  return withNamedLock(SYNC_ENGINE_LOCK, operation);
}

export function describeSyncError(error: unknown): string {
  if (isQuotaError(error)) return NO_ROOM;
  return error instanceof Error ? error.message : "Household synchronization could not complete.";
}

const NO_ROOM =
  "This device has no room left for what the household has changed. Nothing is lost. Delete recipes or lists that nobody needs any more, then sync again.";

export function connectionStateForError(error: unknown): ConnectionState {
  return hasErrorCode(error, "service-unavailable", "rate-limited") ? "offline" : "needs-attention";
}
