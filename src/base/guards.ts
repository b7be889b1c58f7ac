/** Guards for data from outside: stored text, files, messages and answers pass one of these and are typed from there on. */

export type PlainRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is PlainRecord {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** The members of a value from outside, or none where it has no such members. */
export function membersOf(value: unknown): PlainRecord {
  return isRecord(value) ? value : {};
}

export function isText(value: unknown): value is string {
  return typeof value === "string";
}

export function isFilledText(value: unknown): value is string {
  return typeof value === "string" && value.trim() !== "";
}

export function isBoolean(value: unknown): value is boolean {
  return typeof value === "boolean";
}

export function isFiniteNumber(value: unknown): value is number {
  return typeof value === "number" && Number.isFinite(value);
}

/** An amount of something that is there. */
export function isPositiveNumber(value: unknown): value is number {
  return isFiniteNumber(value) && value > 0;
}

/** Whether the value is one of the choices. */
export function isOneOf<const T>(value: unknown, choices: readonly T[]): value is T {
  return (choices as readonly unknown[]).includes(value);
}

export function isListOf<T>(value: unknown, isMember: (member: unknown) => member is T): value is T[] {
  return Array.isArray(value) && value.every(isMember);
}

export function areDistinct(values: readonly unknown[]): boolean {
  return new Set(values).size === values.length;
}

/** A point in time as a text, such as "2027-01-01T08:00:00.000Z". */
export function isMoment(value: unknown): value is string {
  return isFilledText(value) && !Number.isNaN(Date.parse(value));
}

/** Whether a member is absent or passes the guard. */
export function isOptional<T>(value: unknown, isMember: (member: unknown) => member is T): value is T | undefined {
  return value === undefined || isMember(value);
}

/** The value of a JSON text, or undefined where it is none. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The texts of a list, trimmed, without empty and repeated ones; anything but a list gives none. */
export function uniqueTrimmedStrings(value: unknown): string[] {
  if (!Array.isArray(value)) return [];
  return [...new Set(value.filter(isText).map((text) => text.trim()))].filter((text) => text !== "");
}
