import type { TillSlipRecognition } from "../../../text/slipTextRecords";
import type { HeadField, ReadValue, RowField } from "../changeSlip";
import type { ReviewedSlip } from "../slipRecords";

export const HEAD_FIELDS: readonly (readonly [name: HeadField, label: string])[] = [
  ["shopName", "Shop"],
  ["branch", "Branch"],
  ["receiptNumber", "Receipt number"],
  ["purchaseDateTime", "Purchase date and time"],
  ["currency", "Currency"],
  ["subtotal", "Subtotal"],
  ["discountTotal", "Discount total"],
  ["taxTotal", "Tax total"],
  ["total", "Receipt total"],
];

export const ROW_FIELDS: readonly (readonly [name: RowField, label: string])[] = [
  ["description", "Product name"],
  ["productCode", "Product code"],
  ["quantity", "Quantity"],
  ["unit", "Unit"],
  ["packageCount", "Package count"],
  ["packageQuantity", "Package quantity"],
  ["packageUnit", "Package unit"],
  ["unitPrice", "Unit price"],
  ["priceBasis", "Price basis"],
  ["lineTotal", "Line total"],
  ["discount", "Line discount"],
  ["taxRate", "Tax rate"],
  ["variableWeight", "Variable weight"],
];

const MONEY: readonly string[] = ["subtotal", "discountTotal", "taxTotal", "total"];

export function formatComparedValue(name: HeadField | RowField, value: ReadValue, currency = ""): string {
  if (value === undefined || value === "") return "Not detected";
  if (typeof value === "boolean") return value ? "Yes" : "No";
  return MONEY.includes(name) && currency ? `${currency} ${Number(value).toFixed(2)}` : String(value);
}

const DISPUTED: readonly (readonly [name: HeadField, label: string])[] = [
  ["shopName", "shop"],
  ["branch", "branch"],
  ["receiptNumber", "receipt number"],
  ["purchaseDateTime", "purchase date/time"],
  ["currency", "currency"],
  ["total", "receipt total"],
];

/** What the draft and its readers don't agree about, as sentences. */
export function listDisagreements(draft: ReviewedSlip, readings: readonly TillSlipRecognition[]): readonly string[] {
  const sources: readonly Partial<TillSlipRecognition>[] = [draft as Partial<TillSlipRecognition>, ...readings];
  const sentences = DISPUTED.flatMap(([name, label]) => {
    const values = new Set(
      sources.map((source) =>
        String(source[name] ?? "")
          .trim()
          .toLowerCase(),
      ),
    );
    values.delete("");
    return values.size > 1
      ? `Sources disagree on ${label}. Compare the values below; Provendi has not chosen one automatically.`
      : [];
  });
  const counts = new Set(sources.map(({ lines = [] }) => lines.filter(({ kind }) => kind === "product").length));
  return counts.size > 1
    ? [
        ...sentences,
        "Sources disagree on the number of purchased product rows. Duplicates and source order remain visible for manual choice.",
      ]
    : sentences;
}

/** What models get of a slip that has no photo any more: its fields and its text. */
export function writeSlipText(slip: ReviewedSlip): string {
  const write = (value: ReadValue) => String(value ?? "");
  return [
    `Shop: ${write(slip.shopName)}`,
    `Branch: ${write(slip.branch)}`,
    `Receipt number: ${write(slip.receiptNumber)}`,
    `Purchase date/time: ${write(slip.purchaseDateTime)}`,
    `Currency: ${slip.currency}`,
    `Subtotal: ${write(slip.subtotal)}`,
    `Discount total: ${write(slip.discountTotal)}`,
    `Tax total: ${write(slip.taxTotal)}`,
    `Total: ${write(slip.total)}`,
    "",
    "CURRENT OCR PRODUCT LINES:",
    ...slip.lines.map(({ rawText, description }, at) => `OCR PRODUCT ${at + 1}: ${rawText || description}`),
    "",
    "RAW OCR TEXT:",
    write(slip.rawText),
    "",
  ].join("\n");
}
