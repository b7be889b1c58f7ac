/** Where the Android app serves the page. Its scripts run in every document that it opens, and act only there. */
const ANDROID_ORIGIN = "http://127.0.0.1:3093";

export function isAndroidDocument(): boolean {
  return window.top === window && location.origin === ANDROID_ORIGIN;
}
