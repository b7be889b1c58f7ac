import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { stringifyCanonicalJson } from "./json";

/** Lower-case hexadecimal SHA-256 of a text's UTF-8 bytes, or of the bytes given. */
export function sha256Hex(content: string | Uint8Array): string {
  return bytesToHex(sha256(typeof content === "string" ? utf8ToBytes(content) : content));
}

/** The same, off the page's own thread where that is allowed: photos are long texts. */
export async function digestLongText(text: string): Promise<string> {
  const bytes = new TextEncoder().encode(text);
  return crypto.subtle ? bytesToHex(new Uint8Array(await crypto.subtle.digest("SHA-256", bytes))) : sha256Hex(bytes);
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
