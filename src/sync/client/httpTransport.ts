import { isFiniteNumber, isListOf, isRecord, isText } from "../../base/guards";
import { collapseSpaces } from "../../base/text";
import type { HouseholdDevice, ListedDevice, PairingInvite } from "../service/protocol";
import { PRODUCT_STOCK_PROTOCOL_VERSION, PULL_PAGE_SIZE } from "../service/records";
import { askAsMember, fail, requireRecord } from "./householdRequests";
import { isPhotoSet, isPullPage, isPushResult, isWantedPhoto } from "./recordAnswers";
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
    joinHousehold: (request) => setUpHousehold({ action: "join-household", serviceUrl, ...request }),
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

    async pull(request) {
      const page = await askAsMember({
        action: "pull",
        productStockVersion: PRODUCT_STOCK_PROTOCOL_VERSION,
        limit: PULL_PAGE_SIZE,
        ...request,
      });
      if (!isPullPage(page, request.afterHouseholdRevision)) {
        fail("invalid-response", "The household pull response is invalid.");
      }
      return page;
    },
    async findPhotos(request) {
      const sets = await askAsMember({ action: "find-media", ...request });
      return isListOf(sets, isPhotoSet) ? sets : fail("invalid-response", INVALID);
    },
    async offerPhotos(request) {
      const wanted = await askAsMember({ action: "offer-media", ...request });
      return isListOf(wanted, isWantedPhoto) ? wanted : fail("invalid-response", INVALID);
    },
    async uploadPhotoPiece(request) {
      const { received } = requireRecord(await askAsMember({ action: "upload-media", ...request }));
      return isFiniteNumber(received) ? { received } : fail("invalid-response", INVALID);
    },
    async downloadPhotoPiece(request) {
      const piece = await askAsMember({ action: "download-media", ...request });
      if (piece === null) return null;
      const { bytesBase64 } = requireRecord(piece);
      return isText(bytesBase64) ? { bytesBase64 } : fail("invalid-response", INVALID);
    },
    async push(request) {
      const result = await askAsMember({
        action: "push",
        productStockVersion: PRODUCT_STOCK_PROTOCOL_VERSION,
        ...request,
      });
      if (!isPushResult(result, request.envelopes)) {
        fail("invalid-response", "The household push response is invalid.");
      }
      return result;
    },
  };
}

function isDevice(value: unknown): value is HouseholdDevice {
  return isRecord(value) && isText(value.deviceId) && isText(value.displayName);
}
