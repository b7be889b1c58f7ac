/** A new id: the kind prefix, a hyphen and a random UUID (or time and chance where the platform has no UUIDs). */
export function createPrefixedId(prefix: string): string {
  const uuid = globalThis.crypto?.randomUUID?.();
  return `${prefix}-${uuid ?? `${Date.now()}-${Math.random().toString(16).slice(2)}`}`;
}
