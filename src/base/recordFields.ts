import { isRecord, type PlainRecord } from "./guards";

/** Gives a sound value back as it is, any other one as the nearest sound one, or nothing where there is none. */
export type FieldReader = (value: unknown) => unknown;

export type FieldReaders<Row> = { readonly [Name in keyof Row]?: FieldReader };

/** Reads a member that records may lack: an odd value counts as absent. */
export function optional(isSound: (value: unknown) => boolean): FieldReader {
  return (value) => (isSound(value) ? value : undefined);
}

/**
 * The record with these members as its type says and all others as they come. What is not known is left out. A record
 * that is sound already comes back itself.
 */
export function completeFields<Row extends object>(row: Row, readers: FieldReaders<Row>): Row {
  const source = row as PlainRecord;
  let mended: PlainRecord | undefined;
  for (const [name, read] of Object.entries<FieldReader | undefined>(readers)) {
    const value = read?.(source[name]);
    if (value === source[name]) continue;
    mended ??= { ...source };
    if (value === undefined) delete mended[name];
    else mended[name] = value;
  }
  return (mended as Row | undefined) ?? row;
}

/** Reads a member that is a record itself. */
export const record =
  <Row extends object>(readers: FieldReaders<Row>): FieldReader =>
  (value) =>
    isRecord(value) ? completeFields(value as Row, readers) : undefined;

/** Reads a member that is a list. What is no row of it is left out. */
export const rowsOf =
  <Row extends object>(isRow: (value: unknown) => value is Row, complete: (row: Row) => Row): FieldReader =>
  (value) => {
    if (!Array.isArray(value)) return undefined;
    const rows = value.filter(isRow).map(complete);
    return rows.length === value.length && rows.every((row, at) => row === value[at]) ? value : rows;
  };

export const records = <Row extends object>(readers: FieldReaders<Row>): FieldReader =>
  rowsOf(isRecord, (row) => completeFields(row as Row, readers) as PlainRecord);

type WithAbsent<Row> = { readonly [Name in keyof Row]: Row[Name] | undefined };

/** Members that aren't known are left out, as they are once stored. */
export function withoutAbsent<Row extends object>(row: WithAbsent<Row>): Row {
  return Object.fromEntries(Object.entries(row).filter(([, value]) => value !== undefined)) as Row;
}
