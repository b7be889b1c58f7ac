/*
 * Checks the decisions that recovery rests on, without a page: which errors mean a missing file,
 * how a stored marker is read, which hosts are loopback, and in what order the ways to free the
 * orientation are tried. Most cases are plain values given to pure functions. The orientation test
 * passes a made-up screen whose mocks show which way was taken.
 */
import { expect, test, vi } from "vitest";
import { freeOrientation } from "./orientation";
import { isLoopbackHost, isRecoveryMarkerForOtherBuild, readRecoveryAttempt } from "./runtimeRecovery";
import { isStaleFileMessage, messageFor } from "./staleFiles";

test("a missing file is known by whatever was thrown for it, other errors never are", () => {
  const missing = new TypeError("Failed to fetch dynamically imported module: http://localhost/x.js");
  // The last one is reached through two nested reasons, and matches because both sides are
  // compared in lower case.
  for (const thrown of [missing, missing.message, { reason: missing }, { reason: { reason: "loading CHUNK 7" } }]) {
    expect(isStaleFileMessage(messageFor(thrown)), String(thrown)).toBe(true);
  }
  // "Failed to fetch" alone is also what a lost connection gives, so it must not match the longer
  // known text.
  for (const thrown of [new TypeError("Failed to fetch"), null, undefined, 7, {}, [missing]]) {
    expect(isStaleFileMessage(messageFor(thrown)), String(thrown)).toBe(false);
  }
});

test("a recovery's marker is read in all its forms", () => {
  const marker = JSON.stringify({ buildId: "a", at: 5 });
  expect(readRecoveryAttempt(marker)).toEqual({ buildId: "a", at: 5 });
  expect(readRecoveryAttempt("1.0.0-a")).toEqual({ buildId: "1.0.0-a", at: 0 });
  // Without a time the JSON isn't taken as an attempt: its whole text becomes the build id, at 0.
  expect(readRecoveryAttempt('{"buildId":"a"}')?.at).toBe(0);
  expect(readRecoveryAttempt("")).toBeNull();
  // The blank marker is trimmed to nothing, which names no build and so no other one.
  for (const [text, isOther] of [
    [marker, false],
    ["a", false],
    ["b", true],
    [" ", false],
    [null, false],
  ] as const) {
    expect(isRecoveryMarkerForOtherBuild(text, " a "), String(text)).toBe(isOther);
  }
});

test("every browser's name for this very machine counts", () => {
  // `URL` keeps the brackets of an IPv6 host, so both spellings are needed.
  expect([new URL("http://[::1]:4310").hostname, "::1", "127.0.0.1", "localhost"].every(isLoopbackHost)).toBe(true);
  expect(isLoopbackHost("provendi.localhost")).toBe(false);
});

test("a lock that can't be freed one way is freed another", async () => {
  const refuse = vi.fn(() => Promise.reject(new Error("not installed")));
  const unlock = vi.fn();
  const older = vi.fn(() => true);
  await freeOrientation({ orientation: { lock: refuse, unlock }, mozLockOrientation: older });
  expect(older).toHaveBeenCalledWith("any");
  expect(unlock).not.toHaveBeenCalled();
  // An older lock refuses by returning false, not by throwing, and only then is `unlock` reached.
  await freeOrientation({ orientation: { lock: refuse, unlock }, lockOrientation: () => false });
  expect(unlock).toHaveBeenCalledOnce();
  // The count stays at one because a lock that succeeds ends the attempt.
  await freeOrientation({ orientation: { lock: async () => {}, unlock } });
  expect(unlock).toHaveBeenCalledOnce();
});
