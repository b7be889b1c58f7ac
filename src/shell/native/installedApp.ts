import { createStore } from "zustand/vanilla";
import type { AndroidInstalledRelease, WindowsInstalledRelease } from "./launchRelease";
import { getNativeShellMode } from "./shellMode";

/** The installed apps that have opened this window, as they name themselves. */
export interface InstalledReleases {
  readonly android: AndroidInstalledRelease | null;
  readonly windows: WindowsInstalledRelease | null;
}

/** Known before anything is read or drawn in the browser. */
export const installedReleases = createStore<InstalledReleases>(() => ({ android: null, windows: null }));

export function isInsideApp(): boolean {
  const { android, windows } = installedReleases.getState();
  return getNativeShellMode() !== null || android !== null || windows !== null;
}

/** A browser on Android is not the app. */
export function isAndroidApp(): boolean {
  return getNativeShellMode() === "android" || installedReleases.getState().android !== null;
}
