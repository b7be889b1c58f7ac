import type { DeviceProfile, SyncTransport } from "../../device/deviceProfile";
import type { PairingBinding } from "../service/nativeConnection";
import type { PhotoSet } from "../service/photoPieces";
import type { HouseholdDevice, HouseholdName, ListedDevice, PairingInvite } from "../service/protocol";
import type { HouseholdPullPage, HouseholdPushResult, SyncEnvelope } from "../service/records";

export interface FinishedSetup extends HouseholdName {
  readonly action: SetupAction;
  /** The session between two apps that it came from. */
  readonly nativeConnection?: PairingBinding | undefined;
}

export type SetupAction = "create-household" | "join-household";

interface Membership {
  readonly householdId: string;
  readonly deviceId: string;
}

/** The way from this device to its household's service. What a service refuses is a `ProvendiHouseholdTransportError`. */
export interface HouseholdTransport {
  readonly kind: SyncTransport;
  createHousehold(request: { householdName: string; device: DeviceProfile; at: string }): Promise<HouseholdName>;
  joinHousehold(request: {
    pairingCode: string;
    device: DeviceProfile;
    nativeConnection?: PairingBinding | undefined;
    at: string;
  }): Promise<HouseholdName>;
  /** Ends a creation or a join that was cut off, and tells which household came of it. */
  recoverPendingHouseholdSetup?(request: { deviceId: string }): Promise<FinishedSetup | undefined>;
  /** Forgets the set-up, in the same task in which the device notes its household. */
  finalizeHouseholdSetup?(setup: Membership & { action: SetupAction }): void;
  createPairingInvite(
    request: Membership & { nativeConnection?: PairingBinding | undefined; at: string },
  ): Promise<PairingInvite>;
  cancelPairingInvite(request: Membership & { pairingCode: string; at: string }): Promise<void>;
  listDevices(request: Membership): Promise<ListedDevice[]>;
  renameDevice(request: Membership & { displayName: string }): Promise<HouseholdDevice>;
  revokeDevice(request: {
    householdId: string;
    requestingDeviceId: string;
    targetDeviceId: string;
    deleteHouseholdIfSole?: boolean;
    at: string;
  }): Promise<{ householdDeleted: boolean }>;
  deleteHousehold(request: Membership & { at: string }): Promise<void>;
  pull(request: Membership & { afterHouseholdRevision: number; serviceRun?: string }): Promise<HouseholdPullPage>;
  push(request: Membership & { envelopes: readonly SyncEnvelope[] }): Promise<HouseholdPushResult>;
  /** The sets of photos under these names that the household has whole. */
  findPhotos(request: Membership & { names: readonly string[] }): Promise<readonly PhotoSet[]>;
  /** What the household lacks of a set, and from which byte on. */
  offerPhotos(request: Membership & { set: PhotoSet }): Promise<readonly { mediaId: string; from: number }[]>;
  uploadPhotoPiece(
    request: Membership & { mediaId: string; from: number; bytesBase64: string },
  ): Promise<{ received: number }>;
  downloadPhotoPiece(request: Membership & { mediaId: string; from: number }): Promise<{ bytesBase64: string } | null>;
}
