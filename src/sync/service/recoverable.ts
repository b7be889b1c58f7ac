import { ProvendiHouseholdTransportError } from "./protocol";
import {
  credentialKey,
  type ServiceHousehold,
  type ServiceRemovalOperation,
  type ServiceSetupOperation,
  type ServiceStore,
} from "./serviceStore";

/** One operation of a service: on which store, and when by the service's own clock. */
export interface ServiceWork {
  readonly store: ServiceStore;
  /** ISO time. */
  readonly at: string;
}

/** What a device sends with a set-up, so that it can repeat it. Its token becomes the device's own. */
export interface SetupIdentity {
  readonly operationId: string;
  readonly requestFingerprint: string;
  readonly tokenHash: string;
}

export type RemovalIdentity = Pick<
  ServiceRemovalOperation,
  "operationId" | "requestFingerprint" | "operationTokenHash" | "credentialTokenHash"
>;

const KEPT_MS = 90 * 24 * 60 * 60 * 1000;
const KEPT_ENTRIES = 4096;

/** The household of a set-up that was finished before, while it still holds. */
export function replaySetup(
  { store }: ServiceWork,
  action: ServiceSetupOperation["action"],
  deviceId: string,
  identity: SetupIdentity,
): ServiceHousehold | undefined {
  const done = store.setups.get(identity.operationId);
  if (!done) return undefined;
  const isSame =
    done.action === action &&
    done.deviceId === deviceId &&
    done.requestFingerprint === identity.requestFingerprint &&
    done.tokenHash === identity.tokenHash;
  if (!isSame) {
    throw refuse("forbidden", "That household setup operation does not match its original secure request.");
  }
  const credential = store.credentials.get(credentialKey(done.householdId, deviceId));
  if (credential?.tokenHash === done.tokenHash) return store.households.get(done.householdId);
  store.setups.remove(done.operationId);
  return undefined;
}

/** Gives the device its credential, and notes the set-up in place of an earlier one of the same kind. */
export function finishSetup(
  { store, at }: ServiceWork,
  action: ServiceSetupOperation["action"],
  { householdId, householdName }: ServiceHousehold,
  deviceId: string,
  { operationId, requestFingerprint, tokenHash }: SetupIdentity,
): void {
  store.credentials.put({ householdId, deviceId, tokenHash, createdAt: at, lastUsedAt: at });
  store.revokedCredentials.remove(credentialKey(householdId, deviceId));
  for (const earlier of store.setups.listOf(deviceId)) {
    if (earlier.action === action) store.setups.remove(earlier.operationId);
  }
  store.setups.put({
    operationId,
    action,
    requestFingerprint,
    householdId,
    householdName,
    deviceId,
    tokenHash,
    completedAt: at,
  });
}

/** Takes the device's credential away, and remembers it as one that was good once. */
export function revokeCredential({ store, at }: ServiceWork, householdId: string, deviceId: string): void {
  const key = credentialKey(householdId, deviceId);
  const credential = store.credentials.get(key);
  if (!credential) return;
  store.credentials.remove(key);
  for (const setup of store.setups.listOf(deviceId)) {
    if (setup.householdId === householdId) store.setups.remove(setup.operationId);
  }
  store.revokedCredentials.put({ householdId, deviceId, tokenHash: credential.tokenHash, revokedAt: at });
  for (const old of findOutdated(store.revokedCredentials.list(), at, ({ revokedAt }) => revokedAt)) {
    store.revokedCredentials.remove(credentialKey(old.householdId, old.deviceId));
  }
}

type RemovalRequest = Pick<ServiceRemovalOperation, "action" | "householdId" | "requestingDeviceId" | "targetDeviceId">;

/** The outcome of a removal that was finished before. */
export function replayRemoval(
  { store }: ServiceWork,
  request: RemovalRequest,
  identity: Omit<RemovalIdentity, "credentialTokenHash">,
): ServiceRemovalOperation | undefined {
  const done = store.removals.get(identity.operationId);
  if (!done) return undefined;
  const isSame =
    done.action === request.action &&
    done.householdId === request.householdId &&
    done.requestingDeviceId === request.requestingDeviceId &&
    done.targetDeviceId === request.targetDeviceId &&
    done.requestFingerprint === identity.requestFingerprint &&
    done.operationTokenHash === identity.operationTokenHash;
  if (!isSame) {
    throw refuse("forbidden", "That household removal operation does not match its original secure request.");
  }
  const household = store.households.get(done.householdId);
  const stillHolds = done.householdDeleted === false ? !household?.devices[done.targetDeviceId ?? ""] : !household;
  if (!stillHolds) {
    throw refuse("forbidden", "That completed household removal no longer matches the current household.");
  }
  return done;
}

export function finishRemoval(
  { store, at }: ServiceWork,
  request: RemovalRequest,
  householdDeleted: boolean | null,
  identity: RemovalIdentity,
): void {
  store.removals.put({ ...request, ...identity, householdDeleted, completedAt: at });
  for (const old of findOutdated(store.removals.list(), at, ({ completedAt }) => completedAt)) {
    store.removals.remove(old.operationId);
  }
}

/** What is older than 90 days, and the oldest beyond a number that no honest household reaches. */
function findOutdated<Row>(rows: readonly Row[], at: string, timeOf: (row: Row) => string): Row[] {
  const oldest = new Date(Date.parse(at) - KEPT_MS).toISOString();
  const newestFirst = [...rows].sort((a, b) => (timeOf(a) < timeOf(b) ? 1 : -1));
  return newestFirst.filter((row, index) => index >= KEPT_ENTRIES || timeOf(row) < oldest);
}

export function refuse(
  ...refusal: ConstructorParameters<typeof ProvendiHouseholdTransportError>
): ProvendiHouseholdTransportError {
  return new ProvendiHouseholdTransportError(...refusal);
}
