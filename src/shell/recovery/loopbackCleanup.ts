import { keepWindowValue, readWindowValue } from "../../storage/windowStore";
import { isLoopbackHost, removeOfflineWorkersAndCaches } from "./runtimeRecovery";

/** The page's first script: on a loopback host it ends what an offline worker still serves there. */
const CLEARED_KEY = "provendi-local-cache-cleared";

async function clearLoopbackHost(): Promise<void> {
  const wasControlled = Boolean(navigator.serviceWorker?.controller);
  await removeOfflineWorkersAndCaches();
  if (!wasControlled) return keepWindowValue(CLEARED_KEY, null);
  if (readWindowValue(CLEARED_KEY) === "yes") return;
  keepWindowValue(CLEARED_KEY, "yes");
  // A window that keeps nothing would reload without end.
  if (readWindowValue(CLEARED_KEY) === "yes") location.reload();
}

if (isLoopbackHost(location.hostname)) clearLoopbackHost().catch(() => {});
