/*
 * Turns the text of a tax invoice into items with whole-cent amounts, a total, a tax sum and a
 * list of issues. readTaxInvoice finds the heading, the invoice line and the total, then gives the
 * lines between the last two to readProducts and the rest to readSummary. Both walk their lines
 * with a cursor and collect issues instead of throwing. The results are then compared with each
 * other, and finish decides whether the invoice can be confirmed. toSlipLines later turns the
 * items into recognition lines.
 */
import { sumOf } from "../../base/numbers";
import { withoutAbsent } from "../../base/recordFields";
import { type InvoiceIssue, isStop } from "./invoiceIssues";
import type { TillSlipRecognitionLine } from "./slipTextRecords";

/** A line of a text with its number, counted from 1. */
export interface SourceLine {
  readonly text: string;
  readonly number: number;
}

export interface InvoiceItem {
  readonly description: string;
  readonly cents: number;
  /**
   * Set together with unitCents, once a count line such as "2 @ N$12.99" was read below the item.
   */
  readonly count?: number;
  readonly unitCents?: number;
  /** The lines it was read from: its description, its amount and its count. */
  readonly lines: readonly number[];
}

/** A tax invoice with one value a line, whose sums were all compared. */
export interface TaxInvoice {
  readonly items: readonly InvoiceItem[];
  /**
   * Absent when no amount stood on the line of the total or right below it.
   */
  readonly totalCents?: number;
  readonly taxCents?: number;
  readonly issues: readonly InvoiceIssue[];
  readonly canConfirm: boolean;
}

/**
 * Has no capture group, so the patterns built from it can count their own groups. The two decimals
 * are required, which readMoneyCents relies on.
 */
export const MONEY = String.raw`N\$\d+\.\d{2}`;
/**
 * An item's amount may end in an asterisk. Unit prices and summary amounts are tested with
 * PLAIN_AMOUNT, which refuses it.
 */
const AMOUNT = new RegExp(`^${MONEY}(\\*?)$`, "i");
const PLAIN_AMOUNT = new RegExp(`^${MONEY}$`, "i");
const INVOICE_LINE = /\bVAT\b.*\bTAX\s+INVOICE\b/i;
/**
 * Group 1 is the count in brackets and group 2 the amount. Both may be absent: "TOTAL [3] N$45.00"
 * has both, "TOTAL" neither.
 */
const TOTAL_LINE = new RegExp(String.raw`^TOTAL(?:\s*\[(\d+)\])?(?:\s+(${MONEY}))?$`, "i");
/**
 * A bare alternation, so a pattern that uses it has to wrap it in a group, as PAYMENT_LINE does.
 */
export const PAYMENTS = String.raw`ELECTRONIC\s+PAYMENT|CASH\s+PAYMENT|CARD\s+PAYMENT|CREDIT\s+CARD|DEBIT\s+CARD|CASH|CARD|EFT|PAYMENT`;
const PAYMENT_LINE = new RegExp(String.raw`^(?:${PAYMENTS})(?:\s+(${MONEY}))?$`, "i");
const TAX_ROW = new RegExp(String.raw`^\*?\s*(\d+(?:\.\d{1,2})?)%(?:\s+(${MONEY}))?$`, "i");
/**
 * A dollar sign counts as foreign unless an N stands right before it, so "N$5.00" passes and
 * "$5.00" doesn't.
 */
const FOREIGN = /US\$|\b(?:USD|EUR|ZAR|NAD)\b|[€£]|(?<!N)\$|^R\s*\d/i;
const COUNT = new RegExp(String.raw`^(\d+)\s*@\s*(${MONEY})?$`, "i");
const SUMMARY =
  /^(?:TOTAL|SUBTOTAL|PAYMENT|ELECTRONIC PAYMENT|CASH|CARD|CREDIT|DEBIT|EFT|RATE|TAX|GROSS|NET|VAT|TENDERED|CHANGE|DISCOUNT)\b/i;
