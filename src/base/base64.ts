/** Newer browsers do this themselves, a hundred times as fast. */
interface NativeBase64 {
  toBase64?(): string;
}

/** The bytes of a Base64 text, or null where it is none. */
export function bytesFromBase64(text: string): Uint8Array<ArrayBuffer> | null {
  let binary: string;
  try {
    binary = atob(text);
  } catch {
    return null;
  }
  const bytes = new Uint8Array(binary.length);
  for (let at = 0; at < binary.length; at += 1) bytes[at] = binary.charCodeAt(at);
  return bytes;
}

const DIGITS = new TextEncoder().encode("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/");
const PADDING = 61;

/** Photos are long: the browser's own `btoa` takes a text of their bytes, which costs far more than the digits do. */
export function base64FromBytes(bytes: Uint8Array & NativeBase64): string {
  if (bytes.toBase64) return bytes.toBase64();
  const digits = new Uint8Array(Math.ceil(bytes.length / 3) * 4).fill(PADDING);
  for (let at = 0, to = 0; at < bytes.length; at += 3, to += 4) {
    const three = (bytes[at]! << 16) | ((bytes[at + 1] ?? 0) << 8) | (bytes[at + 2] ?? 0);
    digits[to] = DIGITS[three >> 18]!;
    digits[to + 1] = DIGITS[(three >> 12) & 63]!;
    if (at + 1 < bytes.length) digits[to + 2] = DIGITS[(three >> 6) & 63]!;
    if (at + 2 < bytes.length) digits[to + 3] = DIGITS[three & 63]!;
  }
  return new TextDecoder().decode(digits);
}
