import { readDeviceProfile } from "../../../device/deviceProfile";
import { getNativeShellMode } from "../../../shell/native/shellMode";
import { withStoredData } from "../../../storage/withStoredData";
import { toMembershipReceipt } from "../../service/nativeConnection";
import { readSyncServiceCredentials } from "../credentials";
import { inviteDeviceOfApp, renameProvendiHouseholdDevice } from "../devices";
import { askAsMember } from "../householdRequests";
import { syncProvendiHousehold } from "../householdSync";
import { readLink } from "../link";
import { createProvendiHousehold, joinHouseholdOfApp } from "../membership";
import { tellApp } from "./appBridge";
import type { HouseholdNeeded, HouseholdOffer } from "./appMessages";
import { noteMembershipReceipt } from "./receipt";

/** On the computer: its household, made if there is none yet, with an invitation for the phone that was confirmed. */
export async function provideHousehold(
  { binding, peerHouseholdId }: HouseholdNeeded,
  isCurrent: () => boolean,
): Promise<void> {
  if (getNativeShellMode() !== "windows") throw new Error("This household request belongs to the Windows app.");
  if (peerHouseholdId && peerHouseholdId !== readLink()?.householdId) {
    throw new Error("These devices belong to different households. Both existing households were kept.");
  }
  if (!readLink()) await createProvendiHousehold(undefined, { isCurrent });
  const link = readLink();
  if (!link) throw new Error("The Windows household could not be saved yet. Provendi will retry.");
  if (link.transport !== "http-service") {
    throw new Error(
      "This household uses the testing connection. Its saved data was kept; connect the Windows household service before adding a phone.",
    );
  }
  requireOwnService();
  const { householdId, householdName } = link;
  const invite = peerHouseholdId ? undefined : await inviteDeviceOfApp(binding);
  if (!isCurrent()) return;
  tellApp("provide-household", {
    binding,
    householdId,
    householdName,
    ...(invite && { pairingCode: invite.pairingCode, expiresAt: invite.expiresAt }),
  });
}

/** On the phone: into the household, or on with it, together with all that it has. */
export async function takeHousehold(
  { binding, householdId, pairingCode, expiresAt = "" }: HouseholdOffer,
  isCurrent: () => boolean,
  onResumed: () => void,
): Promise<void> {
  const { deviceId, linkedHouseholdId } = readDeviceProfile();
  if (getNativeShellMode() !== "android" || binding.expectedJoiningDeviceId !== deviceId) {
    throw new Error("This connection belongs to another phone.");
  }
  if (linkedHouseholdId && linkedHouseholdId !== householdId) {
    throw new Error("This phone already belongs to another household. Its saved data and connection were kept.");
  }
  if (linkedHouseholdId) {
    requireOwnService();
    await askAsMember({ action: "resume-native-connection", householdId, deviceId, nativeConnection: binding });
    if (!isCurrent()) return;
    await withStoredData(() => noteMembershipReceipt(toMembershipReceipt(binding, householdId)));
    onResumed();
  } else {
    if (!pairingCode || !(Date.parse(expiresAt) > Date.now())) {
      throw new Error("The connection has expired. Provendi will request a fresh connection.");
    }
    const joined = await joinHouseholdOfApp(pairingCode, { binding, isCurrent });
    if (joined.householdId !== householdId) {
      throw new Error("This phone had joined another household before. Its saved data and connection were kept.");
    }
  }
  await syncProvendiHousehold();
  if (isCurrent()) await renameProvendiHouseholdDevice(readDeviceProfile().displayName);
}

const LOOK_AFTER_MS = [0, 3000, 6000, 15_000, 30_000];

/** The other device sends its kitchen now. Nobody wants to wait for the next exchange to see it. */
export async function awaitKitchen(isCurrent: () => boolean): Promise<void> {
  let hasBegun = false;
  for (const delay of LOOK_AFTER_MS) {
    await new Promise((resolve) => setTimeout(resolve, delay));
    if (!isCurrent()) return;
    const { pulled } = await syncProvendiHousehold();
    if (hasBegun && pulled === 0) return;
    hasBegun ||= pulled > 0;
  }
}

/** For a device that is in its household already. `isWanted`: somebody waits to see it up to date. */
export async function catchUp(isWanted: boolean): Promise<void> {
  if (!readLink()) {
    throw new Error("The device connection is remembered. Tap Connect to finish joining the household automatically.");
  }
  requireOwnService();
  if (!isWanted) return;
  try {
    await syncProvendiHousehold();
    await renameProvendiHouseholdDevice(readDeviceProfile().displayName);
  } catch (error) {
    const sentence = "The household is unavailable. Your saved changes will be sent when it reconnects.";
    throw new Error(sentence, { cause: error });
  }
}

/** The app's own address serves the household. One that is elsewhere can't be moved here. */
function requireOwnService(): void {
  const { serviceUrl } = readSyncServiceCredentials() ?? {};
  if (serviceUrl === undefined) throw new Error("This device has no saved household credentials.");
  if (new URL(serviceUrl, location.href).origin === location.origin) return;
  throw new Error(
    "This household uses a different service. Its saved connection was kept; automatic home Wi-Fi cannot move it to this computer.",
  );
}