const OTHER_VALUE = /^[-\u2212]\s*N\$|^N\$\s*[-\u2212]|N\$|^[+-]?\d+(?:[.,]\d+)?\*?$/i;
/**
 * Leaves out tab, line feed and carriage return. A tab within a name is therefore accepted.
 */
const CONTROL = /[\0-\x08\x0b\x0c\x0e-\x1f]/;

const LONGEST_TEXT = 100_000;
const MOST_LINES = 2000;

/**
 * "\r\n" comes first in the pattern so that it counts as one break. Blank lines keep their number
 * here, and readTaxInvoice drops them afterwards, so the numbers still point into the original
 * text.
 */
export const splitSource = (text: string): readonly SourceLine[] =>
  text.split(/\r\n|\r|\n/).map((line, at) => ({ text: line.trim(), number: at + 1 }));

/**
 * Drops everything but the digits, so "N$12.99*" gives 1299. This is right only for text with
 * exactly two decimals; match it against a money pattern first.
 */
export const readMoneyCents = (amount: string): number => Number(amount.replace(/\D/g, ""));

/**
 * Reads a Checkers tax invoice that has one value a line. Nothing is put right: whatever doesn't fit is an issue, and one
 * doubt keeps the whole from being confirmed as it is.
 */
export function readTaxInvoice(text: string): TaxInvoice {
  const source = splitSource(text);
  if (text.trim() === "" || text.length > LONGEST_TEXT || source.length > MOST_LINES) {
    return finish([], ["unsupportedInput"]);
  }
  const lines = source.filter((line) => line.text !== "");
  // Gives positions in the lines without blanks, not line numbers. A match at position 0 is kept,
  // because flatMap drops just the empty arrays.
  const placesOf = (pattern: RegExp) => lines.flatMap((line, at) => (pattern.test(line.text) ? at : []));
  const [[heading = -1], invoices, totals] = [placesOf(/^CHECKERS$/i), placesOf(INVOICE_LINE), placesOf(TOTAL_LINE)];
  const [from = -1, to = -1] = [invoices[0], totals[0]];
  // The heading may occur more than once, and its first place counts. The invoice line and the
  // total must each occur exactly once and in this order, or it's unclear which lines are
  // products.
  if (heading < 0 || invoices.length !== 1 || totals.length !== 1 || heading >= from || from >= to) {
    return finish([], ["boundary"]);
  }
  const products = readProducts(lines.slice(from + 1, to));
  // The line of the total is included, since readSummary takes its first line as the total.
  const summary = readSummary(lines.slice(to));
  const { totalCents, paymentCents, taxRows } = summary;
  const issues = [...products.issues, ...summary.issues];
  const check = (issue: InvoiceIssue, isWrong: boolean) => isWrong && issues.push(issue);
  const sum = sumOf(products.items.map(({ cents }) => cents));
  check("noPayment", paymentCents === undefined);
  check("noTax", taxRows.length === 0);
  // Without a total there is nothing to compare with, and readSummary has already reported
  // "totalAmount".
  if (totalCents !== undefined) {
    check("paymentTotal", paymentCents !== undefined && paymentCents !== totalCents);
    check("unsafeSum", !Number.isSafeInteger(sum));
    check("itemTotal", sum !== totalCents);
    check("taxTotal", sumOf(taxRows.map(({ gross }) => gross)) !== totalCents);
  }
  // Undefined means that no tax row was read, which is different from a tax of zero.
  const taxCents = taxRows.length > 0 ? sumOf(taxRows.map(({ tax }) => tax)) : undefined;
  return finish(products.items, issues, { totalCents, taxCents });
}

function finish(
  items: readonly InvoiceItem[],
  issues: readonly InvoiceIssue[],
  sums: { readonly totalCents?: number | undefined; readonly taxCents?: number | undefined } = {},
): TaxInvoice {
  // Only issues that isStop picks out prevent confirming. An invoice without items can't be
  // confirmed in any case.
  const canConfirm = items.length > 0 && !issues.some(isStop);
  return withoutAbsent<TaxInvoice>({ items, issues, canConfirm, ...sums });
}

