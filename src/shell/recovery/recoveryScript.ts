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
  const isRepeated = previous?.buildId === buildId && Date.now() - previous.at < RECOVERY_RETRY_MS;
  if (!navigator.onLine || isRepeated) return;
  // Marked before the first wait: several files may fail together.
  keepWindowValue(RUNTIME_RECOVERY_MARKER_KEY, JSON.stringify({ buildId, at: Date.now() }));

  const liveBuildId = await readLiveBuildId();
  await settleWithin(resetOfflineFiles(), RESET_MS);
  const { provendiScreen: screen } = membersOf(history.state);
  const wanted = typeof screen === "string" ? { screen } : undefined;
  reopenPage({ appBuild: liveBuildId || buildId, runtimeRecovery: String(Date.now()), ...wanted });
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
    const frame = document.querySelector("[data-provendi-client-mounted]");
    if (frame?.getAttribute("data-provendi-client-mounted") !== "true") void recover();
  }, HYDRATION_TIMEOUT_MS);
}
