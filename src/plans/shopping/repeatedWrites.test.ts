import { expect, test } from "vitest";
import { createRepeatBrake } from "./repeatedWrites";

test("the same list is written again after twice the time before, until it has stood for as long", () => {
  const brake = createRepeatBrake();
  const write = (text: string, now: number) => {
    const wait = brake.findWait(text, now);
    if (wait === 0) brake.note(text, now);
    return wait;
  };
  expect([write("a", 0), write("a", 500), write("a", 2000), write("a", 2000), write("b", 2100)]).toEqual([
    0, 1500, 0, 4000, 0,
  ]);
  // Right for a moment, since another window has put it right.
  brake.note("", 2200);
  expect(write("b", 2300)).toBe(1800);
  brake.note("", 5000);
  expect(write("b", 5100)).toBe(0);
  for (let now = 6000; now < 1e6; now += 1000) write("b", now);
  expect(write("b", 1e6)).toBeLessThanOrEqual(60_000);
});
