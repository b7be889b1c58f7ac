/*
 * Looks for a newer release of the installed app while the page runs, and publishes through the
 * keeper the functions to check and to install. One of two updaters does the work, chosen once at
 * the start. The timer and the window's events only ask for a check, which a hidden page or a
 * still fresh result turns down. The function returned ends all of this and puts the initial state
 * back.
 */
import type { Page } from "../../pagePart";
import { installedReleases } from "../installedApp";
import { isNativeManagedBuild } from "../shellMode";
import { findInstalledApp } from "./manifest";
import { createManifestUpdater } from "./manifestUpdater";
import { type NativeUpdateState, nativeUpdates } from "./nativeUpdates";
import { createShellUpdater } from "./shellUpdater";
import { createStatusKeeper } from "./statusKeeper";

const CHECK_EVERY_MS = 120_000;

/** Keeps it known whether the installed app around the page is the newest, from the start and whenever somebody comes back. */
export default function watchNativeUpdates(page: Page): () => void {
  const app = findInstalledApp(installedReleases.getState());
  const keeper = createStatusKeeper(page);
  const updater = isNativeManagedBuild() || !app ? createShellUpdater(keeper) : createManifestUpdater(keeper, app);

  let running: Promise<NativeUpdateState> | undefined;
  const checkNow = () => {
    // A call during a check gets the promise that is already running. It is cleared after a
    // failure too, or one failed check would block all later ones.
    running ??= updater.check().finally(() => {
      running = undefined;
    });
    return running;
  };
  const check = () => {
    if (!document.hidden && !keeper.isFresh()) void checkNow();
  };
  keeper.publish({ checkNow, downloadUpdate: () => updater.install() });

  const listening = new AbortController();
  const { signal } = listening;
  const timer = setInterval(check, CHECK_EVERY_MS);
  window.addEventListener("online", check, { signal });
  window.addEventListener("offline", keeper.forgetSuccess, { signal });
  window.addEventListener("focus", check, { signal });
  document.addEventListener("visibilitychange", check, { signal });
  check();
  return () => {
    listening.abort();
    clearInterval(timer);
    updater.stop();
    keeper.stop();
    page.kept.set(nativeUpdates, nativeUpdates.initial);
  };
}
