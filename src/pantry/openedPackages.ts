import { createPrefixedId } from "../base/ids";
import { writePlanned } from "../storage/plannedWrite";
import { PANTRY_KEYS, planPantryStateCommit } from "./pantryState";
import { withStock } from "./stateChanges";
import { type ProductStockSnapshot, readIngredientEditContext, readProductStockSnapshot } from "./stockEditing";

/** Notes that a package is open, so that it is used before all others. Throws the sentence that refuses it. */
export function markPantryLotOpened(ingredientId: string, lotId: string): ProductStockSnapshot {
  writePlanned(PANTRY_KEYS, () => {
    const { lots, pendingReferenceIds } = readProductStockSnapshot(ingredientId);
    if (pendingReferenceIds.length > 0) {
      throw new Error("Some stock changes are still syncing. Wait for sync, then retry.");
    }
    const marked = lots.filter((lot) => lot.lotId === lotId);
    if (marked.length === 0) throw new Error("This stock lot is no longer available.");
    if (marked.every(({ openedAt }) => openedAt)) return { writes: [] };
    const { state, item } = readIngredientEditContext(ingredientId);
    const isStored = state.stock.some(({ id }) => id === ingredientId);
    return planPantryStateCommit(isStored ? state : withStock(state, [item]), {
      kind: "manual-adjustment",
      sourceId: createPrefixedId("product-opened"),
      note: "Package explicitly marked opened.",
      openedLotIds: [lotId],
      forceProductStockVersion: true,
    });
  });
  return readProductStockSnapshot(ingredientId);
}
