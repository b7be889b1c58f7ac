import type { DeviceKind, DeviceProfile } from "../../device/deviceProfile";
import type { PairingBinding } from "./nativeConnection";

/** What a device and its household's service say to each other. */
export const HOUSEHOLD_PROTOCOL_VERSION = 1;
export const HOUSEHOLD_SERVICE_PATH = "/api/household-sync";
/** The largest request a device may send, in bytes. */
export const MAX_SYNC_REQUEST_BYTES = 18 * 1024 * 1024;

export interface HouseholdDevice {
  readonly deviceId: string;
  readonly displayName: string;
  readonly deviceKind: DeviceKind;
  readonly role: DeviceProfile["role"];
  readonly status: "active" | "revoked";
  readonly linkedAt: string;
  readonly lastSeenAt: string;
}

export interface ListedDevice extends HouseholdDevice {
  /** The home base: it alone makes pairing codes and removes others. */
  readonly isHouseholdOwner: boolean;
}

/** A code that lets one device join. */
export interface PairingInvite {
  readonly pairingCode: string;
  readonly householdId: string;
  readonly householdName: string;
  readonly expiresAt: string;
  readonly pairingPurpose: "device";
  readonly createdByDeviceId: string;
  /** It holds for one session between two apps, and for the device that was confirmed there. */
  readonly nativeConnection?: PairingBinding;
}

export interface HouseholdName {
  readonly householdId: string;
  readonly householdName: string;
}

/** What a service may answer in place of a result. Callers decide by the code and show the message as it stands. */
export const SERVICE_REFUSALS = [
  "not-found",
  "invalid-code",
  "expired-code",
  "revoked",
  "not-linked",
  "unauthorized",
  "forbidden",
  "invalid-request",
  "rate-limited",
  "payload-too-large",
  "service-unavailable",
] as const;

export type HouseholdErrorCode = (typeof SERVICE_REFUSALS)[number] | "invalid-response" | "unconfirmed-removal";

export class ProvendiHouseholdTransportError extends Error {
  override readonly name = "ProvendiHouseholdTransportError";
  readonly code: HouseholdErrorCode;

  constructor(code: HouseholdErrorCode, message: string, options?: ErrorOptions) {
    super(message, options);
    this.code = code;
  }
}

export function hasErrorCode(error: unknown, ...codes: readonly HouseholdErrorCode[]): boolean {
  return error instanceof ProvendiHouseholdTransportError && codes.includes(error.code);
}

/** Wherever a household has to be made anew: what that costs the other devices, and the way around it. */
export const JOINING_REPLACES =
  "The others take over its kitchen when they join, and lose what only they have. To keep their recipes, export them first under Data & Backup, and import them afterwards.";

/** The device isn't in the household any more, or the household is gone. */
export function isGoneFromHousehold(error: unknown): boolean {
  return hasErrorCode(error, "revoked", "not-linked", "not-found");
}
