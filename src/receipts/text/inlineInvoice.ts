import type { TillSlipRecognitionLine } from "./slipTextRecords";
import {
  PAYMENTS,
  readMoneyCents,
  readTaxInvoice,
  type SourceLine,
  splitSource,
  type TaxInvoice,
  toSlipLines,
} from "./taxInvoice";

/** One value of a text, with the lines that it came from. */
export interface Token {
  readonly text: string;
  readonly refs: readonly number[];
  readonly isName?: boolean;
}

export interface InvoiceReading {
  readonly invoice: TaxInvoice;
  readonly rows: readonly TillSlipRecognitionLine[];
}

const MONEY = String.raw`N\$\s*\d+\.\d{2}`;
const TOTAL = new RegExp(String.raw`^(TOTAL(?:\s*\[\d+\])?)(?:\s+(${MONEY}))?$`, "i");
const AMOUNT = new RegExp(String.raw`^${MONEY}\*?$`, "i");
const COUNT = new RegExp(String.raw`^(\d+)\s*@\s*(${MONEY})?$`, "i");
const LAST_AMOUNT = new RegExp(String.raw`\s*(${MONEY}\*?)$`, "i");
const PAYMENT = new RegExp(String.raw`^(${PAYMENTS})\s+(${MONEY})$`, "i");
const TAX_ROW = new RegExp(String.raw`^(\*?\s*\d+(?:\.\d{1,2})?%)\s*(${MONEY})\s+(${MONEY})\s+(${MONEY})$`, "i");
const TWO_RATES = new RegExp(
  String.raw`^(\*?\s*\d+(?:\.\d{1,2})?%)\s+(${MONEY})\s+(\*?\s*\d+(?:\.\d{1,2})?%)\s+(${MONEY})$`,
  "i",
);
const NO_NAME = /N\$|@|\b(?:TOTAL|SUBTOTAL|PAYMENT|CASH|CARD|VAT|TAX|NAD|USD|EUR|ZAR)\b/i;
const HAS_MONEY = /N\$|\b(?:NAD|USD|EUR|ZAR|TOTAL|PAYMENT|TAX|GROSS|NET|VAT|CASH|CARD)\b|\d[.,]\d{2}(?!\d)/i;
const FOOTER = /^(?:date|time|store|reg|register|txn|please keep|as proof|of purchase|you were served by)\b/i;
const FOOTER_VALUE = /^(?:\d{1,2}\/\d{1,2}\/(?:\d{4}|\d{2})|\d{1,2}:\d{2}|\d{1,8}|[-=_]{3,})$/;
const FOOTER_VALUES = /^\d{1,2}\/\d{1,2}\/(?:\d{4}|\d{2})\s+(?:[01]?\d|2[0-3]):[0-5]\d\s+\d{1,8}\s+\d{1,8}\s+\d{1,8}$/;
const ROUNDING = /^for cash rounding,?\s+vat shown on this slip must be adjusted for input tax\.?$/i;

const toAmount = (text: string) => text.replace(/\s/g, "");

/** A tax invoice whose lines hold more than one value, or that goes on behind its tax table. */
export function readInlineTaxInvoice(text: string): InvoiceReading | undefined {
  const source = splitSource(text);
  const reading = readInlineTokens(source.filter((line) => line.text !== ""));
  const original = text.split(/\r\n|\r|\n/);
  return reading && withRows(reading, (refs) => refs.map((ref) => original[ref - 1]).join("\n"));
}

