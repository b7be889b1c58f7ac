import { isRecord, type PlainRecord } from "../../base/guards";
import { workInTurns } from "../../base/nextTask";
import { readDeviceProfile } from "../../device/deviceProfile";
import type { StockLedger } from "../../stock/ledgerFormat";
import type { SubjectBackup } from "../../storage/subjectBackup";
import type { StoredShopping } from "../receiptRecords";
import { convertKitchen } from "./convertKitchen";
import type { SavedPurchase } from "./countedPurchases";

const listIn = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

/** A backup of an earlier version brings its purchases as today's. */
const earlierBackup: SubjectBackup = {
  async bringUpToDate({ receiptStockArchive, ...data }: PlainRecord) {
    const automaticKitchen = isRecord(data.automaticKitchen) ? data.automaticKitchen : {};
    const shopping = automaticKitchen.shopping as StoredShopping | undefined;
    const work = convertKitchen(
      {
        trips: listIn(data.shoppingHistory),
        purchases: listIn(data.stockPurchases),
        supplies: listIn(data.householdSupplies),
        products: listIn(data.productCatalogue),
        prices: Array.isArray(data.ingredientPriceLedger) ? data.ingredientPriceLedger : undefined,
        list: listIn(data.shoppingItems),
        scans: listIn(data.nativeScans),
        tasks: shopping ?? { version: 1, trips: [], lines: [] },
        ledger: data.pantryStockLedger as StockLedger,
      },
      listIn(receiptStockArchive).filter(isRecord) as readonly object[] as readonly SavedPurchase[],
      readDeviceProfile().deviceId,
    );
    const { kitchen, damaged } = await workInTurns(work);
    return {
      data: {
        ...data,
        shoppingHistory: kitchen.trips,
        stockPurchases: kitchen.purchases,
        householdSupplies: kitchen.supplies,
        productCatalogue: kitchen.products,
        ...(kitchen.prices && { ingredientPriceLedger: kitchen.prices }),
        shoppingItems: kitchen.list,
        nativeScans: kitchen.scans,
        automaticKitchen: { ...automaticKitchen, shopping: kitchen.tasks },
        pantryStockLedger: kitchen.ledger,
      },
      unread: damaged,
    };
  },
};
export default earlierBackup;
