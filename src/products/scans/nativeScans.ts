import { withoutAbsent } from "../../base/recordFields";
import { isSameValue } from "../../base/sameValue";
import { readDeviceProfile } from "../../device/deviceProfile";
import { assertDataEpochCurrent, readDataEpoch } from "../../storage/dataEpoch";
import { STORAGE_KEYS } from "../../storage/keys";
import { removeNativeScanMedia, saveScanPhotos } from "../../storage/media/scanPhotoSets";
import { writePlanned } from "../../storage/plannedWrite";
import { storedList } from "../../storage/storedList";
import type { StorageBatchEntry } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { isNativeScan, sharedCaptureRecordId } from "./scanGuard";
import type { NativeScan, ScanKind, ScanPhotoRole, SharedCaptureTask } from "./scanRecords";

/** What the household has scanned and not finished, and what became of it. */
export const scanList = storedList<NativeScan>({ key: STORAGE_KEYS.nativeScans, isRow: isNativeScan });

export const readNativeScans = scanList.read;

/** The same for those who can't go on without them. */
export function readNativeScansStrict(): readonly NativeScan[] {
  const { value, status } = readNativeScans();
  if (status === "malformed") throw new Error("The scan inbox is unreadable. Nothing was changed.");
  return value;
}

/** Plans the scans anew from those that are stored now, and writes them. */
export function changeNativeScans(change: (scans: readonly NativeScan[]) => readonly NativeScan[]): void {
  writePlanned([STORAGE_KEYS.nativeScans], () => {
    const scans = readNativeScansStrict();
    const changed = change(scans);
    return { writes: changed === scans ? [] : [scanList.planWrite(changed)] };
  });
}

/** Belongs to the write that finishes a scan for good. Throws where somebody has done so already. */
export function planFinishedScan(id: string): StorageBatchEntry {
  const scans = readNativeScansStrict();
  const others = scans.filter((scan) => scan.id !== id);
  if (others.length < scans.length) return scanList.planWrite(others);
  throw new Error("This scan was finished or removed meanwhile, here or on another device. Nothing was changed.");
}

export function findSharedCapture(groupId: string): NativeScan | undefined {
  return readNativeScansStrict().find(({ id }) => id === sharedCaptureRecordId(groupId));
}

interface NewSharedCapture
  extends Pick<SharedCaptureTask, "groupId" | "pantryId" | "bookId" | "currency" | "text" | "barcodeLookup"> {
  readonly kind: ScanKind;
  /** In the order of their roles. */
  readonly photos: readonly Blob[];
  readonly photoRoles: readonly ScanPhotoRole[];
  /** This device goes on with it. Otherwise it waits for whichever does. */
  readonly isClaimed?: boolean;
}

/**
 * Keeps a scan with its photos, for any device of the household to finish. To keep the same one again changes nothing, so
 * whoever doesn't know whether it was kept may repeat it.
 */
export async function createSharedCaptureTask({
  kind,
  photos,
  isClaimed,
  ...facts
}: NewSharedCapture): Promise<NativeScan> {
  const epoch = readDataEpoch();
  const now = new Date().toISOString();
  const { groupId } = facts;
  const sourceDeviceId = readDeviceProfile().deviceId;
  const processingDeviceId = isClaimed ? sourceDeviceId : undefined;
  const scan: NativeScan = {
    schemaVersion: 1,
    id: sharedCaptureRecordId(groupId),
    kind,
    pageCount: photos.length,
    sourceDeviceId,
    capturedAt: now,
    updatedAt: now,
    nativeScanMediaId: groupId,
    captureTask: withoutAbsent<SharedCaptureTask>({ version: 1, status: "pending", ...facts, processingDeviceId }),
  };
  if (!isNativeScan(scan)) throw new Error("The selected scan could not be staged because its details are invalid.");
  if (findSharedCapture(groupId)) return requireSame(scan);
  await saveScanPhotos(groupId, photos);
  try {
    return await withStoredData(() => {
      assertDataEpochCurrent(epoch);
      changeNativeScans((scans) => (scans.some(({ id }) => id === scan.id) ? scans : [scan, ...scans]));
      return requireSame(scan);
    });
  } catch (error) {
    // Unless another window has kept the same scan meanwhile, nothing names them.
    if (!readNativeScans().value.some(({ id }) => id === scan.id)) {
      await removeNativeScanMedia(groupId).catch(() => undefined);
    }
    throw error;
  }
}

/** The scan as it is stored: it may have been kept before. */
function requireSame(scan: NativeScan): NativeScan {
  const stored = findSharedCapture(scan.captureTask!.groupId)!;
  const [before, after] = [stored, scan].map(({ kind, pageCount, captureTask }) => {
    const { photoRoles, text = "" } = captureTask!;
    return { kind, pageCount, photoRoles, text };
  });
  if (isSameValue(before, after)) return stored;
  throw new Error("This scan already contains different originals. Start a new scan.");
}