function readInlineTokens(lines: readonly SourceLine[]): readonly Token[] | undefined {
  const placesOf = (pattern: RegExp) => lines.flatMap((line, at) => (pattern.test(line.text) ? at : []));
  const [invoices, totals] = [placesOf(/\bTAX\s+INVOICE\b/i), placesOf(TOTAL)];
  const [invoice = -1, total = -1] = [invoices[0], totals[0]];
  const isOne = invoices.length === 1 && totals.length === 1 && invoice < total;
  const isTaxed = lines.slice(0, invoice + 1).some((line) => /\bVAT\b/i.test(line.text));
  if (!isOne || !isTaxed || placesOf(/^CHECKERS$/i).length === 0) return undefined;

  const across = findTaxAcross(lines, total);
  const skipped = findFooter(lines, total);
  const tokens: Token[] = [];
  let [hasHeader, isFooter] = [false, false];
  for (const [at, { text, number }] of lines.entries()) {
    const put = (...texts: readonly string[]) => tokens.push(...texts.map((one) => ({ text: one, refs: [number] })));
    if (at < invoice) put(text);
    else if (at === invoice) put("VAT TAX INVOICE");
    else if (at < total) tokens.push(...splitProduct(text, number));
    else if (at === total) {
      const [, label = "", amount] = TOTAL.exec(text)!;
      put(label, ...(amount ? [toAmount(amount)] : []));
    } else if (across?.at === at) put(...across.tokens);
    else if (across && at > across.at && at <= across.at + 4) continue;
    else {
      if (/^RATE(?:\s+TAX\s+GROSS\s+NET)?$/i.test(text)) hasHeader = true;
      const [payment, row] = [PAYMENT.exec(text), TAX_ROW.exec(text)];
      if (hasHeader && FOOTER.test(text) && !HAS_MONEY.test(text)) isFooter = true;
      else if (isFooter && (skipped.has(at) || (FOOTER_VALUE.test(text) && !HAS_MONEY.test(text)))) continue;
      else if (skipped.has(at) && ROUNDING.test(text)) continue;
      else if (payment) put(payment[1]!, toAmount(payment[2]!));
      else if (row) put(row[1]!.replace(/\s+/g, " "), ...row.slice(2).map(toAmount));
      else put(AMOUNT.test(text) ? toAmount(text) : text);
    }
  }
  return tokens;
}

function splitProduct(text: string, number: number): readonly Token[] {
  const refs = [number];
  const counted = COUNT.exec(text);
  if (counted) {
    return [`${counted[1]} @`, ...(counted[2] ? [toAmount(counted[2])] : [])].map((one) => ({ text: one, refs }));
  }
  if (AMOUNT.test(text)) return [{ text: toAmount(text), refs }];
  const last = LAST_AMOUNT.exec(text);
  const name = last ? text.slice(0, last.index).trim() : "";
  if (last && name && !/N\$|@|[-\u2212]$|\b(?:NAD|EUR|USD|ZAR)\b/i.test(name)) {
    return [
      { text: name, refs, isName: true },
      { text: toAmount(last[1]!), refs },
    ];
  }
  return [{ text, refs, isName: /\p{L}/u.test(text) && !NO_NAME.test(text) }];
}

