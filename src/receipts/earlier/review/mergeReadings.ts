import { isFilledText, isRecord, isText, type PlainRecord } from "../../../base/guards";
import { withoutAbsent } from "../../../base/recordFields";
import { collapseSpaces, toPlainWords } from "../../../base/text";
import { parseTillSlipLines } from "../../text/parseSlipText";
import type { TillSlipRecognition, TillSlipRecognitionLine } from "../../text/slipTextRecords";

/** Who says what a slip's field holds. */
export type ReadingSource = "phone" | "own" | "both";

export interface MergedReading {
  readonly recognition: TillSlipRecognition;
  /** A field that nobody has read has none. */
  readonly sources: ReadonlyMap<keyof TillSlipRecognition, ReadingSource>;
  readonly ownText: string;
  readonly phoneText: string;
}

/**
 * Joins what a phone had read when it sent a slip with what was read of the photos here. The phone's rows stay as they are;
 * what only this device has seen comes behind them, to be looked at.
 */
export function mergeReadings(scan: PlainRecord, own: TillSlipRecognition | undefined): MergedReading {
  const phoneText = textOf(scan.rawText).trim();
  const ownText = own ? writeReading(own) : "";
  const phone: Partial<TillSlipRecognition> = {
    shopName: textOf(scan.shopName) || textOf(scan.name),
    branch: textOf(scan.branch),
    receiptNumber: textOf(scan.receiptNumber),
    purchaseDateTime: joinTime(scan.date, scan.time),
    currency: textOf(scan.currency),
    ...withoutAbsent({
      subtotal: readAmount(scan.netTotal),
      discountTotal: readDiscount(scan.receiptDiscountTotal),
      taxTotal: readAmount(scan.taxTotal),
      total: readAmount(scan.totalPrice),
    }),
  };
  const sources = new Map<keyof TillSlipRecognition, ReadingSource>();
  const isKnown = (value: unknown) => value !== undefined && value !== "";
  const pick = <Name extends Exclude<keyof TillSlipRecognition, "lines" | "rawText">>(name: Name) => {
    const source = isKnown(phone[name]) ? "phone" : isKnown(own?.[name]) ? "own" : undefined;
    if (source) sources.set(name, source);
    return source === "phone" ? phone[name] : own?.[name];
  };
  const head = {
    shopName: pick("shopName") ?? "",
    branch: pick("branch") ?? "",
    receiptNumber: pick("receiptNumber") ?? "",
    purchaseDateTime: pick("purchaseDateTime") ?? "",
    currency: pick("currency") ?? "",
    subtotal: pick("subtotal"),
    discountTotal: pick("discountTotal"),
    taxTotal: pick("taxTotal"),
    total: pick("total"),
    rawText: ownText || phoneText,
  };
  if (head.rawText) sources.set("rawText", ownText ? "own" : "phone");
  const { lines, source } = mergeRows(scan, phoneText, own?.lines ?? []);
  if (source) sources.set("lines", source);
  return { recognition: withoutAbsent<TillSlipRecognition>({ ...head, lines }), sources, ownText, phoneText };
}

/** With a line for each row. */
function writeReading({ lines, rawText }: TillSlipRecognition): string {
  const rows = lines.map((line) => line.rawText || line.description).join("\n");
  return (rawText.includes("\n") ? rawText : rows || rawText).trim();
}

function mergeRows(scan: PlainRecord, phoneText: string, own: readonly TillSlipRecognitionLine[]) {
  const sent = readSentRows(scan.receiptLines);
  if (own.every(({ kind }) => kind !== "product")) {
    const lines = sent.length > 0 ? sent : parseTillSlipLines(phoneText);
    return { lines, source: lines.length > 0 ? ("phone" as const) : undefined };
  }
  if (sent.length === 0) return { lines: own, source: "own" as const };
  const products = own.filter(({ kind }) => kind === "product");
  const unseen = findUnseen(sent, products);
  const last = Math.max(...sent.map(placeOf));
  const candidates = unseen.map(
    (row, at): TillSlipRecognitionLine => ({
      ...row,
      sourceOrder: last + 1 + at,
      rawText: `PC OCR candidate: ${row.rawText}`,
      confidence: "low",
    }),
  );
  return { lines: [...sent, ...candidates], source: unseen.length > 0 ? ("both" as const) : ("phone" as const) };
}

const placeOf = ({ sourceOrder }: TillSlipRecognitionLine, at: number) => sourceOrder ?? at;

