import { isOneOf, isText, membersOf, type PlainRecord, uniqueTrimmedStrings } from "../base/guards";

/**
 * A settings record is a table of fields. Each field turns whatever is stored into a value that is fit to use; what it
 * makes of nothing is its default.
 */
export type Field<Value> = (stored: unknown, record: PlainRecord) => Value;

export type FieldValues<Fields extends Record<string, Field<unknown>>> = {
  [Name in keyof Fields]: ReturnType<Fields[Name]>;
};

export function readFields<Fields extends Record<string, Field<unknown>>>(
  fields: Fields,
  record: PlainRecord,
): FieldValues<Fields> {
  return Object.fromEntries(
    Object.entries(fields).map(([name, field]) => [name, field(record[name], record)]),
  ) as FieldValues<Fields>;
}

export function flag(fallback: boolean): Field<boolean> {
  return (stored) => (typeof stored === "boolean" ? stored : fallback);
}

/** One of the choices; the first unless another is named as the fallback. */
export function choice<const Value extends string | number>(
  choices: readonly [Value, ...Value[]],
  fallback: Value = choices[0],
): Field<Value> {
  return (stored) => (isOneOf(stored, choices) ? stored : fallback);
}

/** A value that its own screen looks after: whatever is stored is kept. */
export function kept<Value>(fallback: Value): Field<Value> {
  return (stored) => (stored ?? fallback) as Value;
}

export function text(): Field<string> {
  return (stored) => (isText(stored) ? stored : "");
}

export function ids(fallback: readonly string[] = []): Field<string[]> {
  return (stored) => {
    const given = uniqueTrimmedStrings(stored);
    return given.length > 0 ? given : [...fallback];
  };
}

export function version(): Field<number> {
  return (stored) => (Number.isFinite(stored) ? Math.max(0, Math.floor(stored as number)) : 0);
}

/** A set of switches: what is stored laid over the defaults, with switches that this release doesn't know. */
export function switches<Switches extends Readonly<Record<string, boolean>>>(defaults: Switches): Field<Switches> {
  return (stored) => ({ ...defaults, ...membersOf(stored) });
}
