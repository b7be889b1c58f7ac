import { keepWindowValue, readWindowValue } from "../../storage/windowStore";
import { APP_RELEASE } from "../release";
import {
  ANDROID_WORKER_UPGRADE_KEY,
  isInstalledAndroid,
  isLoopbackHost,
  isOfThisBuild,
  isRecoveryMarkerForOtherBuild,
  RUNTIME_RECOVERY_MARKER_KEY,
  removeOfflineWorkersAndCaches,
} from "./runtimeRecovery";

const WORKER_ADDRESS = `/offline-worker.js?v=${APP_RELEASE.buildId}`;
const LATEST_MS = 5000;
const WITHOUT_IDLE_CALLBACK_MS = 2500;

/**
 * Registers this build's offline worker once the page has a moment. It installs beside the one of an earlier build and
 * takes over when that one's windows are closed. The installed Android application doesn't wait for that.
 */
export function startServiceWorker(): () => void {
  if (isRecoveryMarkerForOtherBuild(readWindowValue(RUNTIME_RECOVERY_MARKER_KEY), APP_RELEASE.buildId)) {
    keepWindowValue(RUNTIME_RECOVERY_MARKER_KEY, null);
  }
  const workers = navigator.serviceWorker;
  if (!workers) return () => {};
  if (isLoopbackHost(location.hostname)) {
    removeOfflineWorkersAndCaches().catch(() => {});
    return () => {};
  }

  const stop = new AbortController();
  const register = async () => {
    try {
      const registration = await workers.register(WORKER_ADDRESS, { updateViaCache: "none" });
      if (isUpgrade && !stop.signal.aborted) promoteWorker(registration, stop.signal);
    } catch {
      // Without a worker the app works as long as the server answers. The next opening tries again.
    }
  };
  const isMarked = readWindowValue(ANDROID_WORKER_UPGRADE_KEY) === APP_RELEASE.buildId;
  const isUpgrade =
    isInstalledAndroid() && (isMarked || (workers.controller !== null && !isOfThisBuild(workers.controller)));
  if (isUpgrade) void register();
  else if (document.readyState === "complete") registerWhenIdle(register, stop.signal);
  else window.addEventListener("load", () => registerWhenIdle(register, stop.signal), { signal: stop.signal });
  return () => stop.abort();
}

function registerWhenIdle(register: () => void, signal: AbortSignal): void {
  if (typeof requestIdleCallback === "function") {
    const idle = requestIdleCallback(register, { timeout: LATEST_MS });
    signal.addEventListener("abort", () => cancelIdleCallback(idle));
  } else {
    const timer = setTimeout(register, WITHOUT_IDLE_CALLBACK_MS);
    signal.addEventListener("abort", () => clearTimeout(timer));
  }
}

/** Lets this build's worker take over as soon as it is installed. The page needn't be opened anew for that. */
function promoteWorker(registration: ServiceWorkerRegistration, signal: AbortSignal): void {
  const promote = (worker: ServiceWorker | null) => {
    if (worker?.state === "installed" && isOfThisBuild(worker)) worker.postMessage({ type: "SKIP_WAITING" });
  };
  const watch = () => {
    const worker = registration.installing;
    // The worker itself: the registration may not call it its waiting one yet.
    worker?.addEventListener("statechange", () => promote(worker), { signal });
  };
  const clearKey = () => {
    if (isOfThisBuild(navigator.serviceWorker.controller)) keepWindowValue(ANDROID_WORKER_UPGRADE_KEY, null);
  };
  registration.addEventListener("updatefound", watch, { signal });
  navigator.serviceWorker.addEventListener("controllerchange", clearKey, { signal });
  watch();
  promote(registration.waiting);
  clearKey();
}
