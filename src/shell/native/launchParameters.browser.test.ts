/*
 * Runs applyNativeLaunchParameters against the live window, with a stubbed user agent and an
 * address set through history.replaceState. What one launch stores is what the next launch reads,
 * so the calls within the first test depend on their order. The hooks clear the stored keys, the
 * mock and the bridge so that no test sees another's launch.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { keepWindowValue } from "../../storage/windowStore";
import {
  applyNativeLaunchParameters,
  INSTALLED_ANDROID_RELEASE_KEY,
  INSTALLED_WINDOWS_RELEASE_KEY,
  WINDOWS_STARTUP_SEEN_KEY,
} from "./launchParameters";

beforeEach(() => {
  for (const key of [INSTALLED_ANDROID_RELEASE_KEY, INSTALLED_WINDOWS_RELEASE_KEY, WINDOWS_STARTUP_SEEN_KEY]) {
    keepWindowValue(key, null);
  }
});
afterEach(() => {
  vi.restoreAllMocks();
  Reflect.deleteProperty(window, "ProvendiAIContentReady");
});

/**
 * The address is replaced without a page load, and the state object set with it lets a test see
 * that removing parameters leaves history.state as it was.
 */
function open(agent: string, address: string) {
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(agent);
  history.replaceState({ kept: true }, "", address);
  return applyNativeLaunchParameters();
}

test("the Android application is known until an update, and its requests act once", () => {
  const version = "provendiAndroidVersion=1.2.3&provendiAndroidVersionCode=7";
  Object.assign(window, { ProvendiAIContentReady: { postMessage: () => {} } });
  const first = open("Linux; Android 15", `/framework/?${version}&provendiAndroidStartup&screen=shop#part`);
  expect(first).toMatchObject({ androidInstalled: { versionCode: 7 }, animated: true, awaitsContent: true });
  expect(location.href).toContain(`/framework/?${version}&screen=shop#part`);
  expect(history.state).toEqual({ kept: true });

  // This address names no release, so versionCode 7 can only come from the window's store.
  expect(open("Linux; Android 15", "/framework/")).toMatchObject({
    androidInstalled: { versionCode: 7 },
    animated: false,
  });
  expect(open("Linux; Android 15", "/framework/?nativeUpdateCompleted").androidInstalled).toBeNull();
  // The completed update also cleared the store, so a plain launch afterwards finds nothing.
  expect(open("Linux; Android 15", "/framework/").androidInstalled).toBeNull();
});

test("an ordinary browser asks for nothing, whatever its address says", () => {
  const query = "?provendiWindowsVersion=1.2.3&provendiWindowsBuild=b&provendiAndroidStartup";
  expect(open("Firefox", `/framework/${query}`)).toEqual({
    androidInstalled: null,
    windowsInstalled: null,
    animated: false,
    awaitsContent: false,
  });
});
