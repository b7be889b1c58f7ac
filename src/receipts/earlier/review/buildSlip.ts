import { createPrefixedId } from "../../../base/ids";
import { withoutAbsent } from "../../../base/recordFields";
import { toPlainWords } from "../../../base/text";
import type { ShoppingTrip, ShoppingTripItem } from "../../../shopping/tripRecords";
import type { TillSlipRecognition, TillSlipRecognitionLine } from "../../text/slipTextRecords";
import { itemTargetOf } from "../slipLine";
import type { ReviewedSlip, SlipRow } from "./slipRecords";

interface NewSlip {
  readonly pageCount: number;
  /** Where none was read. */
  readonly currency: string;
  readonly capturedAt: string;
}

/** A read slip as somebody checks it: each product with the item of the trip that it seems to be. */
export function buildSlip(
  { lines, ...head }: TillSlipRecognition,
  trip: ShoppingTrip,
  { pageCount, currency, capturedAt }: NewSlip,
  now = new Date().toISOString(),
): ReviewedSlip {
  return withoutAbsent<ReviewedSlip>({
    ...head,
    id: createPrefixedId("receipt"),
    capturedAt,
    processedAt: now,
    shopName: head.shopName || trip.shopName,
    branch: head.branch || undefined,
    receiptNumber: head.receiptNumber || undefined,
    purchaseDateTime: head.purchaseDateTime || undefined,
    rawText: head.rawText || undefined,
    currency: head.currency || currency,
    pageCount,
    recognitionLines: lines,
    lines: lines
      .filter(({ kind }) => kind === "product")
      .map((line, at) => matchRow(line, `receipt-line-${at + 1}`, trip.items)),
  } as ReviewedSlip);
}

/** The reader's confidence says whether a row counts, and that of its match is what the row keeps. */
function matchRow(line: TillSlipRecognitionLine, id: string, items: readonly ShoppingTripItem[]): SlipRow {
  const { at, score } = findMatch(line, items);
  const purchaseClass = at === undefined ? undefined : findItemClass(items[at]!);
  return withoutAbsent<SlipRow>({
    ...line,
    id,
    expectedItemIndex: at,
    confidence: score >= 0.72 ? "high" : score >= 0.42 ? "medium" : "low",
    included: line.lineTotal !== undefined && line.confidence !== "low",
    matchTarget: at === undefined ? "extra" : itemTargetOf(at),
    purchaseClass,
    classificationSource: purchaseClass && "shopping-list",
  } as SlipRow);
}

/** What an item of the trip is used for, where the trip tells. */
export function findItemClass(item: ShoppingTripItem): SlipRow["purchaseClass"] {
  const { inventoryClass, capture, purchaseCost } = item;
  const { itemType } = item as { readonly itemType?: unknown };
  const isFood = itemType === "recipe-generated" || capture?.matchedIngredientId || purchaseCost?.ingredientId;
  return (inventoryClass as SlipRow["purchaseClass"]) ?? (isFood ? "food" : undefined);
}

const ENOUGH_FOR_EXPECTED = 0.34;
const ENOUGH = 0.38;

function findMatch({ description, expectedItemIndex }: TillSlipRecognitionLine, items: readonly ShoppingTripItem[]) {
  const scores = items.map(({ itemName }) => scoreMatch(description, itemName));
  const expected = scores[expectedItemIndex ?? -1] ?? 0;
  if (expected >= ENOUGH_FOR_EXPECTED) return { at: expectedItemIndex, score: expected };
  const best = Math.max(0, ...scores);
  return best >= ENOUGH ? { at: scores.indexOf(best), score: best } : { at: undefined, score: best };
}

/** How much of two names is alike, from 0 to 1. Tills cut words off. */
function scoreMatch(description: string, itemName: string): number {
  const [printed, listed] = [listWords(description), listWords(itemName)];
  if (printed.length === 0 || listed.length === 0) return 0;
  const isAlike = (a: string, b: string) =>
    a === b || (a.length >= 4 && b.startsWith(a)) || (b.length >= 4 && a.startsWith(b));
  const found = printed.filter((word) => listed.some((other) => isAlike(word, other)));
  return found.length / Math.max(printed.length, listed.length);
}

const SAYS_NOTHING = new Set(["the", "and", "fresh", "value", "pack", "pkt", "ea", "each", "kg", "g", "ml", "l"]);

const listWords = (text: string) =>
  toPlainWords(text)
    .split(" ")
    .filter((word) => word.length > 1 && !SAYS_NOTHING.has(word));
