/*
 * Checks the startup clock and the retrying of services on fake timers, so that waits of many
 * seconds pass at once and every moment is exact. The first tests set parts of the startup state
 * and see when the welcome, its exit and the first input come. The others drive `startWithRetry`
 * through failing loads, work no longer wanted and cancellation at different points.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createStartup, takesInput, welcomePhase } from "./startup";
import { startWithRetry } from "./startWithRetry";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

// Without holding, the clock runs from mounting: welcome at 3850, exit at 4500 or when the page is
// ready, whichever is later, and input 420 later. Held, the clock starts at readiness, so 1000 ms
// are added to each: 4850, 5500, 5920.
test.each([
  { shell: "Windows, ready early", holdUntilReady: false, readyAt: 1000, expected: [3850, 4500, 4920] },
  { shell: "Windows, ready late", holdUntilReady: false, readyAt: 6000, expected: [3850, 6000, 6420] },
  { shell: "Android, waiting for the page", holdUntilReady: true, readyAt: 1000, expected: [4850, 5500, 5920] },
])("$shell: welcome, exit and first input come at $expected ms", ({ holdUntilReady, readyAt, expected }) => {
  const startup = createStartup();
  const start = Date.now();
  const times = new Map<string, number>();
  startup.subscribe((state) => {
    // Input is asked about first, because `exiting` stays set after the welcome has gone.
    const step = takesInput(state) ? "usable" : welcomePhase(state);
    if (step !== "sequence" && !times.has(step)) times.set(step, Date.now() - start);
  });
  startup.setState({ animated: true, holdUntilReady, mounted: true });
  setTimeout(() => startup.setState({ dataReady: true, deviceReady: true }), readyAt);
  vi.advanceTimersByTime(10_000);
  expect([...times]).toEqual([
    ["welcome", expected[0]],
    ["exiting", expected[1]],
    ["usable", expected[2]],
  ]);
});

test("a welcome that waits for the page starts its clock again when the data has to be read again", () => {
  const startup = createStartup();
  startup.setState({ animated: true, holdUntilReady: true, mounted: true, dataReady: true, deviceReady: true });
  // Past the welcome at 3850 but short of the 4500 at which the exit could begin.
  vi.advanceTimersByTime(4000);
  startup.setState({ dataReady: false });
  vi.advanceTimersByTime(10_000);
  expect(welcomePhase(startup.getState())).toBe("welcome");
  startup.setState({ dataReady: true });
  // The whole 4500 ms count anew from here. The 4000 that passed before the data was lost are not
  // credited.
  vi.advanceTimersByTime(4499);
  expect(welcomePhase(startup.getState())).toBe("welcome");
  vi.advanceTimersByTime(1);
  expect(welcomePhase(startup.getState())).toBe("exiting");
});

test("the page takes input when its data can't be read, so that the user can try again", () => {
  const startup = createStartup();
  startup.setState({ mounted: true, deviceReady: true });
  expect(takesInput(startup.getState())).toBe(false);
  startup.setState({ dataFailed: true });
  expect(takesInput(startup.getState())).toBe(true);
});

test("a service that can't be loaded is tried again after 2, 4, 8, 16, 30 and 30 seconds", async () => {
  const attempts: number[] = [];
  const start = Date.now();
  const load = async () => {
    attempts.push((Date.now() - start) / 1000);
    throw new Error("missing");
  };
  const onError = vi.fn();
  const cancel = startWithRetry(load, () => undefined, onError);
  // The waits add up to 0, 2, 6, 14, 30, 60 and 90 seconds. The next attempt would come at 120,
  // within the minute that passes after cancelling.
  await vi.advanceTimersByTimeAsync(91_000);
  expect(attempts).toEqual([0, 2, 6, 14, 30, 60, 90]);
  cancel();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onError).toHaveBeenCalledTimes(7);
});

test("work that is no longer wanted ends without a word, at whatever point it stands", async () => {
  const onError = vi.fn();
  const start = vi.fn();
  let wanted = true;
  startWithRetry(
    () => Promise.reject(new Error("missing")),
    start,
    onError,
    () => wanted,
  );
  // The first attempt has failed and the second waits for its 2 seconds. When that timer fires,
  // the guard ends the work before anything is loaded, so no second error is reported.
  await vi.advanceTimersByTimeAsync(100);
  wanted = false;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onError).toHaveBeenCalledTimes(1);

  const arriving = new Promise<object>((resolve) => setTimeout(() => resolve({}), 1000));
  const cancel = startWithRetry(() => arriving, start, onError);
  await vi.advanceTimersByTimeAsync(10);
  // Cancelled while the module is still on its way. It arrives at 1000 ms and must not be started.
  cancel();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(start).not.toHaveBeenCalled();
});

test("what was started is stopped once, also when starting itself cancelled it", async () => {
  const stop = vi.fn();
  const cancel = startWithRetry(
    async () => ({}),
    () => stop,
    () => {},
  );
  // The first attempt waits for a microtask, which this lets run without moving the clock.
  await vi.advanceTimersByTimeAsync(0);
  cancel();
  cancel();
  expect(stop).toHaveBeenCalledTimes(1);

  const cancelInside = startWithRetry(
    async () => ({}),
    () => {
      // The stop function hasn't been returned yet, so this call can't run it. `startWithRetry`
      // does so itself right after the start, which brings the count from 1 to 2.
      cancelInside();
      return stop;
    },
    () => {},
  );
  await vi.advanceTimersByTimeAsync(0);
  expect(stop).toHaveBeenCalledTimes(2);
});
