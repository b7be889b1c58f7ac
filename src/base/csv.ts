/**
 * One cell of a comma-separated file. Spreadsheet programs run a text that begins like a formula, so such a text
 * gets an apostrophe in front; numbers keep their minus.
 */
export function toCsvCell(value: string | number | boolean | null | undefined): string {
  const isFormula = typeof value === "string" && /^(?:[\t\r\n]|\s*[=+\-@＝＋－＠])/.test(value);
  const text = `${isFormula ? "'" : ""}${value ?? ""}`;
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}
