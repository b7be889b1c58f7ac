import { isRecord, isText } from "../../base/guards";
import { collapseSpaces } from "../../base/text";
import type { DeviceProfile } from "../../device/deviceProfile";
import { encryptSecret } from "../../storage/secrets";
import { withStoredData } from "../../storage/withStoredData";
import { NATIVE_CONNECTION_VERSION, type PairingBinding } from "../service/nativeConnection";
import { cleanPairingCode } from "../service/pairingCode";
import { hasErrorCode, isGoneFromHousehold } from "../service/protocol";
import {
  clearSyncServiceCredentials,
  openToken,
  readSyncServiceCredentials,
  type SyncServiceCredentials,
  saveSyncServiceCredentials,
} from "./credentials";
import { askService, fail, requireRecord } from "./householdRequests";
import {
  createUrlSafeToken,
  discardSetup,
  type PendingHouseholdSetup,
  readPendingHouseholdSetup,
  writeBeforeRequest,
  writeSetup,
} from "./recoveryMarkers";
import type { FinishedSetup, SetupAction } from "./transport";

interface SetupRequest {
  readonly action: SetupAction;
  readonly serviceUrl: string;
  readonly device: DeviceProfile;
  readonly householdName?: string;
  readonly pairingCode?: string;
  readonly nativeConnection?: PairingBinding | undefined;
  readonly at: string;
}

const OTHER_FIRST: Readonly<Record<SetupAction, string>> = {
  "create-household": "An interrupted household join must be finalized before a new household can be created.",
  "join-household":
    "An interrupted household creation must be finalized before this device can join another household.",
};

/** Creates or joins a household, or first ends what was cut off before. */
export async function setUpHousehold(request: SetupRequest): Promise<FinishedSetup> {
  const resumed = await resumeSetup(request.device.deviceId);
  if (resumed)
    return resumed.action === request.action ? resumed : fail("invalid-request", OTHER_FIRST[request.action]);
  await requireCapability(request.serviceUrl, "recoverableSetupVersion", OLD_SERVICE);
  if (request.nativeConnection) {
    const sentence = "Update Windows Provendi before connecting this phone automatically.";
    await requireCapability(request.serviceUrl, "nativeConnectionVersion", sentence, NATIVE_CONNECTION_VERSION);
  }
  const setup = await beginSetup(request);
  try {
    return await runSetup(setup);
  } catch (error) {
    if (isDefinitiveRefusal(error)) await giveUp(setup);
    throw error;
  }
}

/** Nothing came of a set-up that the service has refused for good. */
export async function resumeSetup(deviceId: string): Promise<FinishedSetup | undefined> {
  const setup = readPendingHouseholdSetup();
  if (!setup) return undefined;
  if (setup.device.deviceId !== deviceId) {
    const sentence =
      "A household connection for another device is still being recovered. Provendi left it untouched to avoid losing that device's access.";
    fail("invalid-request", sentence);
  }
  try {
    return await runSetup(setup);
  } catch (error) {
    if (!isDefinitiveRefusal(error)) throw error;
    await giveUp(setup);
    return undefined;
  }
}

function giveUp(setup: PendingHouseholdSetup): Promise<void> {
  return withStoredData(() => {
    discardSetup(setup);
    if (readSyncServiceCredentials()?.accessToken === setup.accessToken) clearSyncServiceCredentials();
  });
}

/** Has to be called with what the device notes of its household, in one task. */
export function finalizeSetup({
  action,
  householdId,
  deviceId,
}: Omit<FinishedSetup, "householdName"> & { deviceId: string }) {
  const setup = readPendingHouseholdSetup();
  if (!setup) return;
  const isSame =
    setup.state === "accepted" &&
    setup.action === action &&
    setup.device.deviceId === deviceId &&
    setup.acceptedHouseholdId === householdId;
  if (!isSame) {
    const sentence = "Provendi kept the household recovery marker because it does not match the finalized local setup.";
    fail("invalid-response", sentence);
  }
  discardSetup(setup);
}

/** The service has to know what this device will ask of it, before the device relies on that. */
export async function requireCapability(
  serviceUrl: string,
  name: string,
  sentence: string,
  version = 1,
): Promise<void> {
  try {
    if (requireRecord(await askService(serviceUrl, { action: "capabilities" }))[name] === version) return;
  } catch (error) {
    if (!hasErrorCode(error, "invalid-request", "not-found")) throw error;
  }
  fail("invalid-response", sentence);
}

