import { processorTime } from "../src/testing/processorTime";

/** One measurement: a ratio or a count that holds on any machine, with the bound it must keep. */
export interface Measurement {
  name: string;
  /** What the number counts, such as "× the bare write" or "lines a second". */
  unit: string;
  atMost?: number;
  atLeast?: number;
  run: () => number | Promise<number>;
}

export function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}

/** What `compareWithSorting` answers in. */
export const SORTING = "× sorting 10,000 words";

/**
 * How many times the processor time of a plain piece of work another one takes: a bound in milliseconds would hold on one
 * machine alone, and only while that has nothing else to do.
 */
export function compareWithSorting(work: () => void, runs?: number): number {
  const sort = () => processorTime(() => void WORDS.toSorted(byLetters), 15);
  const before = sort();
  const time = processorTime(work, runs);
  return time / median([before, sort()]);
}

const WORDS = Array.from({ length: 10_000 }, (_, at) => ((at * 7919) % 10_007).toString(36));
const byLetters = (a: string, b: string) => (a < b ? -1 : Number(a > b));
