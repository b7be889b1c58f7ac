import { alignRows, type Likeness } from "../../ai/reading/alignRows";

/** The rows of a list by their lines in a comparison, as they were when they last came or were put in. */
export type Placements<Row> = ReadonlyMap<number, PlacedRow<Row>>;

interface PlacedRow<Row> {
  readonly row: Row;
  /** It came with the import: it may have been corrected beyond recognition, and still be the row of this line. */
  readonly isImported: boolean;
}

interface Placing<Row> {
  readonly rows: readonly Row[];
  /** Where the row stands now. */
  readonly position: number;
  readonly inserted: boolean;
  readonly placements: Placements<Row>;
}

/**
 * Puts a row in for one line of a comparison: in place of the row that belongs there, else between its neighbours. The
 * list may have been edited since, so all rows are found anew by what they say.
 */
export function placeRow<Row>(
  rows: readonly Row[],
  line: number,
  value: Row,
  placements: Placements<Row>,
  { isSame, isAlike }: Likeness<Row>,
): Placing<Row> {
  const isRelated = (a: Row, b: Row) => isSame(a, b) || isAlike(a, b);
  const known = [...placements].sort(([a], [b]) => a - b).map(([at, placed]) => ({ ...placed, at, position: -1 }));
  const standing = rows.map((row, position) => ({ row, position, at: -1, isImported: false }));
  const positions = new Map(
    alignRows([known, standing], {
      isSame: (a, b) => isSame(a.row, b.row),
      isAlike: (a, b) => isAlike(a.row, b.row),
    }).flatMap(([placed, found]) => {
      if (!placed || !found) return [];
      return placed.isImported || isRelated(placed.row, found.row) ? [[placed.at, found.position]] : [];
    }),
  );
  const placed = new Map(placements).set(line, { row: value, isImported: false });
  const taken = new Set(positions.values());
  const earlier = [...positions].filter(([at]) => at < line).map(([, position]) => position + 1);
  const start = Math.max(0, ...earlier);
  const end = Math.min(rows.length, ...[...positions].filter(([at]) => at > line).map(([, position]) => position));
  /** The user may have added it by hand, or taken it from an earlier comparison. */
  const findAdded = () =>
    standing.find(
      ({ row, position }) => position >= start && position < end && !taken.has(position) && isRelated(row, value),
    )?.position;
  const before = positions.get(line) ?? (placements.has(line) ? undefined : findAdded());
  if (before !== undefined) {
    return { rows: rows.with(before, value), position: before, inserted: false, placements: placed };
  }
  const position = earlier.length > 0 ? start : end;
  return { rows: rows.toSpliced(position, 0, value), position, inserted: true, placements: placed };
}
