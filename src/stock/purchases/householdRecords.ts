import { STORAGE_KEYS } from "../../storage/keys";
import { listedRecord, type SharedStore } from "../../sync/service/sharedStore";
import { isPurchaseTargetRevision } from "./purchaseTargetGuard";
import { isReplacedRow } from "./replacedRows";

export const PURCHASE_RECORD = "stock-purchase";

/** A purchase is written once and never goes. The household gives each its place in the order of the stock. */
export const purchaseStore: SharedStore<readonly unknown[]> = {
  key: STORAGE_KEYS.stockPurchases,
  domain: "stock-purchases",
  untouched: [],
  records: [
    {
      ...listedRecord({
        recordType: PURCHASE_RECORD,
        label: "Purchase",
        isValid: (payload) => isPurchaseTargetRevision(payload) || isReplacedRow(payload),
      }),
      toCompared: (payload) => {
        const { canonicalOrder: _order, ...purchase } = payload as { canonicalOrder?: unknown };
        return purchase;
      },
    },
  ],
};
