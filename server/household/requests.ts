import { createHash } from "node:crypto";
import { isFilledText, isRecord, isText, type PlainRecord } from "../../src/base/guards";
import { createDefaultDeviceProfile, normalizeDeviceProfile } from "../../src/device/deviceProfile";
import type { JoiningDevice } from "../../src/sync/service/households";
import { isPairingBinding, type PairingBinding } from "../../src/sync/service/nativeConnection";
import { type RemovalIdentity, refuse, type SetupIdentity } from "../../src/sync/service/recoverable";

/** The guards of what devices send. */

export function readText(body: PlainRecord, name: string): string {
  const value = body[name];
  if (!isText(value)) throw refuse("invalid-request", `The household request lacks its "${name}".`);
  return value;
}

/** The device as it describes itself, with every member in its usual form. */
export function readDevice(body: PlainRecord, at: string): JoiningDevice {
  const { device } = body;
  if (!isRecord(device) || !isIdentifier(device.deviceId) || !isFilledText(device.displayName)) {
    throw refuse("invalid-request", "The household request doesn't say which device it comes from.");
  }
  return normalizeDeviceProfile(device, createDefaultDeviceProfile({}, at, device.deviceId));
}

/** The session between two apps that a request belongs to, where it does. */
export function readBinding({ nativeConnection }: PlainRecord): PairingBinding | undefined {
  if (nativeConnection === undefined || isPairingBinding(nativeConnection)) return nativeConnection;
  throw refuse("invalid-request", "The household request names no valid connection between two apps.");
}

export function readSetup(body: PlainRecord, request: readonly string[]): SetupIdentity {
  const { setupOperationId, setupAccessToken } = body;
  if (!isOperationId(setupOperationId) || !isToken(setupAccessToken)) {
    throw refuse("invalid-request", "The recoverable household setup identity is invalid.");
  }
  return {
    operationId: setupOperationId,
    tokenHash: hashText(setupAccessToken),
    requestFingerprint: hashText(JSON.stringify(request)),
  };
}

/** A removal that the device may have to repeat, when it says so. */
export function readRemoval(
  body: PlainRecord,
  request: readonly unknown[],
): Omit<RemovalIdentity, "credentialTokenHash"> | undefined {
  const { removalOperationId, removalAccessToken } = body;
  if (removalOperationId === undefined && removalAccessToken === undefined) return undefined;
  if (!isOperationId(removalOperationId) || !isToken(removalAccessToken)) {
    throw refuse("invalid-request", "The recoverable household removal identity is invalid.");
  }
  return {
    operationId: removalOperationId,
    operationTokenHash: hashText(removalAccessToken),
    requestFingerprint: hashText(JSON.stringify(request)),
  };
}

export function hashText(text: string): string {
  return createHash("sha256").update(text).digest("hex");
}

const isIdentifier = (value: unknown): value is string => isText(value) && /^[\w-]{1,128}$/.test(value);
const isOperationId = (value: unknown): value is string => isText(value) && /^[\w-]{24,160}$/.test(value);
const isToken = (value: unknown): value is string => isText(value) && /^[\w-]{32,160}$/.test(value);
