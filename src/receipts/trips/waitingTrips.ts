import type { PurchaseTargetRevision } from "../../stock/purchases/purchaseTargetRecords";
import type { SyncOutbox } from "../../sync/client/waitingChanges";
import { parseSyncRecordKey } from "../../sync/service/recordKeys";

/** The trips of which the household still lacks something. */
export function findWaitingTrips(
  changes: SyncOutbox["changes"],
  purchases: readonly PurchaseTargetRevision[],
): ReadonlySet<string> {
  return new Set(
    changes.flatMap(({ recordKey }) => {
      const { recordType, recordId = "" } = parseSyncRecordKey(recordKey) ?? {};
      if (recordType === "shopping-trip" || recordType === "receipt-task") return recordId;
      // A line's record is named by its trip and its own id.
      if (recordType === "receipt-line") return recordId.split(" ")[0]!;
      const purchase = recordType === "stock-purchase" && purchases.find(({ id }) => id === recordId);
      return purchase ? purchase.source.tripId : [];
    }),
  );
}
