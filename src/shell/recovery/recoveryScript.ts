import { membersOf } from "../../base/guards";
import { settleWithin } from "../../base/settleWithin";
import { keepWindowValue, readWindowValue } from "../../storage/windowStore";
import { BUILD_FOLDER } from "../buildFolder";
import { APP_RELEASE } from "../release";
import {
  ANDROID_WORKER_UPGRADE_KEY,
  isInstalledAndroid,
  isOfThisBuild,
  RUNTIME_RECOVERY_MARKER_KEY,
  readRecoveryAttempt,
  reopenPage,
  resetOfflineFiles,
  UNCACHED,
} from "./runtimeRecovery";
import { isStaleFileMessage, messageFor } from "./staleFiles";

/**
 * The page's second script. It stands ready before the app does, and when a file of this build can't be had, it opens
 * the page anew, which brings the newest build. The household's records stay untouched.
 */
const RECOVERY_RETRY_MS = 12_000;
const HYDRATION_TIMEOUT_MS = 8000;
const LOOKUP_MS = 500;
const RESET_MS = 900;

markInstalledAndroidWorkerUpgrade();
// Only the capture phase sees scripts that fail to load.
window.addEventListener("error", onError, true);
window.addEventListener("unhandledrejection", ({ reason }) => {
  if (isStaleFileMessage(messageFor(reason))) void recover();
});
if (isInstalledAndroid()) {
  // Not on DOMContentLoaded: that waits for the very scripts that may never come.
  if (document.readyState !== "loading") startAndroidHydrationWatchdog();
  else document.addEventListener("readystatechange", startAndroidHydrationWatchdog, { once: true });
}

function onError(event: ErrorEvent): void {
  const isOwnScript = event.target instanceof HTMLScriptElement && event.target.src.includes(BUILD_FOLDER);
  if (isOwnScript || isStaleFileMessage(messageFor(event.error) || messageFor(event))) void recover();
}

async function recover(): Promise<void> {
  const { buildId } = APP_RELEASE;
  const previous = readRecoveryAttempt(readWindowValue(RUNTIME_RECOVERY_MARKER_KEY));
  const blockedFor = previous?.buildId === buildId ? previous.at + RECOVERY_RETRY_MS - Date.now() : 0;
  if (!navigator.onLine || blockedFor > 0) {
    recoverLater(blockedFor);
    return;
  }
  // Marked before the first wait: several files may fail together.
  keepWindowValue(RUNTIME_RECOVERY_MARKER_KEY, JSON.stringify({ buildId, at: Date.now() }));

  const liveBuildId = await readLiveBuildId();
  await settleWithin(resetOfflineFiles(), RESET_MS);
  const { provendiScreen: screen } = membersOf(history.state);
  const wanted = typeof screen === "string" ? { screen } : undefined;
  reopenPage({ appBuild: liveBuildId || buildId, runtimeRecovery: String(Date.now()), ...wanted });
}

let isWaiting = false;

/** A page that has started tells of what is missing and tries again. One that never did has nobody else to ask. */
function recoverLater(delay: number): void {
  if (isWaiting || readStarted() !== "false") return;
  isWaiting = true;
  const recoverNow = () => {
    isWaiting = false;
    if (readStarted() === "false") void recover();
  };
  if (navigator.onLine) setTimeout(recoverNow, Math.min(delay, RECOVERY_RETRY_MS));
  else window.addEventListener("online", recoverNow, { once: true });
}

/** Whether the frame of the built page has been taken over. An error page in its place has no answer. */
function readStarted(): string | undefined {
  return document.querySelector<HTMLElement>("[data-provendi-client-mounted]")?.dataset.provendiClientMounted;
}

async function readLiveBuildId(): Promise<string> {
  try {
    const address = `/api/app-version?runtimeRecovery=${Date.now()}`;
    const answer = await fetch(address, { ...UNCACHED, signal: AbortSignal.timeout(LOOKUP_MS) });
    const live = answer.ok ? ((await answer.json()) as { buildId?: unknown } | null) : null;
    return typeof live?.buildId === "string" ? live.buildId.trim() : "";
  } catch {
    return "";
  }
}

/** The installed Android application moves to this build's worker at once: see `startServiceWorker`. */
function markInstalledAndroidWorkerUpgrade(): void {
  if (!isInstalledAndroid() || !navigator.serviceWorker) return;
  const { controller } = navigator.serviceWorker;
  const isDue = controller !== null && !isOfThisBuild(controller);
  keepWindowValue(ANDROID_WORKER_UPGRADE_KEY, isDue ? APP_RELEASE.buildId : null);
}

/** There the user sees no browser's error and has no reload button. */
function startAndroidHydrationWatchdog(): void {
  setTimeout(() => {
    if (readStarted() !== "true") void recover();
  }, HYDRATION_TIMEOUT_MS);
}
