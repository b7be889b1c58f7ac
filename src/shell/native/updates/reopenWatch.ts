/*
 * Opens the Android update link again when the stored hand-over record says that it is due. Events
 * of the window and a timer lead to `tick`, which lets `step` judge the record and then either
 * opens the link, sets the next timer or lets the loop end. All windows share the record, so
 * changes to it are made in turn through `withStoredData`, while each window has a timer of its
 * own.
 */
import { withStoredData } from "../../../storage/withStoredData";
import type { InstalledNativeApp, NativeUpdateManifest } from "./manifest";
import type { NativeUpdateState } from "./nativeUpdates";
import {
  AFTER_RETRY_MS,
  type AndroidReopenHandoff,
  decideHandoffRetry,
  readAndroidReopenHandoff,
  writeAndroidReopenHandoff,
} from "./reopenHandoff";

const TICK_MS = 1000;

interface ReopenWatch {
  readonly app: InstalledNativeApp;
  readonly readStatus: () => NativeUpdateState;
  readonly reopen: (manifest: NativeUpdateManifest) => void;
}

/** Follows an update that the Android app was asked to install, until it is there or nothing more can be done. */
export function watchReopening({ app, readStatus, reopen }: ReopenWatch) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;

  const schedule = (delay = TICK_MS) => {
    clearTimeout(timer);
    // Without a record no timer is set and the loop rests until a check, an install or a window
    // event calls this again.
    if (!isOver && readAndroidReopenHandoff()) timer = setTimeout(tick, delay);
  };
  const tick = async () => {
    try {
      // In its turn: of several windows, one opens the link.
      const { delay, isDue } = await withStoredData(() => step(app, readStatus()));
      const { manifest } = readStatus();
      // The watch may have been stopped while this window waited for its turn, so `isOver` is
      // looked at again.
      if (isDue && manifest && !isOver) reopen(manifest);
      if (delay !== null) schedule(delay);
    } catch {
      schedule();
    }
  };

  const leave = () => {
    const markHidden = () => {
      const handoff = readAndroidReopenHandoff();
      if (handoff?.hiddenAt === null) {
        // A clock that was put back mustn't place the leaving before the start: `parseHandoff`
        // would then refuse the record.
        writeAndroidReopenHandoff({ ...handoff, hiddenAt: Math.max(handoff.startedAt, Date.now()) });
      }
    };
    // A first look spares the wait for a turn when there is nothing to mark. `markHidden` looks
    // again, since another window may have written meanwhile.
    if (readAndroidReopenHandoff()?.hiddenAt === null) withStoredData(markHidden).catch(() => {});
    schedule();
  };
  const comeBack = () => schedule(0);
  const changeVisibility = () => (document.hidden ? leave() : comeBack());
  const listening = new AbortController();
  const { signal } = listening;
  window.addEventListener("blur", leave, { signal });
  window.addEventListener("pagehide", leave, { signal });
  window.addEventListener("focus", comeBack, { signal });
  window.addEventListener("pageshow", comeBack, { signal });
  document.addEventListener("visibilitychange", changeVisibility, { signal });
  schedule();
  return {
    schedule,
    stop(): void {
      isOver = true;
      listening.abort();
      clearTimeout(timer);
    },
  };
}

/** What the record says now, and when to look again. */
function step(
  app: InstalledNativeApp,
  { manifest, platform, state }: NativeUpdateState,
): { delay: number | null; isDue?: true } {
  const now = Date.now();
  const handoff = readAndroidReopenHandoff(now);
  if (!handoff) return { delay: null };
  // The installed version is the one that was handed over, so the update has arrived.
  if (app.version === handoff.releaseVersion) return end();
  if (!manifest || platform !== "android") return { delay: TICK_MS };
  const isSame = manifest.releaseVersion === handoff.releaseVersion && manifest.updateNumber === handoff.updateNumber;
  if (!isSame || state === "current") return end();
  // Has to come before the return is noted, or a tick in the background would count as coming
  // back.
  if (document.hidden) return { delay: TICK_MS };
  let back: AndroidReopenHandoff = handoff;
  if (handoff.hiddenAt !== null && handoff.returnedAt === null) {
    back = { ...handoff, returnedAt: Math.max(handoff.hiddenAt, now) };
    writeAndroidReopenHandoff(back);
  }
  const dueAt = decideHandoffRetry(back);
  if (dueAt === null) return { delay: null };
  if (dueAt > now) return { delay: dueAt - now };
  // Counted before the link is opened, so the next window in turn finds the retry and waits.
  // Someone who leaves at 0 and returns after 5000 ms has the link opened at 5000 and again at
  // 13,000; then the count is 2 and `decideHandoffRetry` gives null.
  writeAndroidReopenHandoff({ ...back, retryCount: back.retryCount + 1, lastRetryAt: now });
  return { delay: AFTER_RETRY_MS, isDue: true };
}

function end(): { delay: null } {
  writeAndroidReopenHandoff(null);
  return { delay: null };
}
