import { roundTo, sumOf } from "../../../../base/numbers";
import type { TillSlipRecognition } from "../../../text/slipTextRecords";

/** Whether the numbers of an answer agree with each other. Where that can't be said, it is null. */
export interface AnswerCounts {
  /** What the answer says of itself. */
  readonly reportedProductCount: number | null;
  readonly parsedProductCount: number;
  readonly pricedProductCount: number;
  readonly lineTotalSum: number | null;
  readonly receiptTotal: number | null;
  readonly productCountMatches: boolean | null;
  readonly lineTotalMatchesReceiptTotal: boolean | null;
  readonly warnings: readonly string[];
}

export function countAnswer({ lines, total }: TillSlipRecognition, reported: number | null = null): AnswerCounts {
  const products = lines.filter(({ kind }) => kind === "product");
  const prices = products.flatMap(({ lineTotal }) => lineTotal ?? []);
  const sum = prices.length > 0 ? roundTo(sumOf(prices), 3) : null;
  const count = products.length;
  const unpriced = count - prices.length;
  // 0.01 apart is 0.010000000000001563 as numbers.
  const isSame = sum === null || unpriced > 0 || total === undefined ? null : roundTo(Math.abs(sum - total), 3) <= 0.01;
  return {
    reportedProductCount: reported,
    parsedProductCount: count,
    pricedProductCount: prices.length,
    lineTotalSum: sum,
    receiptTotal: total ?? null,
    productCountMatches: reported === null ? null : reported === count,
    lineTotalMatchesReceiptTotal: isSame,
    warnings: [
      reported !== null &&
        reported !== count &&
        `The answer reports ${reported} products but contains ${count} product rows. All ${count} rows were kept.`,
      unpriced > 0 &&
        `${unpriced} product ${unpriced === 1 ? "row has" : "rows have"} no readable line total, so the receipt total cannot be fully verified.`,
      isSame === false &&
        `The product line totals add to ${sum!.toFixed(2)}, which differs from the printed receipt total ${total!.toFixed(2)}. Provendi did not change either value.`,
    ].filter((warning) => warning !== false),
  };
}
