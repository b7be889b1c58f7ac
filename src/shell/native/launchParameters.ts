import { keepWindowValue, readWindowValue } from "../../storage/windowStore";
import {
  type AndroidInstalledRelease,
  formatAndroidLaunchQuery,
  formatWindowsLaunchQuery,
  NATIVE_UPDATE_COMPLETED,
  parseWindowsLaunchRelease,
  readAndroidLaunchRelease,
  type WindowsInstalledRelease,
} from "./launchRelease";

// These keys live as long as the window.
export const INSTALLED_ANDROID_RELEASE_KEY = "provendi:installed-android-release";
export const INSTALLED_WINDOWS_RELEASE_KEY = "provendi:installed-windows-release";
export const WINDOWS_STARTUP_SEEN_KEY = "provendi:windows-startup-seen";

const ANDROID_STARTUP = "provendiAndroidStartup";

/** What the native shell around this window, if there is one, asked for when it opened the page. */
export interface NativeLaunch {
  readonly androidInstalled: AndroidInstalledRelease | null;
  readonly windowsInstalled: WindowsInstalledRelease | null;
  /** The start is to be animated. */
  readonly animated: boolean;
  /** The shell waits to be told that the page is ready, and shows it only then. */
  readonly awaitsContent: boolean;
}

export function applyNativeLaunchParameters(): NativeLaunch {
  const none = { androidInstalled: null, windowsInstalled: null, animated: false, awaitsContent: false };
  if (/android/i.test(navigator.userAgent)) return { ...none, ...applyAndroidLaunch() };
  if (/provendiwindows\//i.test(navigator.userAgent)) return { ...none, ...applyWindowsLaunch() };
  return none;
}

function applyAndroidLaunch(): Partial<NativeLaunch> {
  const query = location.search;
  const animated = new URLSearchParams(query).has(ANDROID_STARTUP);
  const saved = readWindowValue(INSTALLED_ANDROID_RELEASE_KEY) ?? "";
  const { fromLaunch, updateCompleted, installed } = readAndroidLaunchRelease(query, saved);
  if (fromLaunch) keepWindowValue(INSTALLED_ANDROID_RELEASE_KEY, formatAndroidLaunchQuery(fromLaunch));
  else if (updateCompleted) keepWindowValue(INSTALLED_ANDROID_RELEASE_KEY, null);
  removeFromAddress([NATIVE_UPDATE_COMPLETED, ANDROID_STARTUP]);
  return { androidInstalled: installed, animated, awaitsContent: animated && hasContentReadyBridge() };
}

/** Each window that the Windows shell opens plays the welcome once. */
function applyWindowsLaunch(): Partial<NativeLaunch> {
  const fromLaunch = parseWindowsLaunchRelease(location.search);
  const windowsInstalled =
    fromLaunch ?? parseWindowsLaunchRelease(readWindowValue(INSTALLED_WINDOWS_RELEASE_KEY) ?? "");
  if (!fromLaunch) return { windowsInstalled };
  keepWindowValue(INSTALLED_WINDOWS_RELEASE_KEY, formatWindowsLaunchQuery(fromLaunch));
  const animated = readWindowValue(WINDOWS_STARTUP_SEEN_KEY) === null;
  keepWindowValue(WINDOWS_STARTUP_SEEN_KEY, "1");
  return { windowsInstalled, animated };
}

function hasContentReadyBridge(): boolean {
  const bridge = (window as { ProvendiAIContentReady?: { postMessage?: unknown } }).ProvendiAIContentReady;
  return typeof bridge?.postMessage === "function";
}

/** Takes parameters out of the address that would otherwise act again after a reload. */
function removeFromAddress(names: readonly string[]): void {
  const address = new URL(location.href);
  if (!names.some((name) => address.searchParams.has(name))) return;
  for (const name of names) address.searchParams.delete(name);
  history.replaceState(history.state, "", address);
}
