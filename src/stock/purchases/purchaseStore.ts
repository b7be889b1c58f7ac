import { STORAGE_KEYS } from "../../storage/keys";
import { storedList } from "../../storage/storedList";
import { isPurchaseTargetRevision } from "./purchaseTargetGuard";
import type { PurchaseTargetRevision } from "./purchaseTargetRecords";

/** What was bought on till slips, whichever of it counts. */
export const purchaseList = storedList<PurchaseTargetRevision>({
  key: STORAGE_KEYS.stockPurchases,
  isRow: isPurchaseTargetRevision,
});
