import { STORAGE_KEYS } from "../../storage/keys";
import { listedRecord, type SharedStore } from "../../sync/service/sharedStore";
import { isInboxRow } from "./inboxGuard";

export const inboxStore: SharedStore<readonly unknown[]> = {
  key: STORAGE_KEYS.scannedItemsInbox,
  domain: "scanned-items-inbox",
  untouched: [],
  records: [
    listedRecord({
      recordType: "scanned-inbox-item",
      label: "Scanned product",
      isValid: isInboxRow,
      joining: {
        together: [
          ["ingredientId", "ingredientName"],
          ["packageQuantity", "packageUnit", "packageLabel", "packageQuantityPrecision"],
          ["totalPrice", "currency", "packageCount", "unitPrice", "unitPriceUnit"],
          ["status", "resolvedAt"],
        ],
      },
    }),
  ],
};
