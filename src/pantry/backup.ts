/*
 * Tells the backup how to check, read, write and fill in the pantry's three stores. The stock
 * ledger depends on the pantry state, because its opening balances are built from the stock rows
 * there when a ledger has to be made up.
 */
import { isStockLedger, type StockLedger } from "../stock/ledgerFormat";
import { purchaseList } from "../stock/purchases/purchaseStore";
import { buildOpeningBalanceLedger, planStockLedgerWrite, readStoredStockLedger } from "../stock/stockLedger";
import { STORAGE_KEYS } from "../storage/keys";
import type { SubjectBackup } from "../storage/subjectBackup";
import { createEmptyPantryState } from "./canonicalState";
import { sortPantryDocument } from "./pantryDocument";
import { isPantryDocument, isStoredStockItem } from "./pantryGuard";
import type { PantryState } from "./pantryRecords";

/** The pantries, and the ledger that says how much of everything there is. */
const pantryBackup: SubjectBackup = {
  stores: [
    {
      key: STORAGE_KEYS.pantryState,
      place: "pantryState",
      label: "pantry data",
      isValid: isPantryDocument,
      list: { sort: sortPantryDocument },
      untouched: createEmptyPantryState(""),
    },
    {
      key: STORAGE_KEYS.pantryStockLedger,
      place: "pantryStockLedger",
      label: "pantry stock transaction ledger",
      isValid: isStockLedger,
      // Rows that are not valid stock items are skipped. The cast checks nothing, so the pantry
      // state must be present with its stock list before this runs, or reading it throws.
      whenLeftOut: ({ pantryState }, createdAt) =>
        buildOpeningBalanceLedger(
          (pantryState as PantryState).stock.filter(isStoredStockItem),
          createdAt,
          "legacy-backup-migration",
        ),
      read: readStoredStockLedger,
      // Hands over the serialized text from the ledger's own write plan, not the ledger object.
      write: (ledger) => planStockLedgerWrite(ledger as StockLedger).serializedValue,
    },
    {
      key: STORAGE_KEYS.stockPurchases,
      place: "stockPurchases",
      label: "purchases from till slips",
      isValid: Array.isArray,
      list: purchaseList,
      untouched: [],
      // Gives no purchases at all, which is not the same as the empty list under «untouched».
      whenLeftOut: () => undefined,
    },
  ],
};
export default pantryBackup;
