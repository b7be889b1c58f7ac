/*
 * Checks how the server's answer about its build is read, how a build id is shortened, and when
 * household sync may run. A status is built by hand for each state, so no server is asked.
 */
import { expect, test } from "vitest";
import {
  APP_RELEASE,
  formatShortBuildId,
  isHouseholdSyncAllowedForVersion,
  parseLiveRelease,
  type WebVersionStatus,
} from "./release";

const live = { releaseVersion: "1.2.3", buildId: "b", builtAt: "" };

test("only a full release counts as the server's answer", () => {
  // The id is trimmed and the extra field dropped, while an empty `builtAt` is allowed.
  expect(parseLiveRelease({ ...live, buildId: " b ", extra: 1 })).toEqual(live);
  for (const wrong of [null, [live], {}, { ...live, buildId: "  " }, { ...live, builtAt: undefined }]) {
    expect(parseLiveRelease(wrong), JSON.stringify(wrong)).toBeNull();
  }
});

test("a long build id is shown by its end", () => {
  expect(formatShortBuildId("1.0.0-20270101033643-e2713a7b")).toBe("3643-e2713a7b");
  // Trimmed, this id has exactly 18 characters, the longest shown whole. One more and only the
  // last 13 remain.
  expect(formatShortBuildId(" 123456789012345678 ")).toBe("123456789012345678");
  expect(formatShortBuildId("1234567890123456789")).toBe("7890123456789");
});

test("only the build that the server serves uses the household's service", () => {
  for (const state of ["checking", "current", "update-available", "offline", "unavailable"] as const) {
    const status: WebVersionStatus = { state, current: APP_RELEASE, live, checkedAt: null, reloading: false };
    expect(isHouseholdSyncAllowedForVersion(status, "http-service"), state).toBe(state === "current");
    expect(isHouseholdSyncAllowedForVersion(status, "local-simulator"), state).toBe(true);
  }
});
