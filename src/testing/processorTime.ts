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

/**
 * How many times more processor time a work takes than another one. Both run here and now, so that the answer is the
 * same on any machine, however much else that has to do.
 */
export function compareCost(work: () => void, other: () => void): number {
  return processorTime(work, 1) / processorTime(other, 1);
}
