import { afterEach, expect, test, vi } from "vitest";
import { TIMER_ALARM_SOUNDS } from "./alarmSounds";
import { playTimerAlarm, playTones, stopTimerAlarms } from "./playAlarm";

afterEach(() => {
  stopTimerAlarms();
  vi.restoreAllMocks();
});

test("Classic Bell is as loud as it should be, and over when it should be", async () => {
  const rate = 44_100;
  const context = new OfflineAudioContext(1, rate, rate);
  playTones(context, TIMER_ALARM_SOUNDS["classic-bell"]);
  const samples = (await context.startRendering()).getChannelData(0).map(Math.abs);
  const loudest = (from: number, to: number) => Math.max(...samples.slice(from * rate, to * rate));
  expect(loudest(0, 0.1)).toBeCloseTo(0.34, 2);
  expect(loudest(0.1, 0.6)).toBeGreaterThan(0.001);
  expect(loudest(0.72, 1)).toBe(0);
});

test("it rings as often as chosen, each time after its pause", async () => {
  const start = vi.spyOn(OscillatorNode.prototype, "start");
  const vibrate = vi.spyOn(navigator, "vibrate").mockReturnValue(true);
  // Without a press, a browser keeps its output asleep.
  vi.spyOn(AudioContext.prototype, "state", "get").mockReturnValue("running");
  vi.useFakeTimers();
  expect(await playTimerAlarm({ repeatCount: 3, intervalSeconds: 3 })).toBe(true);
  start.mockClear();
  await vi.advanceTimersByTimeAsync(3699);
  expect(start).toHaveBeenCalledTimes(0);
  await vi.advanceTimersByTimeAsync(1);
  expect(start).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(start).toHaveBeenCalledTimes(2);
  expect(vibrate).toHaveBeenCalledWith([280, 120, 320]);
  vi.useRealTimers();
});

test("an alarm that is silenced while the output still wakes up never sounds", async () => {
  const start = vi.spyOn(OscillatorNode.prototype, "start");
  let wake = () => {};
  vi.spyOn(AudioContext.prototype, "state", "get").mockReturnValue("suspended");
  vi.spyOn(AudioContext.prototype, "resume").mockReturnValue(
    new Promise((resolve) => {
      wake = resolve;
    }),
  );
  const ringing = playTimerAlarm();
  stopTimerAlarms();
  wake();
  expect(await ringing).toBe(false);
  expect(start).not.toHaveBeenCalled();
});
