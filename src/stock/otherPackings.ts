import { groupBy } from "../base/groups";
import { compareStockTransactions } from "./replayOrder";
import type { StockTransaction } from "./transactionRecord";

/**
 * Packages that came twice: two devices without a network may pack one purchase differently, as one of 1,500 g and as three
 * of 500 g. The packing that the household took first counts, unless it was undone.
 */
export function findOtherPackings(transactions: readonly StockTransaction[]): ReadonlySet<string> {
  const first = new Map<string, string>();
  const contested = new Set<string>();
  for (const { purchaseLineId: line, purchaseCohortId: packing } of transactions) {
    if (line === undefined || packing === undefined) continue;
    const known = first.get(line);
    if (known === undefined) first.set(line, packing);
    else if (known !== packing) contested.add(line);
  }
  if (contested.size === 0) return NONE;
  const undone = new Set(transactions.flatMap(({ reverseTransactionIds = [] }) => reverseTransactionIds));
  const rows = transactions.filter(({ purchaseLineId = "" }) => contested.has(purchaseLineId));
  return new Set(
    [...groupBy(rows, ({ purchaseLineId }) => purchaseLineId).values()].flatMap((own) => {
      const packings = [...groupBy(own.toSorted(compareStockTransactions), (row) => row.purchaseCohortId).values()];
      const counted = packings.find((packing) => packing.some(({ transactionId }) => !undone.has(transactionId)));
      return packings
        .filter((packing) => packing !== counted)
        .flat()
        .flatMap(({ transactionId }) => (undone.has(transactionId) ? [] : transactionId));
    }),
  );
}

const NONE: ReadonlySet<string> = new Set();
