import { fingerprintStockTransaction } from "./transactionFacts";
import type { StockTransaction } from "./transactionRecord";

/** Whether a count may enter the household's stock, or waits for the rows that it has counted. */
export type StockCountAssessment =
  | { readonly state: "ready" }
  | { readonly state: "awaiting-source-context" }
  | { readonly state: "invalid"; readonly reason: string };

const READY = { state: "ready" } as const;
const AWAITING = { state: "awaiting-source-context" } as const;
const CHANGED_ROW = { state: "invalid", reason: "The count's included raw stock evidence changed." } as const;

/** What the household has accepted, by its id. */
export interface AcceptedStock {
  readonly findRow: (transactionId: string) => StockTransaction | undefined;
  readonly hasPurchase: (id: string) => boolean;
}

/** The count has passed its guard. */
export function assessStockCountAcceptance(
  count: StockTransaction,
  { findRow, hasPurchase }: AcceptedStock,
): StockCountAssessment {
  if (count.kind !== "manual-set") return READY;
  const { receiptTargetAnchor: anchor, receiptTargetSourceRecords: sources = [] } = count;
  if (count.receiptTargetContextVersion !== 2 || !anchor) return AWAITING;
  if (!anchor.observedTargets.every(({ revisionId }) => hasPurchase(revisionId))) return AWAITING;

  const byId = new Map(sources.map((source) => [source.auditId, source]));
  for (const id of [...anchor.observedUsageIds, ...anchor.observedAdditionIds]) {
    const source = byId.get(id);
    const row = source && findRow(source.transactionId);
    if (!row) return AWAITING;
    const isSame =
      fingerprintStockTransaction(row) === source.businessFingerprint &&
      row.ingredientId === count.ingredientId &&
      row.unit === count.unit;
    if (!isSame) return CHANGED_ROW;
  }
  return READY;
}
