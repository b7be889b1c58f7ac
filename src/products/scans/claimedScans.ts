import { readDeviceProfile } from "../../device/deviceProfile";
import { changeNativeScans, findSharedCapture, readNativeScans } from "./nativeScans";
import { withoutClaim } from "./scanChanges";
import { isNativeScan, sharedCaptureRecordId } from "./scanGuard";
import type { NativeScan, SharedCaptureTask } from "./scanRecords";

/** A scan that some device works on, or will. */
export type TaskScan = NativeScan & { readonly captureTask: SharedCaptureTask };

export function findTaskScan(groupId: string): TaskScan | undefined {
  const scan = findSharedCapture(groupId);
  return scan?.captureTask ? (scan as TaskScan) : undefined;
}

/** Whether another device of the household has taken a scan on, or somebody is done with it. */
export function isScanTakenElsewhere(groupId: string): boolean {
  const id = sharedCaptureRecordId(groupId);
  const { status, processingDeviceId: holder } =
    readNativeScans().value.find((scan) => scan.id === id)?.captureTask ?? {};
  return status === "completed" || (holder !== undefined && holder !== readDeviceProfile().deviceId);
}

/** The scan, if this device is the one that works on it. Throws the sentence that says why it can't. */
export function requireClaimedScan(groupId: string): TaskScan {
  const scan = findTaskScan(groupId);
  if (!scan) throw new Error("This shared scan is no longer available. Nothing was stocked.");
  const { status, processingDeviceId } = scan.captureTask;
  if (status === "completed") throw new Error("This scan has already been completed.");
  if (processingDeviceId !== readDeviceProfile().deviceId) {
    throw new Error("This scan is being processed on another device.");
  }
  return scan;
}

/** Changes a scan that this device works on, and gives it as it became. The same scan back stores nothing. */
export function changeClaimedScan(groupId: string, change: (scan: TaskScan) => TaskScan): TaskScan {
  let changed: TaskScan | undefined;
  changeNativeScans((scans) => {
    const before = requireClaimedScan(groupId);
    changed = change(before);
    return changed === before ? scans : replaceScan(scans, changed);
  });
  return changed!;
}

/** The scan with these facts of its task. Throws where they make no sense together. */
export function withTaskFacts(scan: TaskScan, facts: Partial<SharedCaptureTask>): TaskScan {
  const task = Object.entries({ ...scan.captureTask, ...facts }).filter(([, value]) => value !== undefined);
  const captureTask = Object.fromEntries(task) as unknown as SharedCaptureTask;
  const { length: pageCount } = captureTask.photoRoles;
  const changed = { ...scan, pageCount, captureTask, updatedAt: new Date().toISOString() };
  if (isNativeScan(changed)) return changed;
  throw new Error("The saved product details are invalid; original evidence was kept.");
}

export function replaceScan(scans: readonly NativeScan[], scan: NativeScan): readonly NativeScan[] {
  return scans.map((one) => (one.id === scan.id ? scan : one));
}

/** Any device of the household may go on with it from now on. */
export function releaseScan(groupId: string): void {
  changeClaimedScan(groupId, (scan) => withoutClaim(scan) as TaskScan);
}
