/** One measurement: a ratio or a count that holds on any machine, with the bound it must keep. */
export interface Measurement {
  name: string;
  /** What the number counts, such as "× the bare write" or "lines a second". */
  unit: string;
  atMost?: number;
  atLeast?: number;
  run: () => number | Promise<number>;
}

/** The median processor time of several runs, in milliseconds. */
export function processorTime(work: () => void, runs = 5): number {
  const times = Array.from({ length: runs }, () => {
    const start = process.cpuUsage();
    work();
    const used = process.cpuUsage(start);
    return (used.user + used.system) / 1000;
  });
  return times.sort((a, b) => a - b)[Math.floor(runs / 2)] ?? 0;
}