/**
 * A name needs at least one letter and must not look like a value, a count or a summary word.
 * "7UP" is a name, "12.50*" is not.
 */
function isDescription({ text }: SourceLine): boolean {
  const isValue = FOREIGN.test(text) || OTHER_VALUE.test(text) || text.includes("@") || SUMMARY.test(text);
  return !isValue && /\p{L}/u.test(text) && !CONTROL.test(text);
}

/** Each run of names is followed by as many amounts. */
function readProducts(lines: readonly SourceLine[]) {
  const items: InvoiceItem[] = [];
  const issues: InvoiceIssue[] = [];
  // The length of the latest run of names. A count line is accepted only after a run of one,
  // because after several it would be unclear which item it counts.
  let lastRun = 0;
  let at = 0;
  // Moves the shared cursor past the fitting lines and returns them. The result is empty, and the
  // cursor stays, when the first line doesn't fit.
  const take = (isFitting: (line: SourceLine) => boolean): readonly SourceLine[] => {
    const start = at;
    while (at < lines.length && isFitting(lines[at]!)) at += 1;
    return lines.slice(start, at);
  };
  while (at < lines.length) {
    const line = lines[at]!;
    if (line.text.includes("@") && !FOREIGN.test(line.text)) {
      const counted = COUNT.exec(line.text);
      const last = items.at(-1);
      // A line that doesn't match COUNT gives NaN here, which the integer check below refuses.
      // That is why counted can be used without a check afterwards.
      const count = Number(counted?.[1]);
      if (!last || last.count || lastRun !== 1 || !Number.isSafeInteger(count) || count < 1) {
        issues.push("quantity");
        break;
      }
      // The unit price stands on the count line or alone on the next one. In the second case that
      // line is used up too, so the cursor moves by two.
      const below = counted![2] ? undefined : lines[at + 1];
      const price = counted![2] ?? (below && PLAIN_AMOUNT.test(below.text) ? below.text : undefined);
      if (!price) {
        issues.push("unitPrice");
        break;
      }
      const unitCents = readMoneyCents(price);
      const used = [...last.lines, line.number, ...(below ? [below.number] : [])];
      items[items.length - 1] = { ...last, count, unitCents, lines: used };
      // For 2 @ N$12.99 the item's amount must be 2 × 1299 = 2598 cents. A mismatch is reported,
      // but the item stays and reading goes on.
      if (count * unitCents !== last.cents) issues.push("quantityPrice");
      at += below ? 2 : 1;
      continue;
    }
    const names = take(isDescription);
    const amounts = take(({ text }) => AMOUNT.test(text));
    // Also ends the loop when neither a name nor an amount was taken, as the cursor would
    // otherwise never move. Items read before the break are kept.
    if (names.length === 0 || names.length !== amounts.length) {
      issues.push(names.length + amounts.length > 0 ? "unequalRuns" : "product");
      break;
    }
    lastRun = names.length;
    // Names and amounts of a longer run are paired by position alone: two names followed by
    // N$20.00 and N$15.00 get them in that order. The issue records that this pairing is an
    // assumption.
    if (lastRun > 1) issues.push("sequence");
    for (const [place, name] of names.entries()) {
      const amount = amounts[place]!;
      const cents = readMoneyCents(amount.text);
      items.push({ description: name.text, cents, lines: [name.number, amount.number] });
    }
  }
  if (items.length === 0) issues.push("noProducts");
  return { items, issues };
}

interface TaxRow {
  readonly tax: number;
  readonly gross: number;
  readonly net: number;
}

