import { isFiniteNumber, isRecord, parseJson } from "../../../base/guards";
import { getDeviceStore } from "../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../storage/keys";
import { removeStoredValue, writeStoredValue } from "../../../storage/storedValues";
import { keepWindowValue, readWindowValue } from "../../../storage/windowStore";
import { isCount, isReleaseVersion, type NativeUpdateManifest } from "./manifest";

/**
 * The Android app has been asked to install an update, in a link that it may have missed: who comes back without the
 * update has the link opened again, twice at most. All windows share the record.
 */
export interface AndroidReopenHandoff {
  readonly schemaVersion: 2;
  readonly releaseVersion: string;
  readonly updateNumber: number;
  readonly startedAt: number;
  readonly hiddenAt: number | null;
  readonly returnedAt: number | null;
  readonly retryCount: number;
  readonly lastRetryAt: number | null;
}

const KEY = STORAGE_KEYS.androidReopenHandoff;
const LONGEST_LIFE_MS = 15 * 60_000;
/** How far a clock may be put back meanwhile. */
const CLOCK_DIFFERENCE_MS = 60_000;
const MOST_RETRIES = 2;

export function beginHandoff(
  { releaseVersion, updateNumber }: NativeUpdateManifest,
  now: number,
): AndroidReopenHandoff {
  return {
    schemaVersion: 2,
    releaseVersion,
    updateNumber,
    startedAt: now,
    hiddenAt: now,
    returnedAt: null,
    retryCount: 0,
    lastRetryAt: null,
  };
}

/** One that is damaged or too old counts as none. */
export function readAndroidReopenHandoff(now = Date.now()): AndroidReopenHandoff | null {
  const stored = parseHandoff(getDeviceStore()?.getItem(KEY), now);
  return stored ?? parseHandoff(readWindowValue(KEY), now);
}

export function writeAndroidReopenHandoff(handoff: AndroidReopenHandoff | null): void {
  keepWindowValue(KEY, null);
  try {
    if (handoff) writeStoredValue(KEY, handoff);
    else if (getDeviceStore()?.getItem(KEY) != null) removeStoredValue(KEY);
  } catch {
    // A full device keeps it for this window at least.
    keepWindowValue(KEY, handoff && JSON.stringify(handoff));
  }
}

export function parseHandoff(text: string | null | undefined, now: number): AndroidReopenHandoff | null {
  const stored = parseJson(text ?? "");
  if (!isRecord(stored) || !isReleaseVersion(stored.releaseVersion) || !isCount(stored.updateNumber)) return null;
  const { startedAt, hiddenAt, returnedAt, lastRetryAt, retryCount } = stored;
  const follows = (time: unknown, before: unknown) =>
    time === null ||
    (isFiniteNumber(time) && isFiniteNumber(before) && time >= before && time <= now + CLOCK_DIFFERENCE_MS);
  const isValid =
    stored.schemaVersion === 2 &&
    isFiniteNumber(startedAt) &&
    startedAt <= now + CLOCK_DIFFERENCE_MS &&
    startedAt >= now - LONGEST_LIFE_MS &&
    follows(hiddenAt, startedAt) &&
    follows(returnedAt, hiddenAt) &&
    follows(lastRetryAt, returnedAt) &&
    [0, 1, MOST_RETRIES].includes(retryCount as number) &&
    (retryCount === 0) === (lastRetryAt === null);
  return isValid ? (stored as unknown as AndroidReopenHandoff) : null;
}

const SHORTEST_ABSENCE_MS = 4000;
const AFTER_SHORT_ABSENCE_MS = 6000;
export const AFTER_RETRY_MS = 8000;

/** When the link is to be opened again, or null when it isn't. Whoever was away for a moment may not have tried yet. */
export function decideHandoffRetry(handoff: AndroidReopenHandoff): number | null {
  const { startedAt, hiddenAt, returnedAt, retryCount, lastRetryAt } = handoff;
  if (hiddenAt === null || returnedAt === null || retryCount >= MOST_RETRIES) return null;
  if (lastRetryAt !== null) return lastRetryAt + AFTER_RETRY_MS;
  if (returnedAt - hiddenAt >= SHORTEST_ABSENCE_MS) return returnedAt;
  return Math.max(startedAt + SHORTEST_ABSENCE_MS, returnedAt + AFTER_SHORT_ABSENCE_MS);
}
