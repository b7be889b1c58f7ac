/** One place of a list, with the row that each reading has there. */
export type AlignedRow<Row> = readonly (Row | undefined)[];

/** What makes two rows one and the same. */
export interface Likeness<Row> {
  /** They differ in how they are written at most. */
  readonly isSame: (a: Row, b: Row) => boolean;
  /** They speak of the same, such as the same food. Only asked about rows that are the same as no other. */
  readonly isAlike: (a: Row, b: Row) => boolean;
}

/**
 * Puts the rows of several readings of one list side by side. Rows that are alike belong together, in the order of
 * their lists. What is left between them goes by its place, if all have as many rows there.
 */
export function alignRows<Row>(lists: readonly (readonly Row[])[], likeness: Likeness<Row>): AlignedRow<Row>[] {
  const alike = lists.reduce<AlignedRow<Row>[]>((lines, rows, at) => addReading(lines, rows, at, likeness), []);
  return joinByPlace(joinMoved(alike, likeness), lists.length);
}

function addReading<Row>(
  lines: readonly AlignedRow<Row>[],
  rows: readonly Row[],
  at: number,
  { isSame, isAlike }: Likeness<Row>,
): AlignedRow<Row>[] {
  const isOneOf = (isPair: Likeness<Row>["isSame"]) => (line: AlignedRow<Row>, row: Row) =>
    line.some((other) => other !== undefined && isPair(other, row));
  return pairUp(lines, rows, isOneOf(isSame), (openLines, openRows) =>
    pairUp(openLines, openRows, isOneOf(isAlike), (leftLines, leftRows) => [
      ...leftLines.map((line) => [...line, undefined]),
      ...leftRows.map((row) => [...Array<undefined>(at).fill(undefined), row]),
    ]),
  );
}

/** Adds as many rows to their lines as can be without crossing each other, and has the rest between them added. */
function pairUp<Row>(
  lines: readonly AlignedRow<Row>[],
  rows: readonly Row[],
  isPair: (line: AlignedRow<Row>, row: Row) => boolean,
  addRest: (lines: readonly AlignedRow<Row>[], rows: readonly Row[]) => AlignedRow<Row>[],
): AlignedRow<Row>[] {
  if (lines.length === 0 || rows.length === 0) return addRest(lines, rows);
  const pairs = rows.map((row) => lines.map((line) => isPair(line, row)));
  /** The most pairs from these two on. */
  const most = Array.from({ length: rows.length + 1 }, () => new Uint16Array(lines.length + 1));
  for (let row = rows.length - 1; row >= 0; row -= 1) {
    for (let line = lines.length - 1; line >= 0; line -= 1) {
      most[row]![line] = pairs[row]![line]
        ? most[row + 1]![line + 1]! + 1
        : Math.max(most[row + 1]![line]!, most[row]![line + 1]!);
    }
  }
  const joined: AlignedRow<Row>[] = [];
  let [line, row, restLine, restRow] = [0, 0, 0, 0];
  while (line < lines.length && row < rows.length) {
    if (pairs[row]![line]) {
      joined.push(...addRest(lines.slice(restLine, line), rows.slice(restRow, row)), [...lines[line]!, rows[row]]);
      [line, row] = [line + 1, row + 1];
      [restLine, restRow] = [line, row];
    } else if (most[row]![line] === most[row]![line + 1]) line += 1;
    else row += 1;
  }
  return [...joined, ...addRest(lines.slice(restLine), rows.slice(restRow))];
}

/** A reading may have the same row elsewhere: a list in two columns is read in either order. */
function joinMoved<Row>(lines: readonly AlignedRow<Row>[], { isSame }: Likeness<Row>): AlignedRow<Row>[] {
  const joined = lines.map((line) => [...line]);
  for (const [at, line] of joined.entries()) {
    if (!line.includes(undefined)) continue;
    for (const other of joined.slice(at + 1)) {
      const [row, found] = [line, other].map((rows) => rows.find((present) => present !== undefined));
      const isDisjoint = other.every((present, reading) => present === undefined || line[reading] === undefined);
      if (!isDisjoint || row === undefined || found === undefined || !isSame(row, found)) continue;
      // It stands where more readings have it. The later place is of a reading that had more to compare with.
      const [to, from] = countRows(line) > countRows(other) ? [line, other] : [other, line];
      for (const [reading, present] of from.entries()) to[reading] ??= present;
      from.fill(undefined);
    }
  }
  return joined.filter((line) => countRows(line) > 0);
}

const countRows = (line: AlignedRow<unknown>) => line.filter((row) => row !== undefined).length;

/** Where all readings have as many rows between those that they share, the first of them belongs to the first. */
function joinByPlace<Row>(lines: readonly AlignedRow<Row>[], readings: number): AlignedRow<Row>[] {
  const joined: AlignedRow<Row>[] = [];
  let open: AlignedRow<Row>[] = [];
  const close = () => {
    joined.push(...(matchPlaces(open, readings) ?? open));
    open = [];
  };
  for (const line of lines) {
    if (line.includes(undefined)) {
      open.push(line);
      continue;
    }
    close();
    joined.push(line);
  }
  close();
  return joined;
}

function matchPlaces<Row>(lines: readonly AlignedRow<Row>[], readings: number): AlignedRow<Row>[] | undefined {
  const matched: Row[][] = [];
  const counts = Array<number>(readings).fill(0);
  for (const line of lines) {
    const places = line.flatMap((row, reading) => (row === undefined ? [] : counts[reading]!));
    // What is alike stays together.
    if (new Set(places).size > 1) return undefined;
    for (const [reading, row] of line.entries()) {
      if (row === undefined) continue;
      matched[counts[reading]!] ??= [];
      matched[counts[reading]!]![reading] = row;
      counts[reading]! += 1;
    }
  }
  return new Set(counts).size === 1 ? matched : undefined;
}