/** From the line of the total on. */
function readSummary([first, ...lines]: readonly SourceLine[]) {
  const issues: InvoiceIssue[] = [];
  const taxRows: TaxRow[] = [];
  let paymentCents: number | undefined;
  let [hasPayment, hasHeader] = [false, false];
  let at = 0;
  // Takes the next line only if it is a plain amount. Otherwise the cursor stays and the main loop
  // reads that line itself.
  const takeAmount = (): string | undefined => {
    const next = lines[at];
    if (!next || !PLAIN_AMOUNT.test(next.text)) return undefined;
    at += 1;
    return next.text;
  };
  // The match can't fail, because readTaxInvoice found this line with the same pattern.
  const [, printedCount = "0", ownTotal] = TOTAL_LINE.exec(first!.text)!;
  const total = ownTotal ?? takeAmount();
  if (!total) issues.push("totalAmount");
  if (!Number.isSafeInteger(Number(printedCount))) issues.push("printedCount");

  // Reads one line a turn, and the order of the branches matters: a line with a foreign currency
  // is reported and not read further. A line that fits nothing is a "summary" issue, except a bare
  // number of eight or more digits after a tax row.
  while (at < lines.length) {
    const { text } = lines[at]!;
    at += 1;
    const payment = PAYMENT_LINE.exec(text);
    const row = TAX_ROW.exec(text);
    if (FOREIGN.test(text)) issues.push("currency");
    else if (payment) {
      // A payment must come once and before the tax table. A refused one doesn't take its amount,
      // so an amount on the line below is reported as well.
      if (hasPayment || hasHeader) issues.push("secondPayment");
      else {
        hasPayment = true;
        const amount = payment[1] ?? takeAmount();
        if (amount) paymentCents = readMoneyCents(amount);
        else issues.push("paymentAmount");
      }
    } else if (/^RATE(?:\s+TAX\s+GROSS\s+NET)?$/i.test(text)) {
      if (hasHeader) issues.push("secondTaxHeader");
      // The header is either one line or four with a word each. Near the end of the text the slice
      // is shorter, so the comparison fails and "taxHeader" is reported.
      if (/^RATE$/i.test(text)) {
        const columns = lines.slice(at, at + 3).map((column) => column.text.toUpperCase());
        if (columns.join(" ") !== "TAX GROSS NET") {
          issues.push("taxHeader");
          break;
        }
        at += 3;
      }
      hasHeader = true;
    } else if (row) {
      if (!hasHeader) {
        issues.push("taxColumns");
        break;
      }
      // The rate may have the first amount beside it. What is missing up to three is taken from
      // the lines below.
      const amounts = row[2] ? [row[2]] : [];
      while (amounts.length < 3) {
        const next = takeAmount();
        if (!next) break;
        amounts.push(next);
      }
      if (amounts.length < 3 || Number(row[1]) > 100) {
        issues.push("taxRow");
        break;
      }
      // The amounts come in the order of the header: tax, gross, net. N$6.00, N$46.00 and N$40.00
      // fit, as 600 + 4000 = 4600.
      const [tax, gross, net] = amounts.map(readMoneyCents) as [number, number, number];
      taxRows.push({ tax, gross, net });
      if (tax + net !== gross) issues.push("taxSum");
    } else if (!(taxRows.length > 0 && /^\d{8,}$/.test(text))) issues.push("summary");
  }
  return { totalCents: total ? readMoneyCents(total) : undefined, paymentCents, taxRows, issues };
}

/** The items as the lines of a slip. */
export function toSlipLines(
  items: readonly InvoiceItem[],
  rawTextOf: (lines: readonly number[]) => string,
): readonly TillSlipRecognitionLine[] {
  // The position in the items becomes sourceOrder, and cents become whole units with decimals:
  // 2598 gives 25.98.
  return items.map(({ description, cents, count, unitCents, lines }, sourceOrder) =>
    withoutAbsent<TillSlipRecognitionLine>({
      sourcePage: 1,
      sourceOrder,
      rawText: rawTextOf(lines),
      description,
      kind: "product",
      lineTotal: cents / 100,
      packageCount: count,
      unitPrice: unitCents === undefined ? undefined : unitCents / 100,
      confidence: "low",
    }),
  );
}
