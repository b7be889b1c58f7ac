/** One measurement: a ratio or a count that holds on any machine, with the bound it must keep. */
export interface Measurement {
  name: string;
  /** What the number counts, such as "× the bare write" or "lines a second". */
  unit: string;
  atMost?: number;
  atLeast?: number;
  run: () => number | Promise<number>;
}
