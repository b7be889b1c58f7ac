const MOST_NAMES = 8;

/** The records that an outcome speaks of, by their names. */
export function listNames(names: readonly string[]): string {
  const known = names.map((name) => name || "a record without a name");
  const more = known.length - MOST_NAMES;
  return known.slice(0, MOST_NAMES).join(", ") + (more > 0 ? ` and ${more} more` : "");
}
