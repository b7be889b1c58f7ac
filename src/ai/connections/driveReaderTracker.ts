import { DRIVE_READER_CHANGE_EVENT, readDriveReaderStatus } from "../accounts/drive/driveConnection";
import type { DriveReaderStatus } from "../accounts/drive/driveStatus";
import { RECIPE_READER_CHANGE_EVENT, readRecipeReaderChoice } from "./recipeReaderChoice";

export interface TrackedDriveReader {
  /** The last answer of the reader. */
  readonly snapshot?: DriveReaderStatus;
  /** Also while another check is due. */
  readonly isChecking: boolean;
  readonly hasFailed: boolean;
  /** Whether it is the user's reader for photos. */
  readonly isSelected: boolean;
  readonly isReady: boolean;
  readonly message: string;
}

export interface DriveReaderTracker {
  refresh(): void;
  /** Shows what an action is about, until the next check. */
  say(message: string): void;
  stop(): void;
}

export const UNTRACKED: TrackedDriveReader = {
  isChecking: true,
  hasFailed: false,
  isSelected: false,
  isReady: false,
  message: "Checking Google photo reading…",
};

const NOTICE_MS = 100;
const LONGEST_POLL_MS = 5000;
const LONGEST_POLLING_MS = 120_000;
const RETRY_MS = 31_000;
const MOST_RETRIES = 3;

const OFFLINE = "Offline · your photos stay here. Google will be checked when the connection returns.";
const RETRYING =
  "Google is temporarily unavailable. Trying your saved connection again automatically… Your photos stay here.";
const TOO_SLOW =
  "Google’s connection check is taking longer than expected. Your photos stay here. Choose Check Google connection to try again.";
const UNCHECKED =
  "Google connection could not be checked. Your photos stay here. Choose Check Google connection to try again.";

/**
 * Keeps an eye on the Google photo reader while the page is visible and online. A reader that is only busy is asked
 * again soon, a chosen one that fails a few times.
 */
export function trackDriveReader(
  publish: (reader: TrackedDriveReader) => void,
  { onlyWhenSelected = false } = {},
): DriveReaderTracker {
  let reader = UNTRACKED;
  let running: AbortController | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let retries = 0;
  let polls = 0;
  let busySince: number | undefined;

  const change = (changes: Partial<TrackedDriveReader>) => {
    reader = { ...reader, ...changes };
    publish(reader);
  };

  function cancel(): void {
    clearTimeout(timer);
    running?.abort();
    running = undefined;
  }

  /** Asks again by itself. Meanwhile it counts as being checked. */
  function schedule(delay: number): void {
    timer = setTimeout(check, delay);
    change({ isChecking: true });
  }

  function refresh(): void {
    retries = 0;
    polls = 0;
    busySince = undefined;
    void check();
  }

  async function check(): Promise<void> {
    cancel();
    const isSelected = readRecipeReaderChoice().reader === "google-drive";
    const isWanted = isSelected || !onlyWhenSelected;
    if (!isWanted || document.visibilityState === "hidden") {
      return change({ isSelected, isChecking: false, ...(!isWanted && { isReady: false }) });
    }
    if (!navigator.onLine) return change({ isSelected, isChecking: false, isReady: false, message: OFFLINE });
    const own = new AbortController();
    running = own;
    const message = "Checking your saved Google connection…";
    change({ isSelected, isChecking: true, isReady: false, hasFailed: false, message });
    const snapshot = await readDriveReaderStatus(own.signal).catch(() => undefined);
    if (own.signal.aborted) return;
    running = undefined;
    if (snapshot) judge(snapshot, isSelected);
    else retry(isSelected, MOST_RETRIES, { hasFailed: true, message: UNCHECKED });
  }

  function judge(snapshot: DriveReaderStatus, isSelected: boolean): void {
    const { supported, connection, operation } = snapshot;
    const { state, message } = connection;
    change({ snapshot, message, isChecking: false });
    const needsCleanup = state === "recovery-required" || operation?.status === "recovery-required";
    if (supported && !needsCleanup && (state === "checking" || state === "connecting")) {
      poll();
      return;
    }
    busySince = undefined;
    polls = 0;
    if (!supported || needsCleanup) return;
    if (state === "ready" && connection.capabilityVerified) {
      retries = 0;
      change({ isReady: true });
    }
    const isAndroid = /android/i.test(navigator.userAgent);
    if (state === "unavailable") retry(isSelected, MOST_RETRIES);
    if (state === "sign-in-required" && isAndroid) retry(isSelected, 1);
  }

  function poll(): void {
    busySince ??= Date.now();
    if (Date.now() - busySince > LONGEST_POLLING_MS) change({ hasFailed: true, message: TOO_SLOW });
    else schedule(Math.min(1000 * 2 ** polls++, LONGEST_POLL_MS));
  }

  function retry(isSelected: boolean, most: number, otherwise: Partial<TrackedDriveReader> = {}): void {
    const isWorthIt = isSelected && retries < most;
    change({ ...otherwise, isChecking: false, ...(isWorthIt && { message: RETRYING }) });
    if (!isWorthIt) return;
    retries += 1;
    schedule(RETRY_MS);
  }

  function notice(): void {
    cancel();
    if (!navigator.onLine) refresh();
    else if (document.visibilityState === "hidden") change({ isChecking: false });
    else {
      change({ isChecking: true, isReady: false });
      timer = setTimeout(refresh, NOTICE_MS);
    }
  }

  const listening = new AbortController();
  const names = ["online", "offline", "focus", DRIVE_READER_CHANGE_EVENT, RECIPE_READER_CHANGE_EVENT];
  for (const name of names) window.addEventListener(name, notice, { signal: listening.signal });
  document.addEventListener("visibilitychange", notice, { signal: listening.signal });
  refresh();

  return {
    refresh,
    say: (message) => change({ message }),
    stop() {
      listening.abort();
      cancel();
    },
  };
}
