import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { followToday } from "./today";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

test("the date turns at midnight, also after a day of 23 or 25 hours, and when the page is seen again", () => {
  vi.stubEnv("TZ", "Europe/London");
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", Object.assign(new EventTarget(), { visibilityState: "visible" }));
  for (const [morning, days] of [
    ["2027-03-28T08:00:00", ["2027-03-28", "2027-03-29", "2027-03-30"]],
    ["2027-10-31T00:30:00", ["2027-10-31", "2027-11-01", "2027-11-02"]],
  ] as const) {
    vi.setSystemTime(new Date(morning));
    const told: string[] = [];
    const stop = followToday((day) => told.push(day));
    const untilMidnight = new Date(`${days[1]}T00:00:00`).getTime() - Date.now();
    vi.advanceTimersByTime(untilMidnight);
    expect(told).toEqual([days[0]]);
    vi.advanceTimersByTime(50);
    expect(told).toEqual(days.slice(0, 2));
    // The device slept over the next midnight.
    vi.setSystemTime(new Date(`${days[2]}T07:00:00`));
    document.dispatchEvent(new Event("visibilitychange"));
    expect(told).toEqual(days);
    stop();
    expect(vi.getTimerCount()).toBe(0);
  }
});
