import { readDeviceProfile } from "../../device/deviceProfile";
import {
  findTaskScan,
  releaseScan,
  replaceScan,
  requireClaimedScan,
  withTaskFacts,
} from "../../products/scans/claimedScans";
import { changeNativeScans } from "../../products/scans/nativeScans";
import { withStoredData } from "../../storage/withStoredData";

/**
 * Takes a saved scan on, so that nobody else does. In a household all its devices have to hear of it first; what this one
 * has taken on before needs no network.
 */
export async function claimScannedProduct(groupId: string): Promise<void> {
  const household = readDeviceProfile().linkedHouseholdId ? await openHousehold(groupId) : undefined;
  if (!household) return void (await claim(groupId));
  if (isClaimedHere(groupId) && !household.isClaimWaiting()) return;
  await household.sync();
  const isNew = await claim(groupId);
  try {
    if (isNew) await household.sync();
  } catch (error) {
    await withStoredData(() => releaseScan(groupId)).catch(() => undefined);
    throw error;
  }
  requireClaimedScan(groupId);
}

const isClaimedHere = (groupId: string) =>
  findTaskScan(groupId)?.captureTask.processingDeviceId === readDeviceProfile().deviceId;

/** Says whether it wasn't this device's before. */
function claim(groupId: string): Promise<boolean> {
  return withStoredData(() => {
    const scan = findTaskScan(groupId);
    if (!scan || scan.captureTask.status === "completed") {
      throw new Error("This scan has already been completed or removed.");
    }
    const { processingDeviceId: holder } = scan.captureTask;
    const { deviceId } = readDeviceProfile();
    if (holder !== undefined && holder !== deviceId) {
      throw new Error("Processing on another device. Finish there or return it to Inbox.");
    }
    const isNew = holder === undefined;
    if (isNew) changeNativeScans((scans) => replaceScan(scans, withTaskFacts(scan, { processingDeviceId: deviceId })));
    return isNew;
  });
}

/** Its code comes only where there is one. */
async function openHousehold(groupId: string) {
  const [{ syncProvendiHousehold }, { isMemberWaiting }, { buildSyncRecordKey }] = await Promise.all([
    import("../../sync/client/householdSync"),
    import("../../sync/client/waitingChanges"),
    import("../../sync/service/recordKeys"),
  ]);
  const id = findTaskScan(groupId)?.id ?? "";
  const recordKey = buildSyncRecordKey("native-scans", "native-scan", id);
  return {
    sync: syncProvendiHousehold,
    isClaimWaiting: () => isMemberWaiting(recordKey, ["captureTask", "processingDeviceId"]),
  };
}
