import { type DeviceProfile, readDeviceProfile, updateDeviceProfile } from "../../device/deviceProfile";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { withStoredData } from "../../storage/withStoredData";
import type { HouseholdName } from "../service/protocol";
import { readSyncClientState, writeSyncClientState } from "./clientState";
import { askForFirstDownload } from "./firstDownload";
import { isSharingKitchen, readLink } from "./link";
import { noteSharedChanges } from "./noteChanges";
import { readPendingHouseholdSetup } from "./recoveryMarkers";
import { getProvendiHouseholdTransport, withSyncEngineLock } from "./syncEngine";
import type { FinishedSetup, HouseholdTransport, SetupAction } from "./transport";

/** Makes a household with this device as its home base. */
export function createProvendiHousehold(householdName?: string): Promise<HouseholdName> {
  return joinBy("create-household", (transport, device, at) =>
    transport.createHousehold({ householdName: householdName ?? `${device.displayName} Household`, device, at }),
  );
}

/**
 * The household's kitchen will take the place of this device's own: its user has agreed to that. The invitation may have
 * a name for this device.
 */
export function joinProvendiHousehold(pairingCode: string, displayName?: string): Promise<HouseholdName> {
  return joinBy(
    "join-household",
    (transport, device, at) => transport.joinHousehold({ pairingCode, device, at }),
    displayName,
  );
}

/** Ends a creation or a join that was cut off. Says whether there was one. */
export function recoverPendingProvendiHouseholdSetup(): Promise<boolean> {
  return withSyncEngineLock(async () => {
    const transport = getProvendiHouseholdTransport();
    const { deviceId } = readDeviceProfile();
    const sent = readPendingHouseholdSetup()?.device;
    const setup = await transport.recoverPendingHouseholdSetup?.({ deviceId });
    // Whether its user has agreed isn't known any more: they are asked before the first exchange.
    const isAgreed = setup?.action === "create-household";
    if (setup) await saveMembership(transport, setup, deviceId, isAgreed, sent?.displayName);
    return setup !== undefined;
  });
}

const ROLES = { "create-household": "home-base", "join-household": "full" } as const;

function joinBy(
  action: SetupAction,
  ask: (transport: HouseholdTransport, device: DeviceProfile, at: string) => Promise<HouseholdName>,
  displayName?: string,
): Promise<HouseholdName> {
  return withSyncEngineLock(async () => {
    if (readDeviceProfile().linkedHouseholdId) {
      throw new Error("This device already belongs to a household. Its connection was kept unchanged.");
    }
    // In its turn, so that a name which is just being saved comes along.
    const profile = await withStoredData(() => readDeviceProfile());
    const transport = getProvendiHouseholdTransport();
    const at = new Date().toISOString();
    const device: DeviceProfile = {
      ...profile,
      displayName: displayName || profile.displayName,
      deploymentMode: "household",
      role: ROLES[action],
      updatedAt: at,
    };
    const household = await ask(transport, device, at);
    try {
      await saveMembership(transport, { action, ...household }, profile.deviceId, true, displayName);
    } catch (error) {
      // A service that can repeat its answer is asked again later.
      if (!transport.recoverPendingHouseholdSetup) await undo(transport, action, household, profile.deviceId);
      throw error;
    }
    return household;
  });
}

/** Notes the household in one task, so that a sudden end of the browser leaves all of it or nothing. */
function saveMembership(
  transport: HouseholdTransport,
  { action, householdId, householdName }: FinishedSetup,
  deviceId: string,
  isAgreed: boolean,
  /** What the household calls the device. A refused one keeps its own name. */
  displayName?: string,
): Promise<void> {
  noteSharedChanges();
  return withStoredData(() => {
    const before = getDeviceStore()?.hold([
      STORAGE_KEYS.deviceProfile,
      STORAGE_KEYS.syncClientState,
      STORAGE_KEYS.householdJoinBackup,
    ]);
    const now = new Date().toISOString();
    try {
      updateDeviceProfile({
        deploymentMode: "household",
        role: ROLES[action],
        linkedHouseholdId: householdId,
        ...(displayName && { displayName }),
      });
      if (readSyncClientState()?.householdId !== householdId) {
        writeSyncClientState({
          schemaVersion: 1,
          transport: transport.kind,
          householdId,
          householdName,
          lastHouseholdRevision: 0,
          connectionState: "syncing",
          ...(isAgreed && { agreedAt: now }),
        });
        if (isAgreed && action === "join-household") askForFirstDownload();
      }
      transport.finalizeHouseholdSetup?.({ action, householdId, deviceId });
    } catch (error) {
      before?.putBack();
      throw error;
    }
  });
}

/** For a device that joined without having been asked whether its kitchen may be replaced. */
export function agreeToSharedKitchen(): Promise<void> {
  return withStoredData(() => {
    const link = readLink();
    if (!link || isSharingKitchen(link)) return;
    askForFirstDownload();
    writeSyncClientState({ ...link, agreedAt: new Date().toISOString(), lastError: undefined });
  });
}

async function undo(
  transport: HouseholdTransport,
  action: SetupAction,
  { householdId }: HouseholdName,
  deviceId: string,
): Promise<void> {
  const at = new Date().toISOString();
  if (action === "create-household") await transport.deleteHousehold({ householdId, deviceId, at });
  else await transport.revokeDevice({ householdId, requestingDeviceId: deviceId, targetDeviceId: deviceId, at });
}
