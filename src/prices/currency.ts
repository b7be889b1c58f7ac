export const DEFAULT_CURRENCY = "NAD";

/** The first three letters of whatever was given as a currency, or the default currency where there are fewer. */
export function normalizeCurrencyCode(value: unknown): string {
  const letters = String(value ?? "")
    .toUpperCase()
    .replace(/[^A-Z]/g, "")
    .slice(0, 3);
  return letters.length === 3 ? letters : DEFAULT_CURRENCY;
}
