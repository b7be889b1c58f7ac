import { settleWithin } from "../../base/settleWithin";
import { runWhenIdle } from "../../base/whenIdle";
import { keepWindowValue } from "../../storage/windowStore";
import { type KeptValue, useKept } from "../kept";
import type { Page } from "../pagePart";
import { RUNTIME_RECOVERY_MARKER_KEY, reopenPage, resetOfflineFiles, UNCACHED } from "../recovery/runtimeRecovery";
import { APP_RELEASE, isSameBuild, parseLiveRelease, type WebVersionStatus } from "../release";
import { noteServerTime } from "./serverTime";

const CHECK_EVERY_MS = 120_000;
const LONGEST_CHECK_MS = 12_000;
const LONGEST_ACTIVATION_MS = 8000;
const LONGEST_LEAVE_MS = 10_000;

export const webVersionStatus: KeptValue<WebVersionStatus> = {
  initial: { state: "checking", current: APP_RELEASE, live: null, checkedAt: null, reloading: false },
};

/** Whether the server serves another build by now, for whoever shows it. */
export function useWebVersionCheck(page: Page) {
  const [status] = useKept(page, webVersionStatus);
  return { status, checkNow: () => checkNow(page), reloadNow: () => reloadNow(page) };
}

/** Checks at the start, from time to time, and whenever the user or the network comes back. */
export function watchWebVersion(page: Page): () => void {
  const check = () => void checkNow(page);
  const callOff = runWhenIdle(check);
  const timer = setInterval(check, CHECK_EVERY_MS);
  window.addEventListener("focus", check);
  window.addEventListener("online", check);
  return () => {
    callOff();
    clearInterval(timer);
    window.removeEventListener("focus", check);
    window.removeEventListener("online", check);
  };
}

let running: Promise<WebVersionStatus> | undefined;

/** Asks the server for its build. It never rejects, and a check that runs already answers for both. */
export function checkNow(page: Page): Promise<WebVersionStatus> {
  running ??= check(page).finally(() => {
    running = undefined;
  });
  return running;
}

async function check(page: Page): Promise<WebVersionStatus> {
  const { state: before } = page.kept.get(webVersionStatus);
  // A newer build that was seen stays newer until the server says otherwise.
  const isPending = before === "update-available";
  if (!navigator.onLine) {
    return isPending ? page.kept.get(webVersionStatus) : report(page, { state: "offline", checkedAt: now() });
  }
  report(page, { state: "checking" });
  try {
    const query = new URLSearchParams({ clientBuild: APP_RELEASE.buildId, checkedAt: `${Date.now()}` });
    const signal = AbortSignal.timeout(LONGEST_CHECK_MS);
    const answer = await fetch(`/api/app-version?${query}`, { ...UNCACHED, signal });
    const live = answer.ok ? parseLiveRelease(await answer.json()) : null;
    if (!live) throw new Error("The server names no release.");
    noteServerTime(page, answer);
    const state = isSameBuild(APP_RELEASE, live) ? "current" : "update-available";
    return report(page, { state, live, checkedAt: now() });
  } catch {
    const failed = navigator.onLine ? "unavailable" : "offline";
    return report(page, { state: isPending ? before : failed, checkedAt: now() });
  }
}

/** Opens the page anew. The server then gives its newest build. */
export async function reloadNow(page: Page): Promise<void> {
  report(page, { reloading: true });
  await settleWithin(activateWaitingWorkers(), LONGEST_ACTIVATION_MS);
  await settleWithin(removeStuckWorkers());
  keepWindowValue(RUNTIME_RECOVERY_MARKER_KEY, null);
  reopenPage({ appBuild: page.kept.get(webVersionStatus).live?.buildId ?? `${Date.now()}` });
  // The page is still here when the user chose to stay with unsaved work.
  setTimeout(() => report(page, { reloading: false }), LONGEST_LEAVE_MS);
}

async function activateWaitingWorkers(): Promise<void> {
  await Promise.all((await readRegistrations()).map(activateWaitingWorker));
}

/** Chromium may never answer a page that leaves while a worker is still kept from taking over. */
async function removeStuckWorkers(): Promise<void> {
  if ((await readRegistrations()).some(({ waiting }) => waiting)) await resetOfflineFiles();
}

async function readRegistrations(): Promise<readonly ServiceWorkerRegistration[]> {
  return (await navigator.serviceWorker?.getRegistrations()) ?? [];
}

async function activateWaitingWorker(registration: ServiceWorkerRegistration): Promise<void> {
  await registration.update().catch(() => {});
  if (!registration.waiting) return;
  const takenOver = new Promise((resolve) => {
    navigator.serviceWorker.addEventListener("controllerchange", resolve, { once: true });
  });
  registration.waiting.postMessage({ type: "SKIP_WAITING" });
  await takenOver;
}

function report(page: Page, change: Partial<WebVersionStatus>): WebVersionStatus {
  const status = { ...page.kept.get(webVersionStatus), ...change };
  page.kept.set(webVersionStatus, status);
  return status;
}

function now(): string {
  return new Date().toISOString();
}
