import type { PlainRecord } from "../base/guards";
import type { StockLedger } from "../stock/ledgerFormat";
import { sortPurchases } from "../stock/purchases/purchaseStore";
import { STORAGE_KEYS } from "../storage/keys";
import { readState } from "./pantryDocument";
import { isPantryDocument } from "./pantryGuard";
import { listStock } from "./pantryState";

/** How many foods a backup has in stock, as its pantry shows them: what comes by a till slip has no row of its own. */
export function countBackedUpFood({ pantryState, pantryStockLedger, stockPurchases }: PlainRecord): number {
  if (!isPantryDocument(pantryState)) return 0;
  const { purchases, replaced } = sortPurchases(Array.isArray(stockPurchases) ? stockPurchases : []);
  const ledger = { ...NO_LEDGER, ...(pantryStockLedger as StockLedger), purchases, replacedRows: replaced };
  const read = { value: ledger, status: "available", key: STORAGE_KEYS.pantryStockLedger } as const;
  return listStock(readState(pantryState).stock, read).filter(({ quantity }) => quantity > 0).length;
}

const NO_LEDGER: StockLedger = { schemaVersion: 1, transactions: [], updatedAt: "" };
