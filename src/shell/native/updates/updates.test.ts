/*
 * Tests the decisions behind native updates: which offer is newer, which manifests, messages and
 * records are accepted, when a link is opened again, and what the user is told. Neither the
 * updaters nor the keeper run here. Small builders make a complete value, and the wrong cases are
 * mostly made by spoiling one part of it. The hand-over tests pass their times in, so they don't
 * depend on the clock.
 */
import { expect, test } from "vitest";
import { judgeVersions } from "../../updates/updateCheck";
import { describeNativeUpdate } from "./describeUpdate";
import { findInstalledApp, isNativeUpdateManifest, type NativeUpdateManifest, needsUpdate } from "./manifest";
import { type NativeUpdateState, NO_APP, nativeUpdates } from "./nativeUpdates";
import { type AndroidReopenHandoff, beginHandoff, decideHandoffRetry, parseHandoff } from "./reopenHandoff";
import { parseNativeUpdateStatusMessage, toNativeUpdateState } from "./statusMessage";

const file = { url: "/downloads/app.bin", sha256: "a".repeat(64), fileName: "app.bin" };
/**
 * `change` is spread last and replaces whole members, so a `downloads` in it drops both files made
 * here. The cast lets deliberately wrong manifests through.
 */
const manifest = (change: object = {}, android: object = {}, windows: object = {}) =>
  ({
    schemaVersion: 1,
    releaseVersion: "0.1.20",
    updateNumber: 7,
    buildId: "b",
    publishedAt: "2027-01-01",
    downloads: { android: { ...file, ...android }, windows: { ...file, ...windows } },
    ...change,
  }) as NativeUpdateManifest;

const windowsApp = (releaseVersion: string, buildId = "b") =>
  findInstalledApp({ android: null, windows: { releaseVersion, buildId, updateFlowVersion: 0 } })!;
const androidApp = (releaseVersion: string, versionCode: number) =>
  findInstalledApp({
    android: { versionName: releaseVersion, releaseVersion, versionCode, updateFlowVersion: 1 },
    windows: null,
  })!;
/**
 * Only the stamp varies: "20260101" gives "0.1.0-20260101000000-0a1b2c3d", so the order of two
 * builds rests on the date alone.
 */
const built = (stamp: string) => `0.1.0-${stamp}000000-0a1b2c3d`;

// On Windows the version decides, by number and not as text: 0.1.9 is older than 0.1.20. With
// equal versions the build stamps decide, and a build without a stamp asks for no update. On
// Android the code decides when one is offered: 94 is below 95 even with 9.0.0 installed. Without
// an offered code the versions count again, 0.1.19 against 0.1.20.
test.each([
  ["an older Windows app", windowsApp("0.1.9"), manifest(), true],
  ["a newer Windows app", windowsApp("0.2.0"), manifest(), false],
  ["an earlier build of the same version", windowsApp("0.1.20", built("20260101")), withBuild("20260102"), true],
  ["a later build of the same version", windowsApp("0.1.20", built("20260103")), withBuild("20260102"), false],
  ["a build of another form", windowsApp("0.1.20", "nightly"), withBuild("20260102"), false],
  ["an equal Android code, whatever the version", androidApp("0.1.0", 95), withCode(95), false],
  ["a lower Android code, whatever the version", androidApp("9.0.0", 94), withCode(95), true],
  ["Android without a code on offer", androidApp("0.1.19", 95), manifest(), true],
])("%s", (_, app, offered, isNeeded) => {
  // Shows first that the offer is a valid manifest, so that no row rests on one that a check would
  // have refused.
  expect(isNativeUpdateManifest(offered)).toBe(true);
  expect(needsUpdate(app, offered)).toBe(isNeeded);
});

function withBuild(stamp: string) {
  return manifest({}, {}, { buildId: built(stamp) });
}
function withCode(versionCode: number) {
  // Name and code are given together, because a name without a code is refused in the next test.
  return manifest({}, { versionName: "0.1.20-rc2", versionCode });
}

test("an update that isn't described whole is none", () => {
  // Among these are an Android name without its code, a file on another host, a Windows file
  // without its checksum and a build id of the wrong form.
  const wrong = [
    null,
    manifest({ schemaVersion: 2 }),
    manifest({ releaseVersion: "0.1" }),
    manifest({ updateNumber: 0 }),
    manifest({ downloads: { android: file } }),
    manifest({}, { versionName: "0.1.20" }),
    manifest({}, { url: "https://elsewhere.example/app.apk" }),
    manifest({}, {}, { sha256: undefined }),
    manifest({}, {}, { buildId: "1" }),
  ];
  // Keeps what was wrongly accepted, so a failure shows which manifest got through.
  expect(wrong.filter(isNativeUpdateManifest)).toEqual([]);
});

