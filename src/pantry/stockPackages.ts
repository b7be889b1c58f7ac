import { groupBy } from "../base/groups";
import { packageDatesOf, roundStockQuantity } from "../stock/lots";
import type { PackageDates } from "../stock/packageDates";
import type { StockReplayResult } from "../stock/replay";

/** What is left of one package, or of one product's share of it. */
export interface ProductStockLot extends Pick<PackageDates, "bestBeforeDate" | "expiryDate"> {
  readonly lotId: string;
  /** The transaction that added the package. */
  readonly transactionId: string;
  /** Null is stock of no known product. */
  readonly productId: string | null;
  readonly quantity: number;
  readonly openedAt?: string;
  /** Says which dates these are: others have another one. */
  readonly dateRevision: string;
  readonly profileId?: string;
}

export interface StockPackageRow extends ProductStockLot {
  readonly unopenedLotIds: readonly string[];
  readonly hasOpened: boolean;
}

export function listStockLots({ lots }: Pick<StockReplayResult, "lots">, ingredientId: string): ProductStockLot[] {
  return lots
    .filter((lot) => lot.ingredientId === ingredientId && lot.quantity > 0)
    .map((lot) => {
      const { lotId, productId, quantity, openedAt, profileId, transaction } = lot;
      const { revision: dateRevision, bestBeforeDate, expiryDate } = packageDatesOf(lot);
      const { transactionId } = transaction;
      const dates = { bestBeforeDate, expiryDate, dateRevision };
      return { lotId, transactionId, productId, quantity, openedAt, profileId, ...dates };
    });
}

/** The packages of one product, of no known one, or all of them: stock that was added together. */
export function groupStockPackages(
  lots: readonly ProductStockLot[],
  productId: string | null | undefined,
): StockPackageRow[] {
  const own = lots.filter((lot) => productId === undefined || lot.productId === productId);
  const packages = groupBy(own, (lot) => `${lot.transactionId} ${lot.productId}`);
  return [...packages.values()].map((parts) => ({
    ...parts[0]!,
    quantity: roundStockQuantity(parts.reduce((sum, { quantity }) => sum + quantity, 0)),
    unopenedLotIds: [...new Set(parts.filter(({ openedAt }) => !openedAt).map(({ lotId }) => lotId))],
    hasOpened: parts.some(({ openedAt }) => openedAt),
  }));
}
