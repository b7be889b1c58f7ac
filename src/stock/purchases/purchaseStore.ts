import { memoizeByObject } from "../../base/memo";
import { STORAGE_KEYS } from "../../storage/keys";
import { type StoredList, storedList } from "../../storage/storedList";
import { isPurchaseTargetRevision } from "./purchaseTargetGuard";
import type { PurchaseTargetRevision } from "./purchaseTargetRecords";
import { isReplacedRow, type ReplacedRow } from "./replacedRows";

type StoredPurchase = PurchaseTargetRevision | ReplacedRow;

const isStoredPurchase = (value: unknown): value is StoredPurchase =>
  isPurchaseTargetRevision(value) || isReplacedRow(value);

const storedPurchases = storedList<StoredPurchase>({ key: STORAGE_KEYS.stockPurchases, isRow: isStoredPurchase });

/** Most households have no replaced rows: their purchases are the very list that is stored. */
const split = memoizeByObject((rows: readonly StoredPurchase[]) => {
  const replaced = rows.filter(isReplacedRow);
  const purchases = replaced.length === 0 ? rows : rows.filter((row) => !isReplacedRow(row));
  return { purchases: purchases as readonly PurchaseTargetRevision[], replaced };
});

/** What was bought on till slips, whichever of it counts. */
export const purchaseList: StoredList<PurchaseTargetRevision> = {
  ...storedPurchases,
  sort(list) {
    const sorted = storedPurchases.sort(list);
    return { ...sorted, rows: split(sorted.rows).purchases };
  },
  read() {
    const read = storedPurchases.read();
    return { ...read, value: split(read.value).purchases };
  },
  planWrite(purchases) {
    const replaced = readReplacedRows();
    return storedPurchases.planWrite(replaced.length === 0 ? purchases : [...purchases, ...replaced]);
  },
};

/** The same for a list that isn't this device's own, as in a backup. */
export const sortPurchases = (list: readonly unknown[]) => split(storedPurchases.sort(list).rows);

/** Packages that were recorded twice: earlier versions did that with what was on a till slip. */
export const readReplacedRows = (): readonly ReplacedRow[] => split(storedPurchases.read().value).replaced;
