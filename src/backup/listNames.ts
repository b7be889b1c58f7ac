import { countOf } from "../base/text";

const MOST_NAMES = 8;

/** The records that an outcome speaks of, by their names. */
export function listNames(names: readonly string[]): string {
  const known = names.map((name) => name || "a record without a name");
  const more = known.length - MOST_NAMES;
  return known.slice(0, MOST_NAMES).join(", ") + (more > 0 ? ` and ${more} more` : "");
}

/** A sentence for records that a backup carries as they are stored, since this release can't read them. */
export function describeUnread(names: readonly string[]): string {
  const be = names.length === 1 ? "is" : "are";
  return `${countOf(names.length, "record")} could not be read, and ${be} kept as stored: ${listNames(names)}.`;
}

/** A sentence for records of a file whose pictures are damaged in it; none where all are sound. */
export function describeDamaged(names: readonly string[]): string[] {
  return names.length > 0 ? [`The file has damaged pictures, which are left out: ${listNames(names)}.`] : [];
}
