import {
  type JoiningDevice,
  linkDevice,
  type Member,
  nameHousehold,
  putDevice,
  requireHousehold,
  requireOwner,
} from "./households";
import { BOUND_INVITE_VALID_MS, isSameBinding, type PairingBinding } from "./nativeConnection";
import { cleanPairingCode, generatePairingCode, PAIRING_CODE_VALID_MS } from "./pairingCode";
import type { HouseholdName, PairingInvite, ProvendiHouseholdTransportError } from "./protocol";
import { finishSetup, refuse, type ServiceWork, type SetupIdentity } from "./recoverable";
import type { ServiceHousehold } from "./serviceStore";

/** A new code in place of the one that this device made before, or one for a session between two apps alone. */
export function createPairingInvite(
  work: ServiceWork,
  member: Member,
  nativeConnection?: PairingBinding,
): PairingInvite {
  const household = requireHousehold(work, member);
  requireOwner(household, member);
  const { invites } = work.store;
  for (const invite of invites.listOf(household.householdId)) {
    const isReplaced =
      invite.createdByDeviceId === member.deviceId &&
      (invite.nativeConnection === undefined) === (nativeConnection === undefined);
    if (isReplaced || hasExpired(invite, work)) invites.remove(invite.pairingCode);
  }
  let pairingCode = generatePairingCode();
  while (invites.get(pairingCode)) pairingCode = generatePairingCode();
  const invite: PairingInvite = {
    pairingCode,
    ...nameHousehold(household),
    expiresAt: new Date(Date.parse(work.at) + validMs(nativeConnection)).toISOString(),
    pairingPurpose: "device",
    createdByDeviceId: member.deviceId,
    ...(nativeConnection && { nativeConnection }),
  };
  invites.put(invite);
  noteContact(work, household, member);
  return invite;
}

/** A code that is gone already is no failure. */
export function cancelPairingInvite(work: ServiceWork, member: Member, pairingCode: string): void {
  const household = requireHousehold(work, member);
  const invite = work.store.invites.get(cleanPairingCode(pairingCode));
  if (invite?.householdId !== household.householdId) return;
  if (invite.createdByDeviceId !== member.deviceId && household.ownerDeviceId !== member.deviceId) {
    const sentence = "Only the device that created this pairing code or the home base can cancel it.";
    throw refuse("forbidden", sentence);
  }
  work.store.invites.remove(invite.pairingCode);
  noteContact(work, household, member);
}

interface JoinRequest {
  readonly pairingCode: string;
  readonly device: JoiningDevice;
  readonly identity?: SetupIdentity;
  readonly nativeConnection?: PairingBinding | undefined;
}

/** Uses up the code. A refusal is answered, not thrown, so that an expired code stays cleared away. */
export function joinHousehold(
  work: ServiceWork,
  { pairingCode, device, identity, nativeConnection }: JoinRequest,
): HouseholdName | ProvendiHouseholdTransportError {
  const { store, at } = work;
  const invite = store.invites.get(cleanPairingCode(pairingCode));
  const household = invite && store.households.get(invite.householdId);
  if (!invite || !household) return refuse("invalid-code", "That pairing code was not found.");
  if (hasExpired(invite, work)) {
    store.invites.remove(invite.pairingCode);
    return refuse("expired-code", "That pairing code has expired.");
  }
  if (!isForThisSession(invite, device, nativeConnection)) {
    return refuse("invalid-code", "The confirmed device connection does not match this household invitation.");
  }
  const known = Object.hasOwn(household.devices, device.deviceId) ? household.devices[device.deviceId] : undefined;
  const joinsAgain =
    known?.status === "active" &&
    known.deviceId !== household.ownerDeviceId &&
    known.deviceKind === device.deviceKind &&
    known.role === device.role;
  if (known && !joinsAgain) {
    const sentence = "This device identity is already linked. Remove the existing device before pairing it again.";
    return refuse("forbidden", sentence);
  }
  store.invites.remove(invite.pairingCode);
  putDevice(work, household, { ...linkDevice(device, at), linkedAt: known?.linkedAt ?? at });
  if (identity) finishSetup(work, "join-household", household, device.deviceId, identity);
  return nameHousehold(household);
}

/** The home base made the invitation for one session, which the joining device has to name. */
function isForThisSession(
  { nativeConnection: made }: PairingInvite,
  { deviceId }: JoiningDevice,
  named: PairingBinding | undefined,
): boolean {
  if (!made || !named) return made === named;
  return isSameBinding(made, named) && made.expectedJoiningDeviceId === deviceId;
}

/** So much a clock may be set back without ending a new code. */
const SMALL_CORRECTION_MS = 60_000;

/** A code that is good for longer than any is was made while the clock was far ahead. */
function hasExpired({ expiresAt, nativeConnection }: PairingInvite, { at }: ServiceWork): boolean {
  const left = Date.parse(expiresAt) - Date.parse(at);
  return !(left > 0 && left <= validMs(nativeConnection) + SMALL_CORRECTION_MS);
}

const validMs = (nativeConnection?: PairingBinding) =>
  nativeConnection ? BOUND_INVITE_VALID_MS : PAIRING_CODE_VALID_MS;

function noteContact(work: ServiceWork, household: ServiceHousehold, { deviceId }: Member): void {
  putDevice(work, household, { ...household.devices[deviceId]!, lastSeenAt: work.at });
}
