/** What spreadsheet programs take for a formula. Apostrophes before it count, so that a text's own one is kept apart from ours. */
const FORMULA = /^[\s']*[\t\r\n=+\-@＝＋－＠]/;
/**
 * Where the comma is the decimal sign, programs begin a cell behind each semicolon, and some behind a tab. They don't see
 * our quotes then, so a line break begins one, too.
 */
const INNER_FORMULA = /(\r\n|[;\t\r\n])(?=[\s']*[=+\-@＝＋－＠])/g;
const GUARDED_INNER_FORMULA = /([;\t\n])'(?=[\s']*[=+\-@＝＋－＠])/g;

/**
 * One cell of a comma-separated file. Spreadsheet programs run a text that begins like a formula, so such a text
 * gets an apostrophe in front; numbers keep their minus.
 */
export function toCsvCell(value: string | number | boolean | null | undefined): string {
  const isFormula = typeof value === "string" && FORMULA.test(value);
  const text = `${isFormula ? "'" : ""}${value ?? ""}`.replace(INNER_FORMULA, "$1'");
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** The text that `toCsvCell` got, without spaces around it. Some programs keep the apostrophe, others drop it. */
function readCsvCell(cell: string): string {
  const text = cell.trimStart().replace(GUARDED_INNER_FORMULA, "$1");
  return (text.startsWith("'") && FORMULA.test(text.slice(1)) ? text.slice(1) : text).trim();
}

/** The cells of a row by the names of their columns. */
export type CsvRow = ReadonlyMap<string, string>;

export interface CsvTable {
  readonly columns: readonly string[];
  readonly rows: readonly CsvRow[];
  /** Where the comma is the decimal sign, programs write semicolons between the cells. */
  readonly hasDecimalCommas: boolean;
  /** The row in which a quote is opened and never closed: neither it nor what follows can be read. Row 1 has the names. */
  readonly unclosedRow?: number;
}

/** Reads a table as spreadsheet programs write it. Rows without any text don't count. */
export function parseCsvText(text: string): CsvTable {
  const { lines, separator, isOpen } = splitCsvLines(text);
  const [columns = [], ...rows] = lines;
  return {
    columns,
    rows: rows.map((cells) => new Map(columns.map((column, at) => [column, cells[at] ?? ""]))),
    hasDecimalCommas: separator === ";",
    ...(isOpen && { unclosedRow: lines.length + 1 }),
  };
}

interface CsvLines {
  readonly lines: readonly (readonly string[])[];
  readonly separator: string;
  /** A quote is opened and never closed. */
  readonly isOpen: boolean;
}

/** The cells of each line, the first one's too, whatever they mean. */
export function splitCsvLines(text: string): CsvLines {
  const separator = /^[^\r\n]*;/.test(text) ? ";" : ",";
  const lines: string[][] = [];
  let line: string[] = [];
  let cell = "";
  let isQuoted = false;
  let hasJustClosed = false;
  const endCell = () => {
    line.push(readCsvCell(cell));
    cell = "";
  };
  const endLine = () => {
    endCell();
    if (line.some((value) => value !== "")) lines.push(line);
    line = [];
  };
  for (const [part] of text.replace(/^\uFEFF/, "").matchAll(/"|\r\n?|\n|[,;]|[^",;\r\n]+/g)) {
    if (part === '"') {
      // Two quotes within quotes are one.
      if (hasJustClosed) cell += part;
      hasJustClosed = isQuoted;
      isQuoted = !isQuoted;
      continue;
    }
    hasJustClosed = false;
    const isLineEnd = part.startsWith("\r") || part === "\n";
    if (!isQuoted && isLineEnd) endLine();
    else if (!isQuoted && part === separator) endCell();
    else cell += isLineEnd ? "\n" : part;
  }
  if (!isQuoted) endLine();
  return { lines, separator, isOpen: isQuoted };
}

/** The number in a cell; NaN for what is none. Spaces may stand between its thousands. */
export function parseCsvNumber(cell: string, hasDecimalCommas: boolean): number {
  const digits = cell.replace(/\s/g, "");
  const text = hasDecimalCommas && !digits.includes(".") ? digits.replace(",", ".") : digits;
  return /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i.test(text) ? Number(text) : Number.NaN;
}

/** Whether a cell is a thousand to some and one to others: "1,000", and "1.000" where the comma is the decimal sign. */
export function isThousandOrOne(cell: string, hasDecimalCommas: boolean): boolean {
  return (hasDecimalCommas ? /^[1-9]\d{0,2}\.\d{3}$/ : /^[1-9]\d{0,2},\d{3}$/).test(cell);
}

/** The sentence about a row that was never closed; nothing where all could be read. */
export function describeUnclosedRow({ unclosedRow }: CsvTable): string | undefined {
  if (unclosedRow === undefined) return undefined;
  return `Row ${unclosedRow}: a quotation mark is opened and never closed. This row and all below it were not read.`;
}
