import {
  isBoolean,
  isFiniteNumber,
  isOneOf,
  isRecord,
  isText,
  membersOf,
  type PlainRecord,
  parseJson,
} from "../../../base/guards";
import { roundTo } from "../../../base/numbers";
import { withoutAbsent } from "../../../base/recordFields";
import type { TillSlipRecognition, TillSlipRecognitionLine } from "../../../receipts/text/slipTextRecords";
import { withoutCodeMarks } from "../codeBlock";

const KEYS = [
  "shopName",
  "branch",
  "receiptNumber",
  "purchaseDateTime",
  "currency",
  "subtotal",
  "discountTotal",
  "taxTotal",
  "total",
  "rawText",
  "lines",
] as const;
const LINE_KEYS = [
  "sourcePage",
  "sourceOrder",
  "rawText",
  "description",
  "productCode",
  "kind",
  "quantity",
  "unit",
  "packageCount",
  "packageQuantity",
  "packageUnit",
  "unitPrice",
  "priceBasis",
  "lineTotal",
  "discount",
  "taxRate",
  "variableWeight",
  "expectedItemIndex",
  "confidence",
] as const;
export const TILL_SLIP_LINE_KINDS = ["product", "discount", "subtotal", "tax", "total", "payment", "other"] as const;
export const MOST_SLIP_LINES = 160;
const LONGEST_ANSWER = 98_304;

/** What a model answered that was asked for one slip. Throws the sentence that says why it is none. */
export function parseTillSlipAiAnswer(rawAnswer: string): TillSlipRecognition {
  const text = rawAnswer.trim();
  if (text === "" || text.length > LONGEST_ANSWER) {
    throw new Error("The model returned an empty or oversized till-slip answer.");
  }
  const answer = parseJson(withoutCodeMarks(text));
  if (answer === undefined) throw new Error("The model did not return valid till-slip JSON.");
  assertSlipMembers(answer);
  const recognition = normalizeTillSlipRecognition(answer);
  if (hasPricedProductLine(recognition)) return recognition;
  throw new Error("The AI answer did not contain a usable priced product line.");
}

/** A member more or less means that the reader answered something else than it was asked. */
export function assertSlipMembers(
  answer: unknown,
): asserts answer is PlainRecord & { readonly lines: readonly PlainRecord[] } {
  if (!hasExactly(answer, KEYS)) {
    throw new Error("The model answer contained missing or unsupported till-slip fields.");
  }
  if (!Array.isArray(answer.lines)) throw new Error("The model answer did not contain a till-slip line list.");
  const odd = answer.lines.findIndex((line) => !hasExactly(line, LINE_KEYS));
  if (odd >= 0) throw new Error(`AI till-slip line ${odd + 1} contained missing or unsupported fields.`);
}

function hasExactly(value: unknown, keys: readonly string[]): value is PlainRecord {
  return isRecord(value) && Object.keys(value).length === keys.length && keys.every((key) => Object.hasOwn(value, key));
}

export function hasPricedProductLine({ lines }: TillSlipRecognition): boolean {
  return lines.some(
    ({ kind, description, lineTotal }) => kind === "product" && description !== "" && lineTotal !== undefined,
  );
}

/** Makes a slip of any value. What doesn't fit is left out. */
export function normalizeTillSlipRecognition(value: unknown): TillSlipRecognition {
  const slip = membersOf(value);
  const [subtotal, discountTotal, taxTotal, total] = [slip.subtotal, slip.discountTotal, slip.taxTotal, slip.total].map(
    readMoney,
  );
  return withoutAbsent<TillSlipRecognition>({
    shopName: cleanText(slip.shopName, 160),
    branch: cleanText(slip.branch, 160),
    receiptNumber: cleanText(slip.receiptNumber, 80),
    purchaseDateTime: cleanText(slip.purchaseDateTime, 40),
    currency: cleanText(slip.currency, 6).toUpperCase(),
    subtotal,
    discountTotal,
    taxTotal,
    total,
    rawText: cleanText(slip.rawText, 12_000),
    lines: normalizeSlipLines(slip.lines).filter((line) => line !== undefined),
  });
}

/** One for each answered line, in their order. A line without any text is none. */
export function normalizeSlipLines(lines: unknown): readonly (TillSlipRecognitionLine | undefined)[] {
  return (Array.isArray(lines) ? lines : []).slice(0, MOST_SLIP_LINES).map((line) => {
    const read = normalizeLine(membersOf(line));
    return read.rawText || read.description ? read : undefined;
  });
}

function normalizeLine(line: PlainRecord): TillSlipRecognitionLine {
  const kind = cleanText(line.kind, 20);
  const confidence = cleanText(line.confidence, 12).toLowerCase();
  return withoutAbsent<TillSlipRecognitionLine>({
    sourcePage: Math.min(Math.max(Math.round(Number(line.sourcePage)) || 1, 1), 20),
    sourceOrder: readPlace(line.sourceOrder),
    rawText: cleanText(line.rawText, 300),
    description: cleanText(line.description, 180),
    productCode: cleanText(line.productCode, 80) || undefined,
    kind: isOneOf(kind, TILL_SLIP_LINE_KINDS) ? kind : "other",
    quantity: readMeasure(line.quantity, 100_000),
    unit: cleanText(line.unit, 24) || undefined,
    packageCount: readMeasure(line.packageCount, 10_000),
    packageQuantity: readMeasure(line.packageQuantity, 100_000),
    packageUnit: cleanText(line.packageUnit, 24) || undefined,
    unitPrice: readMoney(line.unitPrice),
    priceBasis: cleanText(line.priceBasis, 24) || undefined,
    lineTotal: readMoney(line.lineTotal),
    discount: readMoney(line.discount),
    taxRate: cleanText(line.taxRate, 24) || undefined,
    variableWeight: isBoolean(line.variableWeight) ? line.variableWeight : undefined,
    expectedItemIndex: readPlace(line.expectedItemIndex),
    confidence: isOneOf(confidence, ["high", "medium"]) ? confidence : "low",
  });
}

function cleanText(value: unknown, longest: number): string {
  if (!isText(value) && !isFiniteNumber(value)) return "";
  return String(value)
    .replace(/[\0-\x1f\x7f\s]+/g, " ")
    .trim()
    .slice(0, longest);
}

const isNothing = (value: unknown) => value === null || value === undefined || (isText(value) && value.trim() === "");

/** "12,50" is twelve and a half. */
function readMoney(value: unknown): number | undefined {
  if (isNothing(value)) return undefined;
  const amount = isText(value) ? Number(value.replace(",", ".")) : value;
  return isFiniteNumber(amount) && amount >= 0 && amount <= 100_000_000 ? roundTo(amount, 3) : undefined;
}

/** A comma may separate thousands here as well, so it says nothing. */
function readMeasure(value: unknown, largest: number): number | undefined {
  const amount = isText(value) ? Number(value) : value;
  return isFiniteNumber(amount) && amount > 0 && amount <= largest ? roundTo(amount, 3) : undefined;
}

function readPlace(value: unknown): number | undefined {
  const place = isNothing(value) ? undefined : Number(value);
  return Number.isSafeInteger(place) && place! >= 0 ? place : undefined;
}
