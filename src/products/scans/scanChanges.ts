import { isSameValue } from "../../base/sameValue";
import type { NativeScan } from "./scanRecords";

/**
 * What speaks against a device's change of a scan that the household has, as a sentence. A scan that waits belongs to
 * whoever took it, and one that is claimed to whoever works on it: so nobody does the same work twice. Nothing is given
 * as `next` for a deletion.
 */
export function checkSharedCaptureChange(
  held: NativeScan,
  next: NativeScan | undefined,
  senderId: string,
): string | undefined {
  const before = held.captureTask;
  if (!before) return undefined;
  const holder = before.processingDeviceId;
  if (!next) {
    const isWorkedOn = holder !== undefined || before.status === "completed";
    return isWorkedOn
      ? "This scan is being processed or is completed. Keep its shared completion evidence."
      : undefined;
  }
  const after = next.captureTask;
  if (!after || next.kind !== held.kind || next.sourceDeviceId !== held.sourceDeviceId) {
    return "The shared scan identity cannot be replaced.";
  }
  const claimant = after.processingDeviceId;
  if (held.kind === "receipt" && claimant === senderId && isCompletionAlone(held, next)) return undefined;
  if (before.status === "completed") return "This shared scan has already been completed.";
  if (holder !== undefined && holder !== senderId) return "This scan is being processed on another device.";
  if (claimant !== undefined && claimant !== senderId) {
    return holder ? "A processing scan cannot be taken over." : "A scan claim must identify its requesting device.";
  }
  if (holder === undefined && claimant === undefined && senderId !== held.sourceDeviceId) {
    return "Only the source may edit an unclaimed scan.";
  }
  const isClaimed = holder === senderId && claimant === senderId;
  return after.status === "completed" && !isClaimed ? "Claim this scan before completing it." : undefined;
}

/** A till slip is completed with its trip, on whatever device that is. */
function isCompletionAlone(held: NativeScan, next: NativeScan): boolean {
  const [before, after] = [held, next].map(({ updatedAt: _time, captureTask, ...facts }) => {
    const { status: _status, completedAt: _completed, processingDeviceId: _device, ...task } = captureTask!;
    return { ...facts, task };
  });
  return next.captureTask?.status === "completed" && isSameValue(before, after);
}

/** The scan as it waits for any device to take it on. */
export function withoutClaim(scan: NativeScan): NativeScan {
  if (scan.captureTask?.status !== "pending" || !scan.captureTask.processingDeviceId) return scan;
  const { processingDeviceId: _device, ...captureTask } = scan.captureTask;
  return { ...scan, captureTask };
}
