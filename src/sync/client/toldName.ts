import { changeSyncClientState, readSyncClientState } from "./clientState";
import type { SyncSession } from "./session";

/** Tells the household what this device is called, if it hasn't heard of that yet. */
export async function tellDeviceName({
  transport,
  householdId,
  deviceId,
}: Pick<SyncSession, "transport" | "householdId" | "deviceId">): Promise<void> {
  const { untoldName } = readSyncClientState() ?? {};
  if (!untoldName) return;
  await transport.renameDevice({ householdId, deviceId, displayName: untoldName });
  // It may have got another one meanwhile.
  if (readSyncClientState()?.untoldName === untoldName) {
    await changeSyncClientState(householdId, { untoldName: undefined });
  }
}
