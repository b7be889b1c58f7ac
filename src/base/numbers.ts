/** A number, or a text that reads as one (blank reads as 0). NaN for everything else. */
export function readNumber(value: unknown): number {
  if (typeof value === "number") return value;
  return typeof value === "string" ? Number(value) : Number.NaN;
}

/** Rounds to a number of decimals, halves toward positive infinity. */
export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
}

export function sumOf(amounts: readonly number[]): number {
  return amounts.reduce((sum, amount) => sum + amount, 0);
}

/**
 * An amount as people type it, with a point or a comma. A blank field is 0, and NaN stands for what is no amount: "1,000"
 * is a thousand to some and one to others.
 */
export function parseTypedAmount(text: string): number {
  const typed = text.trim();
  if (THOUSAND_OR_ONE.test(typed)) return Number.NaN;
  const amount = typed.replace(",", ".");
  return /^\d*\.?\d*$/.test(amount) && amount !== "." ? Number(amount) : Number.NaN;
}

const THOUSAND_OR_ONE = /^[1-9]\d{0,2},\d{3}$/;

/** What to write in place of a text that is no amount. */
export function describeUnreadableNumber(text: string): string {
  const typed = text.trim();
  if (!THOUSAND_OR_ONE.test(typed)) return "Write a number, such as 2 or 1.5.";
  return `“${typed}” may be two amounts. Write ${typed.replace(",", "")} or ${Number(typed.replace(",", "."))}.`;
}

/** The number that a text stands for, or the sentence that refuses it. */
export function readNumberText(text: string): number | string {
  const number = parseTypedAmount(text);
  return Number.isNaN(number) ? describeUnreadableNumber(text) : number;
}
