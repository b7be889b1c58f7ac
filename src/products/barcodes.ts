/**
 * The digits of a product's barcode: 8, 12, 13 or 14 of them, of which the last proves the others. Spaces and hyphens may
 * stand anywhere between them. Nothing for any other value.
 */
export function normalizeValidGtin(value: unknown): string | undefined {
  if (typeof value !== "string" || !/^[\d\s-]+$/.test(value)) return undefined;
  const digits = value.replace(/[\s-]/g, "");
  return [8, 12, 13, 14].includes(digits.length) && hasValidGtinCheckDigit(digits) ? digits : undefined;
}

export function hasValidGtinCheckDigit(digits: string): boolean {
  const [check, ...others] = [...digits].reverse().map(Number);
  const sum = others.reduce((total, digit, index) => total + digit * (index % 2 === 0 ? 3 : 1), 0);
  return check === (10 - (sum % 10)) % 10;
}

/** The same for all barcodes of one product, however many zeros they begin with. */
export function toBarcodeKey(gtin: string): string {
  return gtin.padStart(14, "0");
}

/** Whether a shop prints such codes itself, as on goods that it weighs: the same one may stand for anything elsewhere. */
export function isShopOwnGtin(gtin: string): boolean {
  const digits = gtin.length === 8 ? gtin : toBarcodeKey(gtin).slice(1);
  return /^(02|2\d)/.test(digits);
}
