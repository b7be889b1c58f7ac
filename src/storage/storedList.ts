import { isRecord } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import { keepUnchanged } from "../base/reuse";
import { readStoredValue, type StorageBatchEntry, type StorageReadResult } from "./storedValues";

/** How a subject reads the records of one key. */
interface ListRules<Row extends object> {
  readonly key: string;
  /** The guard of one record. A row that it refuses hides itself alone. */
  readonly isRow: (row: unknown) => boolean;
  /** The record as others get it, where that differs from what is stored. */
  readonly complete?: (row: Row) => Row;
}

export interface ListedRows<Row> {
  readonly rows: readonly Row[];
  /** What this release can't read. It stays stored as it is, until its household, a restore or a release can. */
  readonly odd: readonly unknown[];
}

export interface StoredListRead<Row> extends StorageReadResult<readonly Row[]> {
  readonly odd: readonly unknown[];
}

export interface StoredList<Row> {
  /** All records that can be read. "malformed" only where the text is no list at all. */
  readonly read: () => StoredListRead<Row>;
  /** Stores the records, and again what can't be read. Unchanged ones are stored as they were. */
  readonly planWrite: (rows: readonly Row[]) => StorageBatchEntry;
  /** The same for a list that lies within a larger value. An unchanged list gives the same answer. */
  readonly sort: (list: readonly unknown[]) => ListedRows<Row>;
  readonly join: (rows: readonly Row[], before: ListedRows<Row>) => readonly unknown[];
}

const NONE: readonly unknown[] = [];

/** The one way to keep a list of records: an odd one neither hides the others nor gets lost. */
export function storedList<Row extends object>({ key, isRow, complete }: ListRules<Row>): StoredList<Row> {
  const storedRows = new WeakMap<Row, unknown>();
  let latest = new Map<string, Row>();

  const sort = memoizeByObject((list: readonly unknown[]): ListedRows<Row> => {
    const before = latest;
    latest = new Map();
    const odd: unknown[] = [];
    const rows = list.flatMap((stored) => {
      if (!isRow(stored)) {
        odd.push(stored);
        return [];
      }
      const id = idOf(stored);
      const row = keepUnchanged(before.get(id), complete ? complete(stored as Row) : (stored as Row));
      storedRows.set(row, stored);
      latest.set(id, row);
      return [row];
    });
    return { rows, odd: odd.length > 0 ? odd : NONE };
  });

  const join = (rows: readonly Row[], before: ListedRows<Row>): readonly unknown[] => {
    const stored = rows.map((row) => storedRows.get(row) ?? row);
    if (before.odd.length === 0) return stored;
    // A record that is written whole again takes the place of its odd form.
    const known = new Set(before.rows.map(idOf));
    const returned = new Set(rows.map(idOf).filter((id) => !known.has(id)));
    return [...stored, ...before.odd.filter((row) => !returned.has(idOf(row)))];
  };

  const readRows = () => readStoredValue<readonly unknown[]>(key, NONE, { validate: Array.isArray });

  return {
    sort,
    join,
    read() {
      const stored = readRows();
      const { rows, odd } = sort(stored.value);
      return { ...stored, value: rows, odd };
    },
    planWrite(rows) {
      const value = join(rows, sort(readRows().value));
      return { key, serializedValue: JSON.stringify(value), value };
    },
  };
}

const idOf = (row: unknown) => (isRecord(row) && typeof row.id === "string" ? row.id : "");
