import { base64FromBytes } from "../../base/base64";
import { isFilledText, isOneOf, isOptional, isRecord, isText, parseJson } from "../../base/guards";
import type { DeviceProfile } from "../../device/deviceProfile";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { isEncryptedSecret } from "../../storage/secrets";
import { removeStoredValue, writeStoredValue } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { isPairingBinding, type PairingBinding } from "../service/nativeConnection";
import { fail } from "./householdRequests";
import type { SetupAction } from "./transport";

/**
 * Creating, joining and leaving take a request and then changes here that must agree with it. A marker is written
 * before the request. Whatever is cut off in between is asked again with the marker's own id and token, and a service
 * that has finished it already gives the same answer.
 */
interface RecoveryMarker {
  readonly schemaVersion: 1;
  readonly operationId: string;
  /** Encrypted, as in the credentials. */
  readonly accessToken: string;
  readonly serviceUrl: string;
  readonly createdAt: string;
}

export interface PendingHouseholdSetup extends RecoveryMarker {
  readonly state: "requesting" | "accepted";
  readonly action: SetupAction;
  /** As it was sent. */
  readonly device: DeviceProfile;
  readonly householdName?: string;
  readonly pairingCode?: string;
  /** The session between two apps through which the device joins. */
  readonly nativeConnection?: PairingBinding;
  readonly acceptedHouseholdId?: string;
  readonly acceptedHouseholdName?: string;
  /** Its user has read that nothing came of it, and may have gone on with this device's own kitchen. */
  readonly hasFailed?: true;
}

export interface PendingHouseholdRemoval extends RecoveryMarker {
  readonly action: "delete-household" | "revoke-device";
  readonly householdId: string;
  readonly requestingDeviceId: string;
  readonly targetDeviceId?: string;
  readonly deleteHouseholdIfSole?: boolean;
  /** The credentials that the removal began with. */
  readonly credentialFingerprint: string;
}

const KEYS = { setup: STORAGE_KEYS.pendingHouseholdSetup, removal: STORAGE_KEYS.pendingHouseholdRemoval };

const DAMAGED = {
  setup:
    "Provendi found damaged household recovery information. No new household connection was started, so the existing server setup cannot be lost.",
  removal: "Provendi found damaged household removal recovery information. No new removal was started.",
};

export function readPendingHouseholdSetup(): PendingHouseholdSetup | undefined {
  return readMarker("setup", isSetup);
}

export function readPendingHouseholdRemoval(): PendingHouseholdRemoval | undefined {
  return readMarker("removal", isRemoval);
}

/** Whether a marker can't be read, which keeps this device from joining or leaving. */
export function isHouseholdRecoveryDamaged(): boolean {
  try {
    readPendingHouseholdSetup();
    readPendingHouseholdRemoval();
    return false;
  } catch {
    return true;
  }
}

/** Gives up what a damaged marker was to finish. A device may remain in the household's list. */
export function setAsideDamagedRecovery(): Promise<void> {
  return withStoredData(() => {
    if (isHouseholdRecoveryDamaged()) clearRecoveryMarkers();
  });
}

/** Within `withStoredData`, as are all writes below. */
export function clearRecoveryMarkers(): void {
  for (const key of Object.values(KEYS)) removeStoredValue(key);
}

export function writeSetup(setup: PendingHouseholdSetup): void {
  writeStoredValue(KEYS.setup, setup);
}

/** To be called before somebody is told that a set-up has failed: a later try may still succeed. */
export function noteFailedSetup(): Promise<void> {
  return withStoredData(() => {
    const setup = readPendingHouseholdSetup();
    if (setup) writeSetup({ ...setup, hasFailed: true });
  });
}

export function writeRemoval(removal: PendingHouseholdRemoval): void {
  writeStoredValue(KEYS.removal, removal);
}

/** Only while it is still the same: another window may have gone on. */
export function discardSetup(setup: PendingHouseholdSetup): void {
  if (readPendingHouseholdSetup()?.operationId === setup.operationId) removeStoredValue(KEYS.setup);
}

export function discardRemoval(removal: PendingHouseholdRemoval): void {
  if (readPendingHouseholdRemoval()?.operationId === removal.operationId) removeStoredValue(KEYS.removal);
}

/** Writes what a request must never outrun: it may leave only once a sudden end of the browser can't take this back. */
export async function writeBeforeRequest(write: () => void): Promise<void> {
  await withStoredData(write);
  if ((await getDeviceStore()?.copy.written()) !== false) return;
  throw new Error("This device could not note the household connection safely, so nothing was sent. Try again.");
}

/** Random, in characters that need no escape in an address or a header. */
export function createUrlSafeToken(length: number): string {
  const text = base64FromBytes(crypto.getRandomValues(new Uint8Array(length)));
  return text.replaceAll("+", "-").replaceAll("/", "_").replace(/=+$/, "");
}

function readMarker<Marker>(kind: keyof typeof KEYS, isMarker: (value: unknown) => value is Marker) {
  const stored = getDeviceStore()?.getItem(KEYS[kind]) ?? null;
  if (stored === null) return undefined;
  const marker = parseJson(stored);
  return isMarker(marker) ? marker : fail("invalid-request", DAMAGED[kind]);
}

function isSetup(value: unknown): value is PendingHouseholdSetup {
  if (!isMarkerOfAnyKind(value)) return false;
  const { device } = value;
  return (
    isOneOf(value.state, ["requesting", "accepted"]) &&
    isOneOf(value.action, ["create-household", "join-household"]) &&
    isRecord(device) &&
    isFilledText(device.deviceId) &&
    isFilledText(device.displayName) &&
    isOptional(value.householdName, isText) &&
    isOptional(value.pairingCode, isText) &&
    isOptional(value.nativeConnection, isPairingBinding) &&
    (value.state === "requesting" || (isFilledText(value.acceptedHouseholdId) && isText(value.acceptedHouseholdName)))
  );
}

function isRemoval(value: unknown): value is PendingHouseholdRemoval {
  return (
    isMarkerOfAnyKind(value) &&
    isFilledText(value.householdId) &&
    isFilledText(value.requestingDeviceId) &&
    (value.action === "delete-household" ||
      (value.action === "revoke-device" && value.targetDeviceId === value.requestingDeviceId)) &&
    isText(value.credentialFingerprint)
  );
}

function isMarkerOfAnyKind(value: unknown): value is Record<string, unknown> {
  return (
    isRecord(value) &&
    value.schemaVersion === 1 &&
    isText(value.operationId) &&
    /^[\w-]{24,160}$/.test(value.operationId) &&
    isText(value.accessToken) &&
    isEncryptedSecret(value.accessToken) &&
    isText(value.serviceUrl) &&
    isText(value.createdAt)
  );
}
