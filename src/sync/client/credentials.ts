import { isFilledText, isRecord, isText, parseJson } from "../../base/guards";
import { isSameValue } from "../../base/sameValue";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { decryptSecret, isEncryptedSecret } from "../../storage/secrets";
import { removeStoredValue, writeStoredValue } from "../../storage/storedValues";
import { ProvendiHouseholdTransportError } from "../service/protocol";
import { requireValidServiceAddress, validateHouseholdServiceAddress } from "./serviceAddress";

/** With these the device speaks for itself in its household. */
export interface SyncServiceCredentials {
  readonly schemaVersion: 1;
  readonly transport: "http-service";
  readonly householdId: string;
  readonly deviceId: string;
  /** Encrypted. It is decrypted only while a request is made; equal texts are the same token. */
  readonly accessToken: string;
  readonly serviceUrl: string;
  readonly createdAt: string;
  readonly updatedAt: string;
}

/** Invalid credentials count as none, and stay as they are. */
export function readSyncServiceCredentials(): SyncServiceCredentials | undefined {
  const stored = parseJson(getDeviceStore()?.getItem(STORAGE_KEYS.syncServiceCredentials) ?? "");
  return isCredentials(stored) ? stored : undefined;
}

/** For the households that this device has left and that couldn't be told yet. Earlier releases note one alone. */
export function readUntoldDepartures(): readonly SyncServiceCredentials[] {
  const stored = parseJson(getDeviceStore()?.getItem(STORAGE_KEYS.untoldDeparture) ?? "");
  return [stored].flat().filter(isCredentials);
}

/** Called within `withStoredData`. */
export function forgetUntoldDeparture(told: SyncServiceCredentials): void {
  const left = readUntoldDepartures().filter((one) => !isSameValue(one, told));
  if (left.length > 0) writeStoredValue(STORAGE_KEYS.untoldDeparture, left);
  else removeStoredValue(STORAGE_KEYS.untoldDeparture);
}

/** Called within `withStoredData`, as is the next. */
export function saveSyncServiceCredentials(credentials: SyncServiceCredentials): void {
  const serviceUrl = requireValidServiceAddress(credentials.serviceUrl);
  writeStoredValue(STORAGE_KEYS.syncServiceCredentials, { ...credentials, serviceUrl });
}

export function clearSyncServiceCredentials(): void {
  removeStoredValue(STORAGE_KEYS.syncServiceCredentials);
}

/** Another window may have replaced them meanwhile. */
export function clearCredentialsIfUnchanged(credentials: SyncServiceCredentials): void {
  const now = readSyncServiceCredentials();
  if (now && JSON.stringify(now) === JSON.stringify(credentials)) clearSyncServiceCredentials();
}

/** The token itself. Only the code that sends a request asks for it. */
export async function openToken(accessToken: string): Promise<string> {
  const token = await decryptSecret(accessToken);
  if (token) return token;
  throw new ProvendiHouseholdTransportError("not-linked", NO_CREDENTIALS);
}

export const NO_CREDENTIALS = "This device does not have credentials for that Provendi household.";

function isCredentials(value: unknown): value is SyncServiceCredentials {
  return (
    isRecord(value) &&
    value.schemaVersion === 1 &&
    value.transport === "http-service" &&
    isFilledText(value.householdId) &&
    isFilledText(value.deviceId) &&
    isText(value.accessToken) &&
    isEncryptedSecret(value.accessToken) &&
    isText(value.serviceUrl) &&
    validateHouseholdServiceAddress(value.serviceUrl).valid &&
    isText(value.createdAt) &&
    isText(value.updatedAt)
  );
}
