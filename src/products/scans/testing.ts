import { sharedCaptureRecordId } from "./scanGuard";
import type { NativeScan, SharedCaptureTask } from "./scanRecords";

const TIME = "2027-01-01T08:00:00.000Z";

/** A product's barcode photo that the phone has taken; give the members that matter. */
export function scanOf(
  groupId: string,
  task: Partial<SharedCaptureTask> = {},
  members: Partial<NativeScan> = {},
): NativeScan {
  const captureTask: SharedCaptureTask = {
    version: 1,
    groupId,
    photoRoles: ["barcode"],
    status: "pending",
    ...task,
  };
  return {
    schemaVersion: 1,
    id: sharedCaptureRecordId(groupId),
    kind: "product",
    pageCount: captureTask.photoRoles.length,
    sourceDeviceId: "phone",
    capturedAt: TIME,
    updatedAt: TIME,
    nativeScanMediaId: groupId,
    captureTask,
    ...members,
  };
}