/** Some readers return the tax of both rates first, and then their four other amounts in some order. */
function findTaxAcross(lines: readonly SourceLine[], totalAt: number) {
  const own = TOTAL.exec(lines[totalAt]!.text)?.[2];
  const below = lines[totalAt + 1]?.text ?? "";
  const total = own ?? (AMOUNT.test(below) ? below : undefined);
  if (!total) return undefined;
  for (let at = totalAt + 1; at < lines.length; at += 1) {
    const match = TWO_RATES.exec(lines[at]!.text);
    const header = lines.slice(Math.max(0, at - 4), at).map(({ text }) => text.toUpperCase());
    if (!match || !/\bRATE TAX GROSS NET$/.test(header.join(" ").replace(/\s+/g, " "))) continue;
    const amounts = lines.slice(at + 1, at + 5).map(({ text }) => text);
    if (amounts.length < 4 || !amounts.every((text) => AMOUNT.test(text)) || AMOUNT.test(lines[at + 5]?.text ?? ""))
      continue;
    const [, firstRate = "", firstTax = "", secondRate = "", secondTax = ""] = match;
    const rates = [firstRate, secondRate].map((rate) => rate.replace(/\s+/g, " "));
    const percents = rates.map((rate) => Number(rate.replace(/[^\d.]/g, "")));
    if (percents[0] === percents[1] || percents.some((percent) => percent > 100)) continue;
    const taxes = [firstTax, secondTax].map(readMoneyCents);
    const cents = amounts.map(readMoneyCents);
    const isRow = (place: 0 | 1, gross: number, net: number) =>
      taxes[place]! + net === gross && Math.round((net * percents[place]!) / 100) === taxes[place];
    const found = new Map<string, readonly number[]>();
    for (const order of ORDERS) {
      const [gross, net, otherGross, otherNet] = order.map((place) => cents[place]!) as [
        number,
        number,
        number,
        number,
      ];
      const isFitting =
        isRow(0, gross, net) && isRow(1, otherGross, otherNet) && gross + otherGross === readMoneyCents(total);
      if (isFitting) found.set([gross, net, otherGross, otherNet].join(" "), order);
    }
    const [order] = found.values();
    if (!order || found.size !== 1) continue;
    const [gross, net, otherGross, otherNet] = order.map((place) => toAmount(amounts[place]!)) as [
      string,
      string,
      string,
      string,
    ];
    const tokens = [rates[0]!, toAmount(firstTax), gross, net, rates[1]!, toAmount(secondTax), otherGross, otherNet];
    return { at, tokens };
  }
  return undefined;
}

const ORDERS = [0, 1, 2, 3].flatMap((a) =>
  [0, 1, 2, 3].flatMap((b) =>
    [0, 1, 2, 3].flatMap((c) => (new Set([a, b, c]).size === 3 ? [[a, b, c, 6 - a - b - c]] : [])),
  ),
);

/** Lines behind the total that say nothing of it. */
function findFooter(lines: readonly SourceLine[], totalAt: number): ReadonlySet<number> {
  const skipped = new Set<number>();
  const joined = (at: number, count: number) =>
    lines
      .slice(at, at + count)
      .map(({ text }) => text)
      .join(" ");
  const skip = (at: number, count: number) => {
    for (let place = at; place < at + count; place += 1) skipped.add(place);
  };
  for (let at = totalAt + 1; at < lines.length; at += 1) {
    for (const count of [1, 2]) if (ROUNDING.test(joined(at, count))) skip(at, count);
    if (!/^DATE\b/i.test(lines[at]!.text)) continue;
    const heads = [1, 2, 3, 4, 5].find((count) => /^DATE\s+TIME\s+STORE\s+REG\s+TXN$/i.test(joined(at, count)));
    const values = heads && [1, 2].find((count) => FOOTER_VALUES.test(joined(at + heads, count)));
    if (heads && values) skip(at + heads, values);
  }
  return skipped;
}

/** Reads the values one a line. Names that no price was found for are rows as well. */
export function withRows(tokens: readonly Token[], rawTextOf: (refs: readonly number[]) => string): InvoiceReading {
  const invoice = readTaxInvoice(tokens.map(({ text }) => text).join("\n"));
  const refsOf = (lines: readonly number[]) => [...new Set(lines.flatMap((line) => tokens[line - 1]!.refs))];
  const priced = toSlipLines(invoice.items, (lines) => rawTextOf(refsOf(lines))).map((row, at) => ({
    row,
    refs: refsOf(invoice.items[at]!.lines),
  }));
  const used = new Set(priced.flatMap(({ refs }) => refs));
  const others = tokens.flatMap(({ text, refs, isName }) => {
    if (!isName || refs.some((ref) => used.has(ref))) return [];
    for (const ref of refs) used.add(ref);
    const row = {
      sourcePage: 1,
      rawText: rawTextOf(refs),
      description: text,
      kind: "product",
      confidence: "low",
    } as const;
    return [{ row, refs }];
  });
  const rows = [...priced, ...others].sort((a, b) => a.refs[0]! - b.refs[0]!);
  return { invoice, rows: rows.map(({ row }, sourceOrder) => ({ ...row, sourceOrder })) };
}
