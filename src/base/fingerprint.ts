import { stringifyCanonicalJson } from "./json";

/** A short fingerprint of a value: equal for equal canonical JSON. It hashes whole UTF-16 units, not bytes. */
export function fingerprintCanonicalValue(value: unknown): string {
  const hash = hashCodeUnits(stringifyCanonicalJson(value) ?? "");
  return `fnv1a-${hash.toString(16).padStart(8, "0")}`;
}

/** The 32-bit FNV-1a hash of a text's UTF-16 units: quick, and good enough to notice a change. */
export function hashCodeUnits(text: string): number {
  let hash = 0x811c9dc5;
  for (let at = 0; at < text.length; at += 1) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193);
  return hash >>> 0;
}
