export const PAIRING_CODE_VALID_MS = 30 * 60 * 1000;
const LENGTH = 6;
/** Without I, O, 0 and 1, which look alike. 256 is a multiple of its length, so every character is as likely. */
const ALPHABET = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

/** A code as it is compared and shown: typed small, with blanks or a hyphen, it is still the same. */
export function normalizePairingCode(text: string): string {
  return cleanPairingCode(text).slice(0, LENGTH);
}

export function isCompletePairingCode(text: string): boolean {
  return normalizePairingCode(text).length === LENGTH;
}

export function cleanPairingCode(text: string): string {
  return text.toUpperCase().replace(/[^A-Z0-9]/g, "");
}

export function generatePairingCode(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(LENGTH));
  return Array.from(bytes, (byte) => ALPHABET[byte % ALPHABET.length]).join("");
}
