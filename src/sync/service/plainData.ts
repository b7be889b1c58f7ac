/** Deeper than any record is, and far from what exhausts the engine. */
const DEEPEST_DATA = 60;

/** Whether a value from outside is safe to walk and to copy. */
export function isPlainData(value: unknown, depth = 0): boolean {
  if (typeof value !== "object" || value === null) return true;
  if (depth >= DEEPEST_DATA || Object.hasOwn(value, "__proto__")) return false;
  return Object.values(value).every((member) => isPlainData(member, depth + 1));
}
