/*
 * Checks the parsing and formatting of launch queries as plain strings, without a window or
 * storage. The two helpers build queries in the shape that the parsers read, and the tests cover
 * limits, precedence over a saved query, and the round trip through the formatters.
 */
import { expect, test } from "vitest";
import {
  formatAndroidLaunchQuery,
  formatWindowsLaunchQuery,
  parseAndroidLaunchRelease,
  parseWindowsLaunchRelease,
  readAndroidLaunchRelease,
} from "./launchRelease";

/**
 * The flow is empty unless given, and an empty flow reads as 0 just as a missing one does.
 */
const android = (version: string, code: string, flow = "") =>
  `?provendiAndroidVersion=${version}&provendiAndroidVersionCode=${code}&provendiAndroidUpdateFlow=${flow}`;
const windows = (version: string, build: string, flow = "") =>
  `?provendiWindowsVersion=${version}&provendiWindowsBuild=${build}&provendiWindowsUpdateFlow=${flow}`;

test("the installed application is known by its launch, and by nothing malformed", () => {
  expect(parseAndroidLaunchRelease(android("0.2.13-rc2", "95"))).toEqual({
    versionName: "0.2.13-rc2",
    releaseVersion: "0.2.13",
    versionCode: 95,
    updateFlowVersion: 0,
  });
  expect(parseAndroidLaunchRelease(android("1.2.3", "7", "2"))?.updateFlowVersion).toBe(2);
  expect(parseAndroidLaunchRelease(android("1.2.3", "7", "abc"))?.updateFlowVersion).toBe(0);
  // 9007199254740992 is 2^53, one above the largest safe integer, so it reads as 0 and is refused
  // like the text that isn't all digits.
  for (const code of ["0", "12a", "9007199254740992", "-1", ""]) {
    expect(parseAndroidLaunchRelease(android("1.2.3", code)), code).toBeNull();
  }
  expect(parseAndroidLaunchRelease(android("1.2", "7"))).toBeNull();

  expect(parseWindowsLaunchRelease(windows("1.2.3", "b".repeat(120), "3"))?.updateFlowVersion).toBe(3);
  // "%20" decodes to a space, which the build pattern doesn't allow, and 121 characters is one
  // over its limit of 120.
  for (const build of ["a%20b", "b".repeat(121), ""]) {
    expect(parseWindowsLaunchRelease(windows("1.2.3", build)), build).toBeNull();
  }
});

test("a window remembers its launch until an update was installed", () => {
  const saved = android("1.2.3", "7");
  expect(readAndroidLaunchRelease("?screen=shop", saved).installed?.versionCode).toBe(7);
  expect(readAndroidLaunchRelease("?nativeUpdateCompleted", saved).installed).toBeNull();
  // A release named in the query itself wins over both the completed update and the saved query,
  // so 8 is expected and not null or 7.
  expect(readAndroidLaunchRelease(`${android("1.2.4", "8")}&nativeUpdateCompleted`, saved).installed?.versionCode).toBe(
    8,
  );
});

test("what a window remembers reads as the same release", () => {
  // The first query has an empty flow, which the formatter leaves out; the release still compares
  // equal because both forms read as 0.
  for (const query of [android("0.2.13-rc2", "95"), android("1.2.3", "7", "2")]) {
    const release = parseAndroidLaunchRelease(query);
    expect(release && parseAndroidLaunchRelease(formatAndroidLaunchQuery(release))).toEqual(release);
  }
  const release = parseWindowsLaunchRelease(windows("1.2.3", "1.2.3-20270101-ab", "2"));
  expect(release && formatWindowsLaunchQuery(release)).toBe(
    "?provendiWindowsVersion=1.2.3&provendiWindowsBuild=1.2.3-20270101-ab&provendiWindowsUpdateFlow=2",
  );
});
