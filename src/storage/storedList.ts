import { isRecord } from "../base/guards";
import { lazy } from "../base/lazy";
import { type PausingWork, workInTurns } from "../base/nextTask";
import { keepUnchanged } from "../base/reuse";
import { getDeviceStore } from "./deviceStore";
import { readStoredValue, type StorageBatchEntry, type StorageReadResult, type WrittenValue } from "./storedValues";

/** How a subject reads the records of one key. */
interface ListRules<Row extends object> {
  readonly key: string;
  /** The guard of one record. A row that it refuses hides itself alone. */
  readonly isRow: (row: unknown) => boolean;
  /** The record as others get it, where that differs from what is stored. */
  readonly complete?: (row: Row) => Row;
  /** Older kitchens have several records of one id here, and all are shown. Elsewhere the first counts. */
  readonly hasTwins?: boolean;
}

export interface ListedRows<Row> {
  readonly rows: readonly Row[];
  /** What this release can't read. It stays stored as it is, until its household, a restore or a release can. */
  readonly odd: readonly unknown[];
  /** All of them, as they are stored. */
  readonly list: readonly unknown[];
}

export type StoredListRead<Row> = StorageReadResult<readonly Row[]> & Pick<ListedRows<Row>, "odd" | "list">;

export interface StoredList<Row> {
  readonly key: string;
  /** All records that can be read. "malformed" only where the text is no list at all. */
  readonly read: () => StoredListRead<Row>;
  /** Looks at the records in short turns, so that the next `read` of a long list has little left to do. */
  readonly readAhead: () => Promise<void>;
  /** Stores the records, and again what can't be read. Unchanged ones are stored as they were. */
  readonly planWrite: (rows: readonly Row[]) => StorageBatchEntry;
  /** The same for a list that lies within a larger value. An unchanged list gives the same answer. */
  readonly sort: (list: readonly unknown[]) => ListedRows<Row>;
  readonly join: (rows: readonly Row[], before: ListedRows<Row>) => readonly unknown[];
}

const NONE: readonly never[] = [];

/** The one way to keep a list of records: an odd one neither hides the others nor gets lost. */
export function storedList<Row extends object>({ key, isRow, complete, hasTwins }: ListRules<Row>): StoredList<Row> {
  const storedRows = new WeakMap<Row, unknown>();
  const sorted = new WeakMap<readonly unknown[], ListedRows<Row>>();
  /** The rows that were read or stored last, by their ids. Only who reads others wants them. */
  let getLatest = () => new Map<string, Row>();
  let written: WrittenValue<readonly unknown[]> | undefined;

  /** What `readAhead` made of stored rows; null where one is odd. */
  const readBefore = new WeakMap<object, Row | null>();
  const readRow = (stored: unknown): Row | null => {
    if (!isRow(stored)) return null;
    return complete ? complete(stored as Row) : (stored as Row);
  };

  function* readEach(list: readonly unknown[]): PausingWork<void> {
    for (const stored of list) {
      if (!isRecord(stored) || readBefore.has(stored)) continue;
      readBefore.set(stored, readRow(stored));
      yield;
    }
  }

  const sort = (list: readonly unknown[]): ListedRows<Row> => {
    const known = sorted.get(list);
    if (known) return known;
    const earlier = getLatest();
    const latest = new Map<string, Row>();
    getLatest = () => latest;
    const odd: unknown[] = [];
    const rows = list.flatMap((stored) => {
      const before = isRecord(stored) ? readBefore.get(stored) : undefined;
      const read = before === undefined ? readRow(stored) : before;
      const id = idOf(read);
      if (!read || (latest.has(id) && !hasTwins)) {
        odd.push(stored);
        return [];
      }
      const row = keepUnchanged(earlier.get(id), read);
      storedRows.set(row, stored);
      if (id) latest.set(id, row);
      return [row];
    });
    return remember({ rows, odd, list });
  };

  const remember = (listed: ListedRows<Row>) => {
    sorted.set(listed.list, listed);
    return listed;
  };

  const join = (rows: readonly Row[], before: ListedRows<Row>): readonly unknown[] => {
    const stored = rows.map(findStored);
    const list = place(rows, stored, before);
    // Whoever reads them again gets these very records, unless one of them is odd itself.
    if (!stored.includes(undefined)) {
      const odd = before.odd.length === 0 ? NONE : list.filter((row) => before.odd.includes(row));
      remember({ rows, odd, list });
      getLatest = lazy(() => new Map(rows.map((row) => [idOf(row), row])));
    }
    return list;
  };

  const place = (rows: readonly Row[], found: readonly unknown[], before: ListedRows<Row>): readonly unknown[] => {
    const stored = found.includes(undefined) ? found.map((row, at) => row ?? rows[at]) : found;
    if (before.odd.length === 0) return stored;
    // Made anew, a record takes the place of its odd form; deleted, it takes that along.
    const settled = differenceOf(idsOf(before.rows), idsOf(rows));
    const odd = new Set(before.odd);
    let next = 0;
    const placed = before.list.flatMap((row) => {
      if (odd.has(row)) return settled.has(idOf(row)) ? [] : [row];
      return stored.slice(next, ++next);
    });
    return [...placed, ...stored.slice(next)];
  };

  /** The record as it is stored, or nothing for an odd one. Each new one is checked once, however often its list is stored. */
  const findStored = (row: Row): unknown => {
    const stored = storedRows.get(row);
    if (stored !== undefined || !isRow(row)) return stored;
    storedRows.set(row, row);
    return row;
  };

  const readRows = () => readStoredValue<readonly unknown[]>(key, NONE, { validate: Array.isArray, written });

  return {
    key,
    sort,
    join,
    read() {
      const stored = readRows();
      const { rows, odd, list } = sort(stored.value);
      return { ...stored, value: rows, odd, list };
    },
    async readAhead() {
      await getDeviceStore()?.unpackAhead(key);
      const { value: list } = readRows();
      if (!sorted.has(list)) await workInTurns(readEach(list));
    },
    planWrite(rows) {
      const value = join(rows, sort(readRows().value));
      const serializedValue = textOfList(value);
      if (sorted.has(value)) written = { text: serializedValue, value };
      return { key, serializedValue, value };
    },
  };
}

const texts = new WeakMap<object, string>();

/** The JSON of a list whose records stay the same values while they don't change. */
export const textOfList = (rows: readonly unknown[]): string => `[${rows.map(textOf).join(",")}]`;

/** A record's text is made once: to save one recipe of 2,000 the others aren't written out anew. */
function textOf(row: unknown): string {
  const known = isRecord(row) ? texts.get(row) : undefined;
  if (known !== undefined) return known;
  const text = JSON.stringify(row);
  if (isRecord(row)) texts.set(row, text);
  return text;
}

const idOf = (row: unknown) => (isRecord(row) && typeof row.id === "string" ? row.id : "");
const idsOf = (rows: readonly unknown[]) => new Set(rows.map(idOf).filter(Boolean));

function differenceOf(first: ReadonlySet<string>, second: ReadonlySet<string>): ReadonlySet<string> {
  return new Set([...first, ...second].filter((id) => first.has(id) !== second.has(id)));
}
