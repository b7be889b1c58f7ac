import { type InvoiceReading, readInlineTaxInvoice, type Token } from "./inlineInvoice";
import { PAYMENTS, readMoneyCents, readTaxInvoice, splitSource } from "./taxInvoice";

/** What the supermarket prints behind "VAT No". Without it, no two photos are known to show one of its slips. */
const SUPERMARKET_VAT_NUMBER = import.meta.env?.VITE_SUPERMARKET_VAT_NUMBER?.trim() ?? "";

const MONEY = String.raw`N\$\s*(?:\d{1,3}(?:[.,]\d{3})+|\d+)\.\d{2}\*?`;
const AMOUNT = new RegExp(`^${MONEY}$`, "i");
const AMOUNTS = new RegExp(MONEY, "gi");
const COUNT = /^(\d+)\s*\.?\s*@$/;
const RATE = /^\*?\s*(\d+(?:\.\d{1,2})?)\s*%$/;
const RATE_ROW = new RegExp(String.raw`^(\*?\s*\d+(?:\.\d{1,2})?\s*%)\s+(${MONEY})\s+(${MONEY})\s+(${MONEY})$`, "i");
const PAYMENT = new RegExp(`^(?:${PAYMENTS})$`, "i");
const NO_LABEL =
  /N\$|@|\b(?:TOTAL|SUBTOTAL|PAYMENT|VAT|TAX)\b|\b(?:USD|EUR|ZAR|NAD)(?=[\s\d]|$)|[^\p{L}\p{N}\s&/.$'-]/iu;
const FOOTER = [
  /^\d{14,}$/,
  /^date$/i,
  /^time$/i,
  /^store reg txn$/i,
  /^\d{1,2}\/\d{1,2}\/(?:\d{4}|\d{2})\s+\d{1,2}:\d{2}(?:\s+\d{1,8}){1,3}$/,
  /^\d{1,8}\s+\d{1,8}$/,
  /^please keep your till slip$/i,
  /^as proof of purchase$/i,
  /^for cash rounding,?$/i,
  /^vat shown on this(?: slip must be adjusted for input tax\.?)?$/i,
];
const [MOST_TOKENS, MOST_RUNS] = [1000, 100];
const [MOST_STEPS, MOST_PARTS] = [500, 8];

interface Run {
  readonly labels: readonly Token[];
  readonly prices: readonly Token[];
  readonly count?: Token;
  readonly unit?: Token;
}

interface Entry {
  readonly label: Token;
  readonly price: Token;
  readonly count?: Token | undefined;
  readonly unit?: Token | undefined;
  /** It stood alone, so its price is beyond doubt. */
  readonly isExplicit: boolean;
  readonly refs: readonly number[];
}

/**
 * One long slip on two photos that overlap, whose texts are joined by a rule. Once two such photos are recognised, whatever
 * doesn't fit is a conflict, and no price is told at all.
 */
export function readOverlappingReceiptPhotos(
  text: string,
  vatNumber = SUPERMARKET_VAT_NUMBER,
): InvoiceReading | undefined {
  if (!vatNumber) return undefined;
  const tokens = readTokens(text);
  const placesOf = (pattern: RegExp) => tokens.flatMap((token, at) => (pattern.test(token.text) ? at : []));
  const [rules, invoices, totals] = [/^_{3,}$/, /\bVAT\b.*\bTAX\s+INVOICE\b/i, /^TOTAL(?:\s*\[\d+\])?$/i].map(placesOf);
  const [[rule = -1], [invoice = -1], [total = -1]] = [rules!, invoices!, totals!];
  const [shop = -1] = placesOf(/^SHOPRITE NAMIBIA \(PTY\) LTD$/i);
  const isOne = [rules, invoices, totals].every((places) => places!.length === 1);
  const printed = /\bVAT\s*No\.?\s*:?\s*([\d-]+)/i.exec(tokens[invoice]?.text ?? "")?.[1];
  if (!isOne || shop < 0 || shop >= invoice || invoice >= rule || rule >= total || printed !== vatNumber)
    return undefined;

  const original = text.split(/\r\n|\r|\n/);
  const entries =
    tokens.length <= MOST_TOKENS
      ? joinPhotos(tokens.slice(invoice + 1, rule), tokens.slice(rule + 1, total))
      : undefined;
  const summary = entries && readSummary(tokens.slice(total));
  if (entries && summary) {
    const products = entries.flatMap(({ label, price, count, unit }) => [
      label,
      price,
      ...(count && unit ? [count, unit] : []),
    ]);
    const joined = ["CHECKERS", "VAT TAX INVOICE", ...products.map((token) => token.text), ...summary].join("\n");
    const reading = readInlineTaxInvoice(joined);
    if (reading?.rows.length === entries.length) {
      const rows = reading.rows.map((row, at) => {
        const refs = [...new Set(entries[at]!.refs)].sort((a, b) => a - b);
        return { ...row, rawText: refs.map((ref) => original[ref - 1]).join("\n") };
      });
      return { rows, invoice: { ...reading.invoice, issues: [...reading.invoice.issues, "overlap"] } };
    }
  }
  return { rows: [], invoice: { ...readTaxInvoice(text), items: [], issues: ["overlapConflict"], canConfirm: false } };
}

function readTokens(text: string): readonly Token[] {
  return splitSource(text).flatMap(({ text: line, number }): readonly Token[] => {
    if (line === "") return [];
    const amounts = line.match(AMOUNTS) ?? [];
    const isOnlyAmounts = amounts.length > 0 && line.replace(AMOUNTS, "").trim() === "";
    const texts = isOnlyAmounts ? amounts.map(toAmount) : [line.replace(AMOUNTS, toAmount)];
    return texts.map((one) => ({ text: one, refs: [number] }));
  });
}

/** "N$ 1,234.56" is N$1234.56. */
const toAmount = (text: string) => text.replace(/\s/g, "").replace(/[.,](?=.*\.)/g, "");

function joinPhotos(above: readonly Token[], below: readonly Token[]): readonly Entry[] | undefined {
  const [first, second] = [splitLabelPriceRuns(above, false), splitLabelPriceRuns(below, true)];
  if (!first || !second?.leading) return undefined;
  const labelsOf = (runs: readonly Run[]) => runs.flatMap(({ labels }) => labels);
  const upper = first.runs.map((run) => splitJoinedLabels(run, labelsOf(second.runs)));
  const lower = second.runs.map((run) => splitJoinedLabels(run, labelsOf(first.runs)));
  if (upper.includes(undefined) || lower.includes(undefined)) return undefined;
  const [runs, entries] = [upper as readonly Run[], (lower as readonly Run[]).flatMap(toEntries)];
  const joined = runs.flatMap((run, at) => {
    const isBoundary = run.labels.length === 1 && !run.count && run.prices[0]!.text === second.leading!.text;
    const matched = isBoundary ? matchOverlap(runs.slice(at + 1), entries) : undefined;
    if (!matched) return [];
    const before = runs.slice(0, at + 1).flatMap(toEntries);
    const last = before.at(-1)!;
    return [[...before.slice(0, -1), { ...last, refs: [...last.refs, ...second.leading!.refs] }, ...matched]];
  });
  return joined.length === 1 ? joined[0] : undefined;
}

function toEntries({ labels, prices, count, unit }: Run): readonly Entry[] {
  return labels.map((label, at) => {
    const price = prices[at]!;
    const refs = [label, price, count, unit].flatMap((token) => token?.refs ?? []);
    return { label, price, count, unit, isExplicit: labels.length === 1, refs };
  });
}

/** The entries of the lower photo, where they begin with all that the upper one still shows. */
function matchOverlap(runs: readonly Run[], entries: readonly Entry[]): readonly Entry[] | undefined {
  const matched = [...entries];
  const single: Entry[] = [];
  let at = 0;
  for (const run of runs) {
    const own = toEntries(run);
    const others = entries.slice(at, at + own.length);
    const [entry, other] = [own[0]!, others[0]];
    const isSame =
      own.length === 1
        ? other !== undefined && entryKeyOf(entry) === entryKeyOf(other)
        : others.length === own.length &&
          others.every(({ isExplicit, count }) => isExplicit && !count) &&
          new Set(run.labels.map(keyOf)).size === own.length &&
          isSameCollection(
            run.labels.map(keyOf),
            others.map(({ label }) => keyOf(label)),
          ) &&
          isSameCollection(
            run.prices.map(({ text }) => text),
            others.map(({ price }) => price.text),
          );
    if (!isSame) return undefined;
    if (own.length === 1) single.push(entry);
    const refs = own.flatMap((one) => one.refs);
    for (const [place, one] of others.entries()) matched[at + place] = { ...one, refs: [...one.refs, ...refs] };
    at += own.length;
  }
  const isProven =
    single.length >= 4 &&
    new Set(single.map(({ label }) => keyOf(label))).size >= 3 &&
    new Set(single.map(({ price }) => price.text)).size >= 2;
  return isProven ? matched : undefined;
}

const isSameCollection = (a: readonly string[], b: readonly string[]) =>
  [...a].sort().join("\n") === [...b].sort().join("\n");
const entryKeyOf = ({ label, price, count, unit }: Entry) =>
  [keyOf(label), price.text, count?.text, unit?.text].join("|");

/** Readers take a five for an S. */
function keyOf({ text }: Token): string {
  return text
    .toUpperCase()
    .replace(/(?<=\d)[S$](?![\p{L}\p{N}])/gu, "5")
    .replace(/[^\p{L}\p{N}]/gu, "");
}

const isPrice = ({ text }: Token) => AMOUNT.test(text);
const isLabel = ({ text }: Token) => /\p{L}/u.test(text) && !NO_LABEL.test(text);

function splitLabelPriceRuns(tokens: readonly Token[], hasLeading: boolean) {
  let at = 0;
  const take = (isFitting: (token: Token) => boolean) => {
    const start = at;
    while (at < tokens.length && isFitting(tokens[at]!)) at += 1;
    return tokens.slice(start, at);
  };
  const leading = hasLeading && tokens[0] && isPrice(tokens[0]) ? tokens[at++] : undefined;
  const runs: Run[] = [];
  while (at < tokens.length) {
    const [labels, prices] = [take(isLabel), take(isPrice)];
    if (labels.length === 0 || prices.length === 0 || runs.length >= MOST_RUNS) return undefined;
    const count = Number(COUNT.exec(tokens[at]?.text ?? "")?.[1]);
    if (Number.isNaN(count)) {
      runs.push({ labels, prices });
      continue;
    }
    const unit = tokens[at + 1];
    const isSound =
      labels.length === 1 &&
      prices.length === 1 &&
      unit !== undefined &&
      isPrice(unit) &&
      count > 0 &&
      readMoneyCents(prices[0]!.text) === count * readMoneyCents(unit.text);
    if (!isSound) return undefined;
    runs.push({ labels, prices, count: { ...tokens[at]!, text: `${count} @` }, unit });
    at += 2;
  }
  return { leading, runs };
}

/** Names that a reader has run together are told apart by those of the other photo, if that can be done in one way only. */
function splitJoinedLabels(run: Run, others: readonly Token[]): Run | undefined {
  if (run.labels.length === run.prices.length) return run;
  if (run.labels.length > run.prices.length || run.count) return undefined;
  const known = new Map(others.map((token) => [keyOf(token), token]));
  const labels: Token[] = [];
  for (const label of run.labels) {
    const parts = findOnlySplit(keyOf(label), known);
    if (!parts) return undefined;
    labels.push(...parts.map((part) => ({ text: part.text, refs: [...label.refs, ...part.refs] })));
  }
  return labels.length === run.prices.length ? { ...run, labels } : undefined;
}

function findOnlySplit(key: string, known: ReadonlyMap<string, Token>): readonly Token[] | undefined {
  const found: (readonly Token[])[] = [];
  let steps = 0;
  const search = (rest: string, parts: readonly Token[]): void => {
    if (rest === "") found.push(parts);
    if (rest === "" || parts.length >= MOST_PARTS) return;
    for (const [part, token] of known) {
      steps += 1;
      if (found.length > 1 || steps > MOST_STEPS) return;
      if (part && rest.startsWith(part)) search(rest.slice(part.length), [...parts, token]);
    }
  };
  search(key, []);
  return found.length === 1 && steps <= MOST_STEPS ? found[0] : undefined;
}

/** The total, its payment and the tax of two rates, one value a line. */
function readSummary([label, total, payment, paid, ...rest]: readonly Token[]): readonly string[] | undefined {
  const isPaid = total && paid && isPrice(total) && total.text === paid.text && PAYMENT.test(payment?.text ?? "");
  if (!isPaid) return undefined;
  const heads: string[] = [];
  const taxes: string[] = [];
  let at = 0;
  for (; at < rest.length; at += 1) {
    const { text } = rest[at]!;
    const row = RATE_ROW.exec(text);
    if (/^(?:RATE|PATE|TAX|GROSS|NET|DARE)$/i.test(text)) heads.push(text.toUpperCase().replace("PATE", "RATE"));
    else if (row) taxes.push(...row.slice(1));
    else if (RATE.test(text) || AMOUNT.test(text)) taxes.push(text);
    else break;
  }
  const columns = heads.filter((head) => head !== "DARE").sort();
  const isFooter = rest.slice(at).every(({ text }) => FOOTER.some((pattern) => pattern.test(text)));
  const areHeads = columns.join(" ") === "GROSS NET RATE TAX" && heads.length <= 5;
  if (!areHeads || !isFooter || taxes.length !== 8) return undefined;
  let sum = 0;
  for (const [rate, ...amounts] of [taxes.slice(0, 4), taxes.slice(4)]) {
    const percent = Number(RATE.exec(rate!)?.[1]);
    const [tax = 0, gross = 0, net = 0] = amounts.map(readMoneyCents);
    const isSound = amounts.every((amount) => AMOUNT.test(amount) && !amount.endsWith("*")) && tax + net === gross;
    if (!isSound || Math.round((net * percent) / 100) !== tax) return undefined;
    sum += gross;
  }
  const texts = taxes.map((text) => text.replace(/\s+/g, ""));
  return sum === readMoneyCents(total.text)
    ? [label!.text, total.text, payment!.text, paid.text, "RATE TAX GROSS NET", ...texts]
    : undefined;
}
