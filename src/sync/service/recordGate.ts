import type { SharedKind } from "./sharedStores";

/** Deeper than any record is, and far from what exhausts the engine. */
const DEEPEST_DATA = 60;
/** As JSON. The picture of a household's supply may have 1 MB alone. */
export const LARGEST_RECORD = 1.5 * 1024 * 1024;

/** The one gate for records, of devices and service alike. Says what is wrong with one, as a sentence. */
export function findRecordTrouble({ record }: SharedKind, payload: unknown, recordId: string): string | undefined {
  if (!isPlainData(payload)) return "Something in it is damaged.";
  if (measureRecord(payload) > LARGEST_RECORD) return "It is larger than 1.5 MB.";
  return record.isValid(payload, recordId) ? undefined : "Something in it is damaged.";
}

/** Whether a value from outside is safe to walk and to copy. */
function isPlainData(value: unknown, depth = 0): boolean {
  if (typeof value !== "object" || value === null) return true;
  if (depth >= DEEPEST_DATA || Object.hasOwn(value, "__proto__")) return false;
  return Object.values(value).every((member) => isPlainData(member, depth + 1));
}

/** Its bytes as JSON; where they can't matter, only its characters. */
export function measureRecord(payload: unknown): number {
  const text = JSON.stringify(payload) ?? "";
  return text.length * 3 > LARGEST_RECORD ? new TextEncoder().encode(text).length : text.length;
}
