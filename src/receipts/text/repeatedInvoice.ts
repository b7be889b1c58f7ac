import { isSameValue } from "../../base/sameValue";
import { type InvoiceReading, readInlineTaxInvoice } from "./inlineInvoice";
import { PAYMENTS } from "./taxInvoice";

const MONEY = String.raw`N\$\s*\d+\.\d{2}`;
const TOTAL = new RegExp(String.raw`^TOTAL(?:\s*\[(\d+)\])?(?:\s+${MONEY})?$`, "i");
const TAX_INVOICE = /\bTAX\s+INVOICE\b/i;
const CHECKERS = /^CHECKERS$/i;
const VAT_NUMBER = /\bVAT\s*No\.?\s*:?\s*(\d(?:[\d\s-]*\d)?)/i;
const OTHER_MONEY = /[-+\u2212]\s*N\$|N\$\s*[-+\u2212]|\b(?:USD|EUR|ZAR|NAD)\b|(?<!N)\$|[€£]/i;
const NO_LABEL = /@|N\$|\b(?:TOTAL|SUBTOTAL|PAYMENT|VAT|TAX)\b/i;
const PAYMENT = new RegExp(String.raw`^(?:${PAYMENTS})\b`, "i");
const MOST_SECTIONS = 4;

/** The same slip, returned several times in one text. Copies that differ in anything that counts are none. */
export function readRepeatedReceiptSections(text: string): InvoiceReading | undefined {
  const lines = text.split(/\r\n|\r|\n/);
  const placesOf = (pattern: RegExp) => lines.flatMap((line, at) => (pattern.test(line.trim()) ? at : []));
  const [invoices, totals] = [placesOf(TAX_INVOICE), placesOf(TOTAL)];
  const isRepeated = invoices.length >= 2 && invoices.length <= MOST_SECTIONS && totals.length === invoices.length;
  if (!isRepeated || placesOf(CHECKERS).length === 0) return undefined;
  const starts = invoices.map((invoice, at) => (at === 0 ? 0 : findStart(lines, totals[at - 1]!, invoice)));
  const isOrdered = invoices.every(
    (invoice, at) => invoice < totals[at]! && totals[at]! < (invoices[at + 1] ?? Infinity),
  );
  if (!isOrdered || starts.includes(-1)) return undefined;

  const sections = starts.map((start, at) => lines.slice(start, starts[at + 1]));
  const prints = sections.map(fingerprintReceiptSection);
  const [first] = prints;
  if (!first || !prints.every((print) => print && isSameValue(print.facts, first.facts))) return undefined;
  for (const kind of ["dates", "times", "codes"] as const) {
    if (new Set(prints.flatMap((print) => print![kind])).size > 1) return undefined;
  }
  const readings = sections.flatMap((section) => {
    const own = section.some((line) => CHECKERS.test(line.trim())) ? section : ["Checkers", ...section];
    const reading = readInlineTaxInvoice(own.join("\n"));
    return reading?.invoice.canConfirm ? reading : [];
  });
  const [reading] = readings;
  const factsOf = ({ rows }: InvoiceReading) =>
    rows.map(({ description, lineTotal, packageCount, unitPrice }) => [
      labelKeyOf(description),
      lineTotal ?? null,
      packageCount ?? null,
      unitPrice ?? null,
    ]);
  if (!reading || !readings.every((other) => isSameValue(factsOf(other), factsOf(reading)))) return undefined;
  return { ...reading, invoice: { ...reading.invoice, issues: [...reading.invoice.issues, "repeated"] } };
}

/** A copy begins with the shop's name, or with the "Checkers" above it. */
function findStart(lines: readonly string[], from: number, to: number): number {
  const at = lines.findIndex((line, place) => place > from && place < to && /^\s*SHOPRITE\s+NAMIBIA\b/i.test(line));
  return at > from + 1 && CHECKERS.test(lines[at - 1]!.trim()) ? at - 1 : at;
}

const toKey = (text: string) => text.toUpperCase().replace(/[^\p{L}\p{N}]/gu, "");
const labelKeyOf = (text: string) => toKey(text.toUpperCase().replace(/(?<=\d)S\b/g, "5"));

/** What has to be the same in all copies, with what may be printed in only some of them. */
function fingerprintReceiptSection(section: readonly string[]) {
  const lines = section.map((line) => line.trim()).filter(Boolean);
  const invoice = lines.findIndex((line) => TAX_INVOICE.test(line));
  const total = lines.findIndex((line, at) => at > invoice && TOTAL.test(line));
  if (invoice < 0 || total < 0) return undefined;
  const [head, products, summary] = [lines.slice(0, invoice), lines.slice(invoice + 1, total), lines.slice(total)];
  const vatNumber = VAT_NUMBER.exec([...head, lines[invoice]].join(" "))?.[1];
  const money = new RegExp(`${MONEY}\\*?`, "gi");
  const rest = products.map((line) => line.replace(money, "").trim()).filter(Boolean);
  const isCount = (line: string) => /^\d+\s*@$/.test(line);
  const labels = rest.filter((line) => !isCount(line));
  const summaryText = summary.join("\n");
  const bare = summaryText.replace(money, "").replace(/\d+(?:\.\d{1,2})?\s*%/g, "");
  const payment = summary.find((line) => PAYMENT.test(line));
  const isOdd =
    OTHER_MONEY.test([...products, summaryText].join("\n")) ||
    labels.some((line) => !/\p{L}/u.test(line) || NO_LABEL.test(line)) ||
    /\d[.,]\d{2}(?!\d)/.test(bare);
  if (!vatNumber || !payment || isOdd) return undefined;
  const amountsOf = (text: string) => (text.match(money) ?? []).map((amount) => amount.replace(/\s/g, ""));
  const merchant = head.filter((line) => !CHECKERS.test(line) && !/^[-=_]+$/.test(line));
  const facts = {
    vatNumber: vatNumber.replace(/\D/g, ""),
    merchant: toKey(merchant.join("")),
    labels: labelKeyOf(labels.join(" ")),
    amounts: amountsOf(products.join("\n")),
    counts: rest.filter(isCount).map((line) => Number.parseInt(line, 10)),
    printedCount: TOTAL.exec(summary[0]!)?.[1] ?? "",
    payment: toKey(PAYMENT.exec(payment)![0]),
    summary: amountsOf(summaryText).sort(),
    rates: (summaryText.match(/\d+(?:\.\d{1,2})?(?=\s*%)/g) ?? []).map(Number).sort((a, b) => a - b),
  };
  const dates = [...summaryText.matchAll(/\b(\d{1,2})\/(\d{1,2})\/(\d{4}|\d{2})\b/g)].map(
    ([, day, month, year]) => `${Number(day)}/${Number(month)}/${year!.padStart(4, "20")}`,
  );
  const times = [...summaryText.matchAll(/\b(\d{1,2}):(\d{2})\b/g)].map(
    ([, hour, minute]) => `${Number(hour)}:${minute}`,
  );
  return { facts, dates, times, codes: summary.filter((line) => /^\d{14,}$/.test(line)) };
}
