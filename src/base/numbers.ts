/** A number, or a text that reads as one (blank reads as 0). NaN for everything else. */
export function readNumber(value: unknown): number {
  if (typeof value === "number") return value;
  return typeof value === "string" ? Number(value) : Number.NaN;
}

/** Rounds to a number of decimals, halves toward positive infinity. */
export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
}
