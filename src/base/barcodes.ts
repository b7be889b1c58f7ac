const GTIN_LENGTHS = [8, 12, 13, 14];

/**
 * The digits of a product's barcode: 8, 12, 13 or 14 of them, of which the last proves the others. Spaces and hyphens may
 * stand anywhere between them. Nothing for any other value.
 */
export function normalizeValidGtin(value: unknown): string | undefined {
  if (typeof value !== "string" || !/^[\d\s-]+$/.test(value)) return undefined;
  return toValidGtin(value.replace(/[\s-]/g, ""));
}

/**
 * The same for what a decoder has read, which has nothing between its digits. A short UPC-E, which has eight, is read as
 * the long code that it stands for: only the decoder can tell it from other codes of eight digits. Some decoders give the
 * long code themselves.
 */
export function normalizeBarcodeDigits(text: string, isUpcE = false): string | undefined {
  const digits = text.trim();
  if (!/^\d+$/.test(digits)) return undefined;
  if (!isUpcE || digits.length > 8) return toValidGtin(digits);
  if (!/^[01]\d{7}$/.test(digits)) return undefined;
  return toValidGtin(`${digits[0]}${expandUpcEToUpcA(digits.slice(1, 7))}${digits[7]}`);
}

/** The ten digits for which the six in the middle of a UPC-E stand. The last of these says where the zeros were. */
function expandUpcEToUpcA(six: string): string {
  const last = Number(six[5]);
  if (last <= 2) return `${six.slice(0, 2)}${last}0000${six.slice(2, 5)}`;
  if (last === 3) return `${six.slice(0, 3)}00000${six.slice(3, 5)}`;
  return last === 4 ? `${six.slice(0, 4)}00000${six[4]}` : `${six.slice(0, 5)}0000${last}`;
}

function toValidGtin(digits: string): string | undefined {
  return GTIN_LENGTHS.includes(digits.length) && hasValidGtinCheckDigit(digits) ? digits : undefined;
}

function hasValidGtinCheckDigit(digits: string): boolean {
  const [check, ...others] = [...digits].reverse().map(Number);
  const sum = others.reduce((total, digit, index) => total + digit * (index % 2 === 0 ? 3 : 1), 0);
  return check === (10 - (sum % 10)) % 10;
}

/** The same for all barcodes of one product, however many zeros they begin with. */
export function toBarcodeKey(gtin: string): string {
  return gtin.padStart(14, "0");
}

export function sameGtin(one: string, other: string): boolean {
  return toBarcodeKey(one) === toBarcodeKey(other);
}

/** Whether a shop prints such codes itself, as on goods that it weighs: the same one may stand for anything elsewhere. */
export function isShopOwnGtin(gtin: string): boolean {
  const digits = gtin.length === 8 ? gtin : toBarcodeKey(gtin).slice(1);
  return SHOP_OWN.test(digits);
}

/**
 * Whether the code belongs to goods whose weight differs from pack to pack. Cases of packs, which begin with another
 * digit than 0, say so with a 9.
 */
export function isVariableMeasureGtin(value: unknown): boolean {
  const gtin = normalizeValidGtin(value);
  if (!gtin || gtin.length === 8) return false;
  const key = toBarcodeKey(gtin);
  return key.startsWith("9") || (key.startsWith("0") && SHOP_OWN.test(key.slice(1)));
}

const SHOP_OWN = /^(02|2\d)/;
