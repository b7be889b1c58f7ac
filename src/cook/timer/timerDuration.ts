interface TimerDuration {
  readonly minutes: number;
  /** 0 to 59. */
  readonly seconds: number;
  /** At least 1. */
  readonly totalSeconds: number;
}

/** What was typed or said as a timer can run it. What is no number, or below 0, counts as nothing. */
export function normalizeTimerDuration(minutes: number, seconds: number): TimerDuration {
  const read = (value: number) => (Number.isFinite(value) ? Math.max(0, value) : 0);
  const totalSeconds = Math.max(1, Math.round(read(minutes) * 60 + read(seconds)));
  return { minutes: Math.floor(totalSeconds / 60), seconds: totalSeconds % 60, totalSeconds };
}
