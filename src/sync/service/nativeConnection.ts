import { isRecord, isText, type PlainRecord } from "../../base/guards";

/** Two apps on one home network that their users have confirmed to each other, and the device that is to join. */
export interface PairingBinding {
  readonly sessionId: string;
  readonly sessionHash: string;
  readonly expectedJoiningDeviceId: string;
}

/** What a joined device tells its app, which passes it on to the other one. */
export interface MembershipReceipt {
  readonly sessionId: string;
  readonly sessionHash: string;
  readonly deviceId: string;
  readonly householdId: string;
}

/** How long an invitation to one session holds, by the service's clock. */
export const BOUND_INVITE_VALID_MS = 5 * 60_000;
export const NATIVE_CONNECTION_VERSION = 2;

const SESSION_ID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/;

export function isPairingBinding(value: unknown): value is PairingBinding {
  return hasOnly(value, ["sessionId", "sessionHash", "expectedJoiningDeviceId"]) && isBound(value);
}

function isBound({ sessionId, sessionHash, expectedJoiningDeviceId }: PlainRecord): boolean {
  return (
    isText(sessionId) &&
    SESSION_ID.test(sessionId) &&
    isText(sessionHash) &&
    /^[\da-f]{64}$/.test(sessionHash) &&
    isHouseholdIdentifier(expectedJoiningDeviceId)
  );
}

export function isSameBinding(first: PairingBinding, second: PairingBinding): boolean {
  return isSameSession(first, second) && first.expectedJoiningDeviceId === second.expectedJoiningDeviceId;
}

type Session = Pick<PairingBinding, "sessionId" | "sessionHash">;

export function isSameSession(first: Session, second: Session): boolean {
  return first.sessionId === second.sessionId && first.sessionHash === second.sessionHash;
}

export function isMembershipReceipt(value: unknown): value is MembershipReceipt {
  if (!hasOnly(value, ["sessionId", "sessionHash", "deviceId", "householdId"])) return false;
  return isHouseholdIdentifier(value.householdId) && isBound({ ...value, expectedJoiningDeviceId: value.deviceId });
}

export function toMembershipReceipt(binding: PairingBinding, householdId: string): MembershipReceipt {
  const { sessionId, sessionHash, expectedJoiningDeviceId: deviceId } = binding;
  return { sessionId, sessionHash, deviceId, householdId };
}

export function isHouseholdIdentifier(value: unknown): value is string {
  return isText(value) && /^[\w-]{1,128}$/.test(value);
}

/** A message with members that nobody knows isn't the one it looks like. */
export function hasOnly(value: unknown, names: readonly string[]): value is PlainRecord {
  return isRecord(value) && Object.keys(value).every((name) => names.includes(name));
}
