import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installDeviceStore } from "../../testing/deviceStore";
import { type TrackedDriveReader, trackDriveReader } from "./driveReaderTracker";
import { saveRecipeReaderChoice } from "./recipeReaderChoice";

const device = { onLine: true, userAgent: "" };
const visible = Object.assign(new EventTarget(), { visibilityState: "visible" });
const READY = { state: "ready", capabilityVerified: true, id: "g" };
let connection: object = READY;
let asked: number[] = [];
let reader: TrackedDriveReader;
let stop = () => {};

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  installDeviceStore();
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", visible);
  vi.stubGlobal("navigator", device);
  vi.stubGlobal("fetch", async () => {
    asked.push(Math.round(Date.now() / 1000));
    return Response.json({ protocolVersion: 1, ok: true, supported: true, connection });
  });
  device.onLine = true;
  connection = READY;
  asked = [];
});
afterEach(() => {
  stop();
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function track(seconds: number, options?: { onlyWhenSelected: boolean }) {
  const tracker = trackDriveReader((changed) => {
    reader = changed;
  }, options);
  stop = tracker.stop;
  await vi.advanceTimersByTimeAsync(seconds * 1000);
}

test("a chosen reader that is unavailable is tried three more times, any other one not at all", async () => {
  connection = { state: "unavailable", message: "Busy." };
  await track(300);
  expect([asked, reader.message]).toEqual([[0], "Busy."]);
  stop();
  saveRecipeReaderChoice("google-drive", true, "g");
  asked = [];
  vi.setSystemTime(0);
  await track(31);
  expect(reader).toMatchObject({ isChecking: true, message: expect.stringContaining("again automatically") });
  await vi.advanceTimersByTimeAsync(300_000);
  expect([asked, reader.isChecking]).toEqual([[0, 31, 62, 93], false]);
});

test("a reader that is still connecting is asked ever more rarely, and not for ever", async () => {
  connection = { state: "connecting" };
  await track(20);
  expect(asked).toEqual([0, 1, 3, 7, 12, 17]);
  await vi.advanceTimersByTimeAsync(600_000);
  expect([asked.at(-1), reader.hasFailed]).toEqual([122, true]);
});

test("without a network nothing is asked; back in it, the reader checks by itself", async () => {
  await track(1);
  expect(reader.isReady).toBe(true);
  device.onLine = false;
  window.dispatchEvent(new Event("offline"));
  await vi.advanceTimersByTimeAsync(60_000);
  expect([asked.length, reader.isReady, reader.message]).toEqual([1, false, expect.stringMatching(/^Offline/)]);
  device.onLine = true;
  window.dispatchEvent(new Event("online"));
  await vi.advanceTimersByTimeAsync(200);
  expect([asked.length, reader.isReady]).toEqual([2, true]);
});

test("the header asks only once Google is chosen", async () => {
  await track(60, { onlyWhenSelected: true });
  expect([asked, reader.isSelected]).toEqual([[], false]);
  saveRecipeReaderChoice("google-drive", true, "g");
  await vi.advanceTimersByTimeAsync(200);
  expect([asked.length, reader.isSelected, reader.isReady]).toEqual([1, true, true]);
});
