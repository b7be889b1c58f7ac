import { sha256Hex } from "../../base/hash";
import { encryptSecret } from "../../storage/secrets";
import { withStoredData } from "../../storage/withStoredData";
import { hasErrorCode, isGoneFromHousehold } from "../service/protocol";
import {
  clearCredentialsIfUnchanged,
  NO_CREDENTIALS,
  openToken,
  readSyncServiceCredentials,
  type SyncServiceCredentials,
} from "./credentials";
import { askService, fail, requireRecord } from "./householdRequests";
import { requireCapability } from "./recoverableSetup";
import {
  createUrlSafeToken,
  discardRemoval,
  discardSetup,
  type PendingHouseholdRemoval,
  readPendingHouseholdRemoval,
  readPendingHouseholdSetup,
  writeBeforeRequest,
  writeRemoval,
} from "./recoveryMarkers";

export type RemovalRequest = Pick<
  PendingHouseholdRemoval,
  "action" | "householdId" | "requestingDeviceId" | "targetDeviceId" | "deleteHouseholdIfSole"
>;

const OLD_SERVICE =
  "The Provendi household service must be updated before this device can safely remove its household connection.";

/** Takes this device out of its household, or ends the household. Says whether the household is gone. */
export async function removeSelf(request: RemovalRequest, at: string): Promise<boolean> {
  const pending = findPendingRemoval(request);
  const credentials = readMatchingCredentials(request, pending);
  if (!pending && !credentials) fail("not-linked", NO_CREDENTIALS);
  const serviceUrl = pending?.serviceUrl ?? credentials!.serviceUrl;
  await requireCapability(serviceUrl, "recoverableRemovalVersion", OLD_SERVICE);
  const removal = pending ?? (await beginRemoval(request, credentials!, at));
  const cleanUp = () =>
    withStoredData(() => {
      if (credentials) clearCredentialsIfUnchanged(credentials);
      const setup = readPendingHouseholdSetup();
      if (setup?.acceptedHouseholdId === removal.householdId) discardSetup(setup);
      discardRemoval(removal);
    });

  let result: unknown;
  try {
    result = await askService(serviceUrl, await describeRemoval(removal), credentials);
  } catch (error) {
    if (isGoneFromHousehold(error)) await cleanUp();
    if (hasErrorCode(error, "unauthorized") && removal.action === "revoke-device" && !removal.deleteHouseholdIfSole) {
      await cleanUp();
      const sentence = "Provendi cleared this device locally, but could not confirm its remote removal.";
      fail("unconfirmed-removal", sentence, { cause: error });
    }
    // Nothing was done. Kept, the marker would stand in the way of another choice, such as deleting the household.
    if (hasErrorCode(error, "forbidden", "unauthorized", "invalid-request", "rate-limited")) {
      await withStoredData(() => discardRemoval(removal));
    }
    throw error;
  }
  const isDeletion = removal.action === "delete-household";
  const householdDeleted = isDeletion || requireRecord(result).householdDeleted;
  if (typeof householdDeleted !== "boolean") fail("invalid-response", "The device removal response is invalid.");
  await cleanUp();
  return householdDeleted;
}

/** For a device whose link is gone already: by the credentials that it held. Says whether the household is gone, too. */
export async function removeByCredentials(credentials: SyncServiceCredentials, at: string): Promise<boolean> {
  const { serviceUrl, householdId, deviceId } = credentials;
  const body = {
    action: "revoke-device",
    householdId,
    requestingDeviceId: deviceId,
    targetDeviceId: deviceId,
    deleteHouseholdIfSole: true,
    at,
    removalOperationId: `remove-${createUrlSafeToken(24)}`,
    removalAccessToken: createUrlSafeToken(32),
  };
  return requireRecord(await askService(serviceUrl, body, credentials)).householdDeleted === true;
}

async function beginRemoval(
  request: RemovalRequest,
  credentials: SyncServiceCredentials,
  at: string,
): Promise<PendingHouseholdRemoval> {
  const removal: PendingHouseholdRemoval = {
    schemaVersion: 1,
    ...request,
    operationId: `remove-${createUrlSafeToken(24)}`,
    accessToken: await encryptSecret(createUrlSafeToken(32)),
    serviceUrl: credentials.serviceUrl,
    credentialFingerprint: fingerprint(credentials),
    createdAt: at,
  };
  await writeBeforeRequest(() => writeRemoval(removal));
  return removal;
}

async function describeRemoval(removal: PendingHouseholdRemoval) {
  const { action, householdId, requestingDeviceId, targetDeviceId, deleteHouseholdIfSole, createdAt } = removal;
  const who =
    action === "delete-household"
      ? { deviceId: requestingDeviceId }
      : { requestingDeviceId, targetDeviceId, deleteHouseholdIfSole };
  const removalAccessToken = await openToken(removal.accessToken);
  return { action, householdId, ...who, at: createdAt, removalOperationId: removal.operationId, removalAccessToken };
}

function findPendingRemoval(request: RemovalRequest): PendingHouseholdRemoval | undefined {
  const pending = readPendingHouseholdRemoval();
  if (!pending) return undefined;
  const isSame =
    pending.action === request.action &&
    pending.householdId === request.householdId &&
    pending.requestingDeviceId === request.requestingDeviceId &&
    (pending.deleteHouseholdIfSole ?? false) === (request.deleteHouseholdIfSole ?? false);
  if (isSame) return pending;
  const sentence =
    "A previous household removal is still being recovered. Retry that same removal before starting another one.";
  return fail("invalid-request", sentence);
}

/** A removal goes on with the credentials it began with. Once those are gone, its own id and token are enough. */
function readMatchingCredentials(
  { householdId, requestingDeviceId }: RemovalRequest,
  pending: PendingHouseholdRemoval | undefined,
): SyncServiceCredentials | undefined {
  const credentials = readSyncServiceCredentials();
  if (credentials?.householdId !== householdId || credentials.deviceId !== requestingDeviceId) return undefined;
  return !pending || pending.credentialFingerprint === fingerprint(credentials) ? credentials : undefined;
}

function fingerprint(credentials: SyncServiceCredentials): string {
  return sha256Hex(JSON.stringify(credentials));
}
