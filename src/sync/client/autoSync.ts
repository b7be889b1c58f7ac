import type { Page } from "../../shell/pagePart";
import { subscribeLocalStorageChanges, subscribeStorageBroadcasts } from "../../storage/changeBus";
import { AUTOMATIC_SYNC_LOCK, withNamedLockIfFree } from "../../storage/locks";
import { findSharedStore } from "../service/sharedStores";
import { readSyncClientState } from "./clientState";
import { syncProvendiHousehold } from "./householdSync";
import { type AutomaticSyncEnvironment, createAutomaticSyncScheduler } from "./scheduler";
import { isSyncAllowed } from "./versionGate";

/** Exchanges with the household by itself, as this device's settings ask for it. */
export default function startAutomaticSync(page: Page): () => void {
  let interval: number | undefined;
  let changedAt = Number.NaN;
  let stop: (() => void) | undefined;

  const follow = () => {
    const { householdSyncPreference: preference } = page.data.getState().settings;
    const wanted = preference.mode === "automatic" ? preference.intervalSeconds * 1000 : undefined;
    const now = isSyncAllowed(page) ? wanted : undefined;
    if (now === interval) return;
    stop?.();
    // A new interval counts from when it was chosen.
    if (interval !== undefined) changedAt = Date.now();
    interval = now;
    const environment = createEnvironment(() => changedAt);
    stop =
      now === undefined
        ? undefined
        : createAutomaticSyncScheduler({ environment, intervalMs: now, synchronize: syncProvendiHousehold });
  };
  const unfollow = [page.data.subscribe(follow), page.kept.subscribe(follow)];
  follow();
  return () => {
    stop?.();
    for (const end of unfollow) end();
  };
}

function createEnvironment(changedAt: () => number): AutomaticSyncEnvironment {
  return {
    now: Date.now,
    lastAttemptAt() {
      const known = [Date.parse(readSyncClientState()?.lastAttemptAt ?? ""), changedAt()].filter(Number.isFinite);
      return known.length === 0 ? Number.NaN : Math.max(...known);
    },
    isOnline: () => navigator.onLine,
    isVisible: () => document.visibilityState !== "hidden",
    startTimer: (run, delay) => setTimeout(run, delay),
    stopTimer: (timer) => clearTimeout(timer as number),
    onOnline: (run) => listen(window, "online", run),
    onFocus: (run) => listen(window, "focus", run),
    onPageShow: (run) => listen(window, "pageshow", run),
    onVisibilityChange: (run) => listen(document, "visibilitychange", run),
    onSharedDataChange(run) {
      const hear = (key: string | undefined, source: string) => {
        if (source === "local" && key !== undefined && findSharedStore(key)) run();
      };
      const ends = [subscribeLocalStorageChanges(hear), subscribeStorageBroadcasts(hear)];
      return () => {
        for (const end of ends) end();
      };
    },
    runExclusiveSync: (run) => withNamedLockIfFree(AUTOMATIC_SYNC_LOCK, run),
  };
}

function listen(target: EventTarget, name: string, run: () => void): () => void {
  target.addEventListener(name, run);
  return () => target.removeEventListener(name, run);
}
