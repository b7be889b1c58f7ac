import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { stringifyCanonicalJson } from "./json";

/** Lower-case hexadecimal SHA-256 of a text's UTF-8 bytes, or of the bytes given. */
export function sha256Hex(content: string | Uint8Array): string {
  return bytesToHex(sha256(typeof content === "string" ? utf8ToBytes(content) : content));
}

/**
 * An id that every device derives alike from the same parts. The parts are hashed as built: object members are
 * not sorted, since stored ids were formed that way.
 */
export function stableHashId(prefix: string, parts: unknown): string {
  return `${prefix}-${sha256Hex(JSON.stringify(parts))}`;
}

/** The SHA-256 of a value's canonical JSON: equal for values that state the same facts. */
export function canonicalJsonSha256(value: unknown): string {
  return sha256Hex(stringifyCanonicalJson(value) ?? "null");
}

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
