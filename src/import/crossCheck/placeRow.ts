/** Which rows of a list were put in by hand, and where they came from. */
export interface Placements<Row> {
  /** How many rows the list had before the first of them. */
  readonly sourceCount: number;
  /** The row last put in for each position of its source. */
  readonly placed: ReadonlyMap<number, Row>;
}

interface Placing<Row> {
  readonly rows: readonly Row[];
  /** Where the row stands now. */
  readonly position: number;
  readonly inserted: boolean;
  readonly placements: Placements<Row>;
}

/**
 * Puts a row in for one position of its source. Sources may be longer than the list, and rows come in any order: those
 * beyond the list's end stand behind it in the order of their source. A row that is put in again is found by what it
 * says, wherever it stands by now.
 */
export function placeRowAtSourcePosition<Row>(
  rows: readonly Row[],
  sourceIndex: number,
  value: Row,
  { sourceCount, placed }: Placements<Row> = { sourceCount: rows.length, placed: new Map() },
  isSame: (a: Row, b: Row) => boolean = Object.is,
): Placing<Row> {
  const found = new Map<number, number>();
  const taken = new Set<number>();
  for (const [source, row] of [...placed].sort(([a], [b]) => a - b)) {
    const position = rows.findIndex((candidate, at) => !taken.has(at) && isSame(candidate, row));
    if (position < 0) continue;
    found.set(source, position);
    taken.add(position);
  }
  const known = new Map([...placed].filter(([source]) => found.has(source)));
  const placements = { sourceCount, placed: known.set(sourceIndex, value) };

  const before = found.get(sourceIndex) ?? (sourceIndex < Math.min(sourceCount, rows.length) ? sourceIndex : undefined);
  if (before !== undefined) return { rows: rows.with(before, value), position: before, inserted: false, placements };
  const later = [...found].filter(([source]) => source >= sourceCount && source > sourceIndex).map(([, at]) => at);
  const position = Math.min(rows.length, ...later);
  return { rows: rows.toSpliced(position, 0, value), position, inserted: true, placements };
}
