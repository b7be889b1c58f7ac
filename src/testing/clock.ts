/** A clock that tests set by hand. */
export function createTestClock(start = "2027-01-01T08:00:00.000Z") {
  let now = Date.parse(start);
  return {
    now: () => now,
    iso: () => new Date(now).toISOString(),
    advance(milliseconds: number) {
      now += milliseconds;
    },
  };
}