const message = {
  state: "update-available",
  currentVersion: "0.2.13",
  availableVersion: "0.2.14-beta.1",
  platform: "android",
};

test("an app is heard only where it says exactly what it has to", () => {
  // `toBe` asks for the very same object: the parser returns its input, not a copy.
  expect(parseNativeUpdateStatusMessage(message, "android")).toBe(message);
  // 0.2.13 is the very first version with `aiChangesOnly`, so this holds the lower edge.
  expect(toNativeUpdateState(message as never)).toMatchObject({ state: "update-available", aiChangesOnly: true });
  // "up-to-date" fails because a version is still offered with it, and the null version fails
  // because "update-available" needs one.
  const wrong = [
    { ...message, more: 1 },
    { ...message, state: "up-to-date" },
    { ...message, availableVersion: null },
    { ...message, currentVersion: "0.2" },
    { ...message, platform: "windows" },
  ];
  // A refused message becomes an empty list and vanishes, so anything left over was wrongly
  // accepted.
  expect(wrong.flatMap((value) => parseNativeUpdateStatusMessage(value, "android") ?? [])).toEqual([]);
  expect(parseNativeUpdateStatusMessage(message, null)).toBeNull();
});

test("who comes back without the update has the link opened again, twice at most and for a quarter of an hour", () => {
  const at = 1_000_000;
  const begun = beginHandoff(manifest(), at);
  const back = (returnedAt: number, more: Partial<AndroidReopenHandoff> = {}) =>
    decideHandoffRetry({ ...begun, returnedAt, ...more });
  // Nobody has come back yet: `returnedAt` is still null.
  expect(decideHandoffRetry(begun)).toBeNull();
  expect(back(at + 4000)).toBe(at + 4000);
  // An absence of 1000 ms is under the 4000 that count as a real one, so the later of at + 4000
  // and at + 1000 + 6000 is taken.
  expect(back(at + 1000)).toBe(at + 7000);
  // After a retry only its own time counts: 4000 + 8000.
  expect(back(at + 4000, { retryCount: 1, lastRetryAt: at + 4000 })).toBe(at + 12_000);
  expect(back(at + 4000, { retryCount: 2, lastRetryAt: at + 12_000 })).toBeNull();

  // Fifteen minutes are 900,000 ms. The limit itself is still accepted, and one millisecond more
  // is not.
  expect(parseHandoff(JSON.stringify(begun), at + 900_000)).toEqual(begun);
  expect(parseHandoff(JSON.stringify(begun), at + 900_001)).toBeNull();
  // A return without a leaving before it breaks the order of the times.
  expect(parseHandoff(JSON.stringify({ ...begun, hiddenAt: null, returnedAt: at }), at)).toBeNull();
  expect(parseHandoff("{", at)).toBeNull();
});

const native = (state: NativeUpdateState["state"]) => ({ state, aiChangesOnly: true, aiNativePrerequisite: false });

// An update of the page's own build is offered even if the app can't be asked, and the app's
// update goes first when both have one. A missing app doesn't count against a current page, but
// one that is offline or unavailable does.
test.each([
  ["update-available", "update-available", { state: "update-available", source: "native", changesOnly: true }],
  ["update-available", "unavailable", { state: "update-available", source: "web" }],
  ["current", "not-installed", { state: "current" }],
  ["current", "current", { state: "current" }],
  ["current", "offline", { state: "offline" }],
  ["unavailable", "current", { state: "unavailable" }],
  ["current", "unavailable", { state: "unavailable" }],
] as const)("the page's build is %s, the app is %s", (web, app, expected) => {
  expect(judgeVersions({ web: { state: web }, native: native(app) })).toEqual(expected);
});

test("an update that was downloaded by hand is finished, unless another has come out since", () => {
  const status: NativeUpdateState = {
    ...NO_APP,
    state: "update-available",
    platform: "windows",
    installedVersion: "0.1.9",
    manifest: manifest(),
  };
  // The manifest offers 0.1.20 as update 7. A download of 0.1.20 is the one on offer and only has
  // to be finished. One of 0.1.19 is out of date although its update number is also 7, so the
  // number alone doesn't decide.
  const say = (releaseVersion: string) => {
    const update = { platform: "windows", fileName: "a.exe", releaseVersion, updateNumber: 7, startedAt: "" } as const;
    return describeNativeUpdate({ ...nativeUpdates.initial, status, legacyUpdatePending: update })?.heading;
  };
  expect(say("0.1.20")).toBe("Finish installing Provendi Update 7");
  expect(say("0.1.19")).toBe("Provendi Update 7 is available");
});
