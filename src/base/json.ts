/**
 * The one text that equal values share: object members sorted by their names' code units, members without a
 * value left out, everything else as `JSON.stringify` writes it.
 */
export function stringifyCanonicalJson(value: unknown): string {
  return JSON.stringify(value, (_key, member: unknown) => {
    if (member === null || typeof member !== "object" || Array.isArray(member)) return member;
    const source = member as Record<string, unknown>;
    const sorted: [string, unknown][] = Object.keys(source)
      .sort()
      .map((name) => [name, source[name]]);
    // fromEntries defines members, so that one named "__proto__" stays data.
    return Object.fromEntries(sorted);
  });
}
