import drawing from "bwip-js/node";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { BarcodePreviewSample } from "./steadyBarcodeGate";
import { startSteadyBarcodeMonitor } from "./steadyBarcodeMonitor";
import { barcodeFramesStillish, SAMPLE_HEIGHT, SAMPLE_WIDTH } from "./stillness";

const FRAME_WIDTH = 640;
const CODE_WIDTH = 300;
const CODE = "6001120000011";
/** Its 95 bars, dark or bright. */
const [{ sbs: widths }] = drawing.raw("ean13", CODE, "") as unknown as [{ sbs: number[] }];
const BARS = widths.flatMap((width, at) => Array<boolean>(width).fill(at % 2 === 0));

/** The package so many pixels from its first place. A region begins at a whole pixel, the bars anywhere. */
function lookAt(offset: number, code = CODE, light = 0): BarcodePreviewSample {
  const left = 170 + offset;
  const start = Math.floor(left);
  const isDark = (x: number) => BARS[Math.floor(((x + start - left) / CODE_WIDTH) * BARS.length)];
  const toGrey = (x: number) => {
    const dark = [0.1, 0.3, 0.5, 0.7, 0.9].filter((part) => isDark(x + part)).length;
    return 200 - 32 * dark + light;
  };
  const row = Array.from({ length: SAMPLE_WIDTH }, (_, at) => toGrey(Math.floor((at * CODE_WIDTH) / SAMPLE_WIDTH)));
  const pixels = Array.from({ length: SAMPLE_HEIGHT }, () => row).flat();
  const region = { x: start / FRAME_WIDTH, y: 0.4, width: CODE_WIDTH / FRAME_WIDTH, height: 0.25 };
  return { code, region, pixels, clear: true };
}

let frames = 0;
const capture = vi.fn(async () => true);
beforeEach(() => {
  vi.useFakeTimers();
  frames = 0;
  capture.mockClear();
});
afterEach(() => vi.useRealTimers());

/** What the camera sees at each moment, in seconds since the start. */
function watch(see: (seconds: number) => BarcodePreviewSample | undefined, isFrozen = () => false) {
  const start = performance.now();
  const look = () => see((performance.now() - start) / 1000);
  const statuses: string[] = [];
  const monitor = startSteadyBarcodeMonitor({
    frame: () => ({ mediaTime: isFrozen() ? frames : ++frames, inspect: look, decode: async () => look() }),
    capture,
    isVisible: () => true,
    onStatus: ({ phase }) => statuses.push(phase),
  });
  return { ...monitor, statuses };
}

const countPhotosAfter = async (seconds: number) => {
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  return capture.mock.calls.length;
};

test("the photo comes with the ninth sample, and only once", async () => {
  const { statuses } = watch(() => lookAt(0));
  expect(await countPhotosAfter(2.2)).toBe(0);
  expect(await countPhotosAfter(0.1)).toBe(1);
  expect(await countPhotosAfter(20)).toBe(1);
  expect(statuses).toEqual(["searching", ...Array(8).fill("holding"), "capturing", "captured"]);
});

test.each<[what: string, see: (seconds: number) => BarcodePreviewSample | undefined, photos: number]>([
  ["a hand that sways by half a per cent of the frame", (s) => lookAt(3.2 * Math.sin(s * 5)), 1],
  ["a lamp that is switched on", (s) => lookAt(0, CODE, s > 1 ? 15 : 0), 1],
  ["a pan of three per cent a second", (s) => lookAt(0.03 * FRAME_WIDTH * s), 0],
  ["a package that moves now and then", (s) => lookAt(20 * Math.floor(s / 1.9)), 0],
  ["packages in turns", (s) => lookAt(0, Math.floor(s) % 2 ? CODE : "96385074"), 0],
  ["a blurred barcode", () => ({ ...lookAt(0), clear: false }), 0],
  ["digits that prove nothing", () => lookAt(0, "6001120000012"), 0],
  ["no barcode", () => undefined, 0],
])("%s", async (_what, see, photos) => {
  watch(see);
  expect(await countPhotosAfter(10)).toBe(photos);
});

test("a camera that stands still isn't a steady hand", async () => {
  let isFrozen = false;
  watch(
    () => lookAt(0),
    () => isFrozen,
  );
  await countPhotosAfter(1.5);
  isFrozen = true;
  expect(await countPhotosAfter(5)).toBe(0);
  isFrozen = false;
  expect(await countPhotosAfter(2)).toBe(0);
  expect(await countPhotosAfter(0.5)).toBe(1);
});

test("nothing that was held before a reset counts after it, also when a frame was just being read", async () => {
  let finish = () => {};
  const slow = { mediaTime: 0, inspect: () => lookAt(0) };
  const monitor = startSteadyBarcodeMonitor({
    frame: () => ({
      ...slow,
      mediaTime: ++frames,
      decode: () =>
        frames === 9 ? new Promise((resolve) => (finish = () => resolve(lookAt(0)))) : Promise.resolve(lookAt(0)),
    }),
    capture,
    isVisible: () => true,
    onStatus: () => {},
  });
  await countPhotosAfter(2.25);
  monitor.reset();
  finish();
  expect(await countPhotosAfter(2)).toBe(0);
  expect(await countPhotosAfter(1)).toBe(1);
});

test("other bars in the same place are no steady barcode", () => {
  const { pixels } = lookAt(0);
  const other = Array.from(pixels, (value, at) => (at % SAMPLE_WIDTH < 64 ? value : 240));
  expect(barcodeFramesStillish(pixels, other)).toBe(false);
});