const OLD_SERVICE =
  "The Provendi household service must be updated before this device can safely create or join a household.";

async function beginSetup({
  at,
  householdName,
  pairingCode,
  nativeConnection,
  ...request
}: SetupRequest): Promise<PendingHouseholdSetup> {
  const setup: PendingHouseholdSetup = {
    schemaVersion: 1,
    state: "requesting",
    ...request,
    ...(householdName !== undefined && { householdName: collapseSpaces(householdName).slice(0, 80) }),
    ...(pairingCode !== undefined && { pairingCode: cleanPairingCode(pairingCode) }),
    ...(nativeConnection && { nativeConnection }),
    operationId: `setup-${createUrlSafeToken(24)}`,
    accessToken: await encryptSecret(createUrlSafeToken(32)),
    createdAt: at,
  };
  await writeBeforeRequest(() => writeSetup(setup));
  return setup;
}

async function runSetup(setup: PendingHouseholdSetup): Promise<FinishedSetup> {
  const accepted = readAccepted(setup);
  try {
    if (accepted) return await confirmMembership(setup, accepted);
  } catch (error) {
    // The service has removed this device since, or lost its data. It is asked anew, or this device could never join.
    if (!isGoneFromHousehold(error) && !hasErrorCode(error, "unauthorized")) throw error;
  }
  return confirmMembership(setup, await requestSetup(setup));
}

async function confirmMembership(setup: PendingHouseholdSetup, accepted: Accepted): Promise<FinishedSetup> {
  const { householdId, deviceId } = accepted.credentials;
  const body = { action: "list-devices", householdId, deviceId, at: setup.createdAt };
  const devices = await askService(setup.serviceUrl, body, accepted.credentials);
  if (!Array.isArray(devices) || !devices.some((device) => isRecord(device) && device.deviceId === deviceId)) {
    fail("invalid-response", "The recovered household credentials could not confirm this device's membership.");
  }
  const { action, nativeConnection } = setup;
  return { action, householdId, householdName: accepted.householdName, nativeConnection };
}

interface Accepted {
  readonly householdName: string;
  readonly credentials: SyncServiceCredentials;
}

/** What the service has answered before, when all of it is here. */
function readAccepted(setup: PendingHouseholdSetup): Accepted | undefined {
  const credentials = readSyncServiceCredentials();
  const isComplete =
    setup.state === "accepted" &&
    credentials?.householdId === setup.acceptedHouseholdId &&
    credentials?.accessToken === setup.accessToken;
  return isComplete ? { credentials: credentials!, householdName: setup.acceptedHouseholdName ?? "" } : undefined;
}

async function requestSetup(setup: PendingHouseholdSetup): Promise<Accepted> {
  const { action, device, householdName = "", pairingCode = "", nativeConnection } = setup;
  const { operationId, serviceUrl, createdAt } = setup;
  const token = await openToken(setup.accessToken);
  const answer = requireRecord(
    await askService(serviceUrl, {
      action,
      ...(action === "create-household" ? { householdName } : { pairingCode, nativeConnection }),
      device,
      setupOperationId: operationId,
      setupAccessToken: token,
      at: createdAt,
    }),
  );
  if (!isText(answer.householdId) || !isText(answer.householdName) || answer.accessToken !== token) {
    fail("invalid-response", "The household service did not return valid pairing credentials.");
  }
  const credentials: SyncServiceCredentials = {
    schemaVersion: 1,
    transport: "http-service",
    householdId: answer.householdId,
    deviceId: device.deviceId,
    accessToken: setup.accessToken,
    serviceUrl,
    createdAt,
    updatedAt: createdAt,
  };
  const accepted = { acceptedHouseholdId: answer.householdId, acceptedHouseholdName: answer.householdName };
  await withStoredData(() => {
    if (readPendingHouseholdSetup()?.operationId !== operationId) {
      const sentence =
        "The household was accepted, but its local recovery marker changed before setup was safely finalized.";
      fail("invalid-response", sentence);
    }
    saveSyncServiceCredentials(credentials);
    writeSetup({ ...setup, ...accepted, state: "accepted" });
  });
  return { credentials, householdName: answer.householdName };
}

/** The service has done nothing, and won't on another try. */
function isDefinitiveRefusal(error: unknown): boolean {
  return hasErrorCode(
    error,
    "not-found",
    "invalid-code",
    "expired-code",
    "invalid-request",
    "rate-limited",
    "payload-too-large",
  );
}
