import { tellCounts } from "../../stock/countAnchor";
import { stockStore } from "../../stock/householdRecords";
import { planStockLedgerWrite, readStoredStockLedger } from "../../stock/stockLedger";
import { writeStorageBatch } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { buildSyncRecordKey } from "../service/recordKeys";
import type { WaitingChange } from "./waitingChanges";

/** The household takes a count only with the rows that it has counted, as the household has them. */
export async function tellWaitingCounts(due: readonly WaitingChange[]): Promise<void> {
  const keys = new Set(due.filter(({ storageKey }) => storageKey === stockStore.key).map(({ recordKey }) => recordKey));
  if (keys.size === 0) return;
  const tell = () => {
    const { value, status } = readStoredStockLedger();
    if (status !== "available") return undefined;
    const transactions = tellCounts(value.transactions, ({ idempotencyKey }) =>
      keys.has(buildSyncRecordKey(stockStore.domain, "stock-transaction", idempotencyKey)),
    );
    return transactions === value.transactions ? undefined : { ...value, transactions };
  };
  if (!tell()) return;
  await withStoredData(() => {
    const ledger = tell();
    if (ledger) writeStorageBatch([planStockLedgerWrite(ledger)], "remote");
  });
}
