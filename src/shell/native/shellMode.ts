import { APP_RELEASE } from "../release";

// The Android and the Windows app show this page in a window of theirs, and set a few names on it before it begins.

declare global {
  var ProvendiAIConnectionMode: unknown;
  var ProvendiAIConnectVersion: unknown;
  var ProvendiAIUpdates: Bridge | undefined;
  var ProvendiAIContentReady: Bridge | undefined;
  var ProvendiAIConnection: Bridge | undefined;
  interface Window {
    /** The Windows app's own channel to its page. */
    chrome?: { webview?: Bridge & EventTarget };
  }
}

interface Bridge {
  postMessage(message: unknown): void;
}

export type NativePlatform = "android" | "windows";

/** The app around the page, if it is one that answers for itself. */
export function getNativeShellMode(): NativePlatform | null {
  const mode = globalThis.ProvendiAIConnectionMode;
  return mode === "android" || mode === "windows" ? mode : null;
}

/** Whether updates of the app are the app's own affair. Otherwise the page looks for them. */
export function isNativeManagedBuild(): boolean {
  return getNativeShellMode() !== null || APP_RELEASE.releaseVersion.endsWith("-ai-preview");
}

export function hasNativeUpdateBridge(): boolean {
  return getNativeShellMode() !== null && isBridge(globalThis.ProvendiAIUpdates);
}

export function isBridge(value: unknown): value is Bridge {
  return typeof (value as Bridge | undefined)?.postMessage === "function";
}
