import { consumeStockLots, type StockLot } from "./lots";
import { type ProductAllocation, STOCK_TOLERANCE } from "./transactionRecord";

/** Stock of one product that belongs to another from now on. */
export interface ProductGroupTransfer {
  readonly ingredientId: string;
  readonly fromProductId: string;
  readonly toProductId: string;
  /** Only what came in these saved packages; without them all of it. */
  readonly profileIds?: readonly string[];
}

export function isTransferred(
  { productId, profileId }: Pick<StockLot, "productId" | "profileId">,
  { fromProductId, profileIds }: Pick<ProductGroupTransfer, "fromProductId" | "profileIds">,
): boolean {
  return productId === fromProductId && (!profileIds || (profileId !== undefined && profileIds.includes(profileId)));
}

/** The shares of a transaction that moves stock between products. It stays in its packages, so no amount changes. */
export function moveTransferredLots(
  lots: readonly StockLot[],
  transfers: readonly ProductGroupTransfer[],
): ProductAllocation[] {
  return lots.flatMap((lot) => {
    const transfer = lot.quantity > 0 && transfers.find((one) => isTransferred(lot, one));
    if (!transfer) return [];
    const { lotId, productId, profileId, quantity } = lot;
    return giveTo(transfer.toProductId, {
      lotId,
      productId,
      quantityDelta: -quantity,
      ...(profileId && { profileId }),
    });
  });
}

/** The same for stock of no known product. Throws when there is less of it. */
export function assignStock(lots: readonly StockLot[], amount: number, productId: string | null): ProductAllocation[] {
  const taken = consumeStockLots(lots, amount, null);
  const missing = taken.reduce((rest, { quantityDelta }) => rest + quantityDelta, amount);
  if (productId === null || missing > STOCK_TOLERANCE) {
    throw new Error("The unassigned stock changed. Review its available amount before assigning it.");
  }
  return taken.flatMap((share) => giveTo(productId, share));
}

function giveTo(productId: string, taken: ProductAllocation): ProductAllocation[] {
  return [taken, { ...taken, productId, quantityDelta: -taken.quantityDelta }];
}
