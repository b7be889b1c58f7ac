import { readDeviceProfile, updateDeviceProfile } from "../../device/deviceProfile";
import { STORAGE_KEYS } from "../../storage/keys";
import { removeStoredValue, writeStoredValue } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { hasErrorCode, isGoneFromHousehold } from "../service/protocol";
import { clearSyncClientState, readSyncClientState } from "./clientState";
import { clearSyncConflicts } from "./conflicts";
import {
  clearSyncServiceCredentials,
  forgetUntoldDeparture,
  readSyncServiceCredentials,
  readUntoldDepartures,
  type SyncServiceCredentials,
} from "./credentials";
import { forgetSetAsideKitchen, isFirstDownloadOpen, prepareKitchenReturn } from "./firstDownload";
import { syncBeforeSleep } from "./householdSync";
import { clearRecordIndex } from "./recordIndex";
import { removeByCredentials } from "./recoverableRemoval";
import { clearRecoveryMarkers } from "./recoveryMarkers";
import { hasChangesToSend } from "./sendChanges";
import { getProvendiHouseholdTransport, withSyncEngineLock } from "./syncEngine";
import { clearSyncOutbox } from "./waitingChanges";

/** What the household's service said to a device that left. */
type RemoteRevocation = "confirmed" | "unconfirmed" | "already-revoked";

export interface Departure {
  readonly remoteRevocation: RemoteRevocation;
  /** It was the household's only device. */
  readonly householdDeleted: boolean;
}

interface LeavingOptions {
  /** Leaves although the service can't be reached. The device may then stay in the household's list. */
  readonly withoutService?: boolean;
  /** Without it, the last device of a household can't leave it. */
  readonly deleteHouseholdIfSole?: boolean;
}

/** The service didn't answer, so nothing has changed. The user may leave without it. */
export class UnconfirmedDepartureError extends Error {}

/** What it asks them. */
export const LEAVING_ALONE = {
  title: "Unlink Without the Household Service?",
  message:
    "The household's server doesn't answer. Try again once it does. If it is gone for good, this device can leave by itself: everything on it stays, but it may remain in the household's list.",
  confirmLabel: "Unlink anyway",
};

const UNCONFIRMED =
  "Provendi could not confirm that this device was removed. It remains linked so its household access is not lost. Reconnect and try again.";
const LAST_DEVICE =
  "This is the household's last linked device. Pair another device first, or use Delete household instead of Unlink.";

/** Takes this device out of its household. What it holds stays on it. */
export async function unlinkProvendiHousehold(options: LeavingOptions = {}): Promise<Departure> {
  // What waits to be shared would be lost when this device joins a household again.
  if (!options.withoutService && hasChangesToSend()) await syncBeforeSleep().catch(() => undefined);
  return withSyncEngineLock(async () => {
    const departure = await tellService(options);
    await clearHouseholdLink(departure);
    return departure;
  });
}

/** Only the home base may. What the devices hold stays on them. */
export function deleteProvendiHousehold(): Promise<void> {
  return withSyncEngineLock(async () => {
    const state = readSyncClientState();
    if (!state) throw new Error("This device is not linked.");
    const { householdId } = state;
    const { deviceId } = readDeviceProfile();
    try {
      await getProvendiHouseholdTransport().deleteHousehold({ householdId, deviceId, at: new Date().toISOString() });
    } catch (error) {
      if (!isGoneFromHousehold(error)) throw error;
    }
    await clearHouseholdLink();
  });
}

/**
 * For a restored backup, which takes the link away. Called before it is written; what it answers is called after. So a
 * restore that fails doesn't cost the membership, and one that succeeds leaves no device behind in the list.
 */
export function prepareHouseholdDeparture(): () => Promise<Departure> {
  const state = readSyncClientState();
  const credentials = readSyncServiceCredentials();
  const transport = getProvendiHouseholdTransport();
  const { deviceId } = readDeviceProfile();
  return async () => {
    if (!state) return NOT_LINKED;
    const { householdId } = state;
    if (credentials) return tellDeparture(credentials);
    const device = { householdId, requestingDeviceId: deviceId, targetDeviceId: deviceId, deleteHouseholdIfSole: true };
    try {
      const { householdDeleted } = await transport.revokeDevice({ ...device, at: new Date().toISOString() });
      return { remoteRevocation: "confirmed", householdDeleted };
    } catch (error) {
      return isGoneFromHousehold(error) ? NOT_LINKED : UNTOLD;
    }
  };
}

/**
 * For a device whose link is gone already, by the credentials that it held. They stay noted as `untoldDeparture` until the
 * household has answered.
 */
export async function tellDeparture(credentials: SyncServiceCredentials): Promise<Departure> {
  let departure = NOT_LINKED;
  try {
    const householdDeleted = await removeByCredentials(credentials, new Date().toISOString());
    departure = { remoteRevocation: "confirmed", householdDeleted };
  } catch (error) {
    if (!isGoneFromHousehold(error)) return UNTOLD;
  }
  await withStoredData(() => forgetUntoldDeparture(credentials));
  return departure;
}

const NOT_LINKED: Departure = { remoteRevocation: "already-revoked", householdDeleted: false };
const UNTOLD: Departure = { remoteRevocation: "unconfirmed", householdDeleted: false };

async function tellService({ withoutService, deleteHouseholdIfSole }: LeavingOptions): Promise<Departure> {
  const state = readSyncClientState();
  if (!state) return NOT_LINKED;
  if (withoutService) return UNTOLD;
  const { deviceId } = readDeviceProfile();
  try {
    const { householdDeleted } = await getProvendiHouseholdTransport().revokeDevice({
      householdId: state.householdId,
      requestingDeviceId: deviceId,
      targetDeviceId: deviceId,
      deleteHouseholdIfSole,
      at: new Date().toISOString(),
    });
    return { remoteRevocation: "confirmed", householdDeleted };
  } catch (error) {
    if (isGoneFromHousehold(error)) return NOT_LINKED;
    if (hasErrorCode(error, "unconfirmed-removal")) return UNTOLD;
    if (hasErrorCode(error, "forbidden")) throw new Error(LAST_DEVICE, { cause: error });
    throw new UnconfirmedDepartureError(UNCONFIRMED, { cause: error });
  }
}

/** In one task: the device belongs to nobody, and nothing is left to finish. Its own kitchen is back if it was set aside. */
async function clearHouseholdLink({ remoteRevocation }: Partial<Departure> = {}): Promise<void> {
  const mayHaveCopy = isFirstDownloadOpen();
  const giveKitchenBack = await prepareKitchenReturn();
  await withStoredData(() => {
    giveKitchenBack();
    const credentials = readSyncServiceCredentials();
    if (remoteRevocation === "unconfirmed" && credentials) {
      writeStoredValue(STORAGE_KEYS.untoldDeparture, [...readUntoldDepartures(), credentials]);
    }
    updateDeviceProfile({ deploymentMode: "standalone", linkedHouseholdId: undefined });
    clearSyncClientState();
    clearSyncConflicts();
    clearSyncOutbox();
    clearRecordIndex();
    removeStoredValue(STORAGE_KEYS.syncSpareRoom);
    clearSyncServiceCredentials();
    clearRecoveryMarkers();
  });
  if (!mayHaveCopy) return;
  await forgetSetAsideKitchen().catch((error) => {
    console.error("[Provendi] The copy of this device's kitchen could not be removed.", error);
  });
}
