import { groupBy } from "../../base/groups";
import { memoizeByObject } from "../../base/memo";
import { formatPantryQuantity } from "../../pantry/itemDisplay";
import { settlePurchases } from "../../stock/purchases/purchaseLines";
import type { PurchaseTargetRevision } from "../../stock/purchases/purchaseTargetRecords";

/**
 * What somebody has stocked on a trip and isn't in the pantry, since somebody else had stocked the same line or slip
 * otherwise before. By trip; food that the trip brought all the same isn't missing.
 */
export const findLeftOutPurchases = memoizeByObject(
  (purchases: readonly PurchaseTargetRevision[]): ReadonlyMap<string, readonly PurchaseTargetRevision[]> => {
    const { objections, inForceIds } = settlePurchases(purchases);
    if (objections.size === 0) return new Map();
    const undone = new Set(
      purchases.flatMap(({ action, observesRevisionId }) =>
        action === "undo-target" ? (observesRevisionId ?? []) : [],
      ),
    );
    const counted = new Set(purchases.filter(({ id }) => inForceIds.has(id)).map(foodOf));
    const replaced = new Set(purchases.flatMap(({ observesRevisionId }) => observesRevisionId ?? []));
    const leftOut = purchases.filter(
      (purchase) =>
        objections.has(purchase.id) &&
        purchase.action === "stock-target" &&
        !undone.has(purchase.id) &&
        !replaced.has(purchase.id) &&
        !counted.has(foodOf(purchase)),
    );
    return groupBy(leftOut, ({ source }) => source.tripId);
  },
);

const foodOf = ({ source, facts }: PurchaseTargetRevision) => `${source.tripId} ${facts.ingredientId}`;

/** "Shallots, 500 g, was chosen on another device and isn't in the pantry." */
export function describeLeftOut({ facts }: PurchaseTargetRevision): string {
  const amount = formatPantryQuantity(facts.quantity, facts.unit).text;
  return `${facts.itemName}, ${amount}, was chosen on another device and isn't in the pantry.`;
}
