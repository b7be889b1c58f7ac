/** Order for ids, keys and times: by UTF-16 code units, the same on every device whatever its language. */
export function compareCodeUnits(a: string, b: string): number {
  return a < b ? -1 : a > b ? 1 : 0;
}

interface Aged {
  readonly id: string;
  readonly createdAt?: string;
}

/**
 * The order in which records were made: those of unknown age first, then by their times and ids. It stands where
 * devices must agree, since each keeps its lists in an order of its own.
 */
export function compareAge(a: Aged, b: Aged): number {
  return compareCodeUnits(a.createdAt ?? "", b.createdAt ?? "") || compareCodeUnits(a.id, b.id);
}

const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: "base" });

/** Order for people: names as the reader's language sorts them. Never use it for what devices must agree on. */
export function compareNames(a: string, b: string): number {
  return collator.compare(a, b);
}