/** The rows that the phone hadn't seen. Each of its own stands for one at most. */
function findUnseen(
  sent: readonly TillSlipRecognitionLine[],
  own: readonly TillSlipRecognitionLine[],
): readonly TillSlipRecognitionLine[] {
  const free = new Set(sent);
  const claim = (isSame: (row: TillSlipRecognitionLine) => boolean): boolean => {
    const found = [...free].find(isSame);
    return found !== undefined && free.delete(found);
  };
  const isNamedAs = (a: TillSlipRecognitionLine) => {
    const name = toPlainWords(a.description);
    return (b: TillSlipRecognitionLine) => name !== "" && name === toPlainWords(b.description);
  };
  const costsAs = (a: TillSlipRecognitionLine) => (b: TillSlipRecognitionLine) =>
    Math.abs((a.lineTotal ?? Number.NaN) - (b.lineTotal ?? Number.NaN)) < 0.005;
  // What is certain comes first, so that a guess takes nothing from it.
  const left = own.map((row) => {
    const isNamed = isNamedAs(row);
    const isPriced = costsAs(row);
    return claim((other) => isNamed(other) && isPriced(other)) ? undefined : row;
  });
  return left.flatMap((row, at) => {
    if (!row) return [];
    const isNamed = isNamedAs(row);
    const isPriced = costsAs(row);
    const hasOnePrice = ({ lineTotal }: TillSlipRecognitionLine) =>
      lineTotal === undefined || row.lineTotal === undefined;
    const isSeen =
      claim((other) => isNamed(other) && hasOnePrice(other)) ||
      claim((other) => placeOf(other, sent.indexOf(other)) === placeOf(row, at) && isPriced(other));
    return isSeen ? [] : row;
  });
}

/** The rows that a phone had made of a slip itself, in their printed order. */
function readSentRows(value: unknown): readonly TillSlipRecognitionLine[] {
  const rows = (Array.isArray(value) ? value : []).filter(isRecord);
  return rows
    .map((row, at) => ({ row, page: readPage(row.sourcePage), place: readPlace(row.sourceOrder) ?? at, at }))
    .sort((a, b) => a.page - b.page || a.place - b.place || a.at - b.at)
    .flatMap(({ row, page }, at): TillSlipRecognitionLine[] => {
      const description = cleanText(row.productName) ?? "";
      const rawText = cleanText(row.rawText) ?? description;
      if (rawText === "") return [];
      return [
        withoutAbsent<TillSlipRecognitionLine>({
          sourcePage: Math.min(page, MOST_PAGES),
          sourceOrder: readPlace(row.sourceOrder) ?? at,
          rawText,
          description,
          productCode: cleanText(row.productCode),
          kind: "product",
          quantity: readAmount(row.quantity) || undefined,
          unit: cleanText(row.unit),
          packageCount: readAmount(row.packageCount) || undefined,
          packageQuantity: readAmount(row.packageQuantity) || undefined,
          packageUnit: cleanText(row.packageUnit),
          unitPrice: readAmount(row.unitPrice),
          priceBasis: cleanText(row.priceBasis),
          lineTotal: readAmount(row.lineTotal),
          discount: readDiscount(row.discount),
          taxRate: cleanText(row.taxRate),
          variableWeight: typeof row.variableWeight === "boolean" ? row.variableWeight : undefined,
          expectedItemIndex: undefined,
          confidence: "medium",
        }),
      ];
    });
}

const MOST_PAGES = 20;
const readPage = (value: unknown) => (Number.isSafeInteger(value) && Number(value) > 0 ? Number(value) : 1);
const readPlace = (value: unknown) => (Number.isSafeInteger(value) && Number(value) >= 0 ? Number(value) : undefined);

/** Phones write everything as text. A number is taken for one all the same. */
const textOf = (value: unknown) => (isText(value) ? value : typeof value === "number" ? String(value) : "");
const cleanText = (value: unknown) => collapseSpaces(textOf(value)) || undefined;

function readAmount(value: unknown): number | undefined {
  const text = textOf(value);
  const amount = isFilledText(text) ? Number(text.replace(",", ".")) : Number.NaN;
  return Number.isFinite(amount) && amount >= 0 ? amount : undefined;
}

const readDiscount = (value: unknown) => readAmount(textOf(value).replace(/^\s*-/, ""));

function joinTime(day: unknown, hour: unknown): string {
  const [date, time] = [cleanText(day) ?? "", cleanText(hour) ?? ""];
  if (!date || !time || /[T ]\d{1,2}:\d{2}/.test(date)) return date;
  return /^\d{4}-\d{2}-\d{2}$/.test(date) ? `${date}T${time}` : `${date} ${time}`;
}
