import { expect, test } from "vitest";
import {
  buildCaptureResumeUrl,
  saveCaptureContinuation,
  takeCaptureContinuation,
  takeCaptureResumeFlag,
} from "./continuation";

const soup = { taskId: "soup", kind: "recipe", screen: "recipes" } as const;

test("a capture is come back to once, and only for a quarter of an hour", () => {
  const take = (now: number) => {
    saveCaptureContinuation(soup, 1000);
    return takeCaptureContinuation(now);
  };
  expect([take(901_000), take(901_001), take(999)]).toEqual([soup, undefined, undefined]);
  expect(takeCaptureContinuation(1000)).toBeUndefined();
  expect(() => saveCaptureContinuation({ ...soup, taskId: "a b" })).toThrow("could not be prepared");
});

test("the address says that a sign-in came back, and says it once", () => {
  const before = location.href;
  const address = buildCaptureResumeUrl("/other", "?screen=pantry&kept=1", "recipes");
  expect(address).toBe("/framework/?screen=recipes&kept=1&resumeAutomaticCapture=1");
  history.replaceState(null, "", address);
  expect([takeCaptureResumeFlag(), takeCaptureResumeFlag()]).toEqual([true, false]);
  expect(location.search).toBe("?screen=recipes&kept=1");
  history.replaceState(null, "", before);
});
