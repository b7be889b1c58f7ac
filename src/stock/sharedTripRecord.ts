import { isFilledText, isRecord } from "../base/guards";

/** The step of a shared shopping trip under which a device wrote a record. */
export interface SharedTripFence {
  readonly tripId: string;
  readonly ownershipGeneration: number;
  readonly activityId: string;
}

export function isSharedTripFence(value: unknown): value is SharedTripFence {
  return (
    isRecord(value) &&
    Object.keys(value).length === 3 &&
    isFenceId(value.tripId) &&
    isFenceId(value.activityId) &&
    Number.isSafeInteger(value.ownershipGeneration) &&
    Number(value.ownershipGeneration) >= 1
  );
}

function isFenceId(value: unknown): value is string {
  return isFilledText(value) && value.length <= 200;
}
