import { isRecord, isText } from "../../base/guards";
import { collapseSpaces } from "../../base/text";
import type { HouseholdDevice, ListedDevice, PairingInvite } from "../service/protocol";
import { askAsMember, fail, requireRecord } from "./householdRequests";
import { removeSelf } from "./recoverableRemoval";
import { finalizeSetup, resumeSetup, setUpHousehold } from "./recoverableSetup";
import type { HouseholdTransport } from "./transport";

const INVALID = "The household service returned an invalid response.";

/** A household service reached over HTTP. A blank address is the server that this page came from. */
export function createHttpHouseholdTransport(serviceUrl: string): HouseholdTransport {
  return {
    kind: "http-service",
    createHousehold: ({ householdName, device, at }) =>
      setUpHousehold({
        action: "create-household",
        serviceUrl,
        device,
        householdName: collapseSpaces(householdName),
        at,
      }),
    joinHousehold: ({ pairingCode, device, at }) =>
      setUpHousehold({ action: "join-household", serviceUrl, device, pairingCode, at }),
    recoverPendingHouseholdSetup: ({ deviceId }) => resumeSetup(deviceId),
    finalizeHouseholdSetup: finalizeSetup,

    async createPairingInvite(request) {
      const invite = requireRecord(await askAsMember({ action: "create-pairing-invite", ...request }));
      if (!isText(invite.pairingCode) || !isText(invite.expiresAt)) fail("invalid-response", INVALID);
      return invite as unknown as PairingInvite;
    },
    async cancelPairingInvite(request) {
      await askAsMember({ action: "cancel-pairing-invite", ...request });
    },
    async listDevices(request) {
      const devices = await askAsMember({ action: "list-devices", ...request });
      if (!Array.isArray(devices) || !devices.every(isDevice)) fail("invalid-response", INVALID);
      return devices as ListedDevice[];
    },
    async renameDevice(request) {
      const device = await askAsMember({ action: "rename-device", ...request });
      return isDevice(device) ? device : fail("invalid-response", INVALID);
    },

    async revokeDevice({ at, ...request }) {
      if (request.targetDeviceId === request.requestingDeviceId) {
        return { householdDeleted: await removeSelf({ action: "revoke-device", ...request }, at) };
      }
      const { householdDeleted } = requireRecord(await askAsMember({ action: "revoke-device", ...request, at }));
      return { householdDeleted: householdDeleted === true };
    },
    async deleteHousehold({ householdId, deviceId, at }) {
      await removeSelf({ action: "delete-household", householdId, requestingDeviceId: deviceId }, at);
    },
  };
}

function isDevice(value: unknown): value is HouseholdDevice {
  return isRecord(value) && isText(value.deviceId) && isText(value.displayName);
}
