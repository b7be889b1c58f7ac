import { isFilledText, isRecord } from "../base/guards";
import { STORAGE_KEYS } from "../storage/keys";
import { placeById, type SharedRecord, type SharedStore } from "../sync/service/sharedStore";
import { isStockLedger, type StockLedger } from "./ledgerFormat";
import { canonicalStockTransactionFacts } from "./transactionFacts";
import { isStockTransaction } from "./transactionRecord";

/** Rows never change and never go. One cause makes one row, whichever device wrote it. */
const transaction: SharedRecord<StockLedger> = {
  recordType: "stock-transaction",
  label: "Pantry quantity change",
  list: ({ transactions }) => transactions,
  idOf: keyOf,
  toCompared: canonicalStockTransactionFacts,
  isValid: (payload, recordId) => isStockTransaction(payload) && payload.idempotencyKey === recordId,
  place: (ledger, versions) => ({
    ...ledger,
    transactions: placeById(ledger.transactions, versions, undefined, keyOf),
    updatedAt: [...versions.values()].reduce((latest, { changedAt }) => (changedAt > latest ? changedAt : latest), ""),
  }),
};

function keyOf(row: unknown): string | undefined {
  return isRecord(row) && isFilledText(row.idempotencyKey) ? row.idempotencyKey : undefined;
}

export const stockStore: SharedStore<StockLedger> = {
  key: STORAGE_KEYS.pantryStockLedger,
  domain: "pantry-stock-ledger",
  untouched: { schemaVersion: 1, transactions: [], updatedAt: "" },
  isReadable: isStockLedger,
  records: [transaction],
};
