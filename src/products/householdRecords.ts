import { STORAGE_KEYS } from "../storage/keys";
import { byId, listedRecord, type SharedStore } from "../sync/service/sharedStore";
import { isProductProfile } from "./productGuard";
import type { ProductRecord } from "./productRecords";
import { withWholeProducts } from "./wholeProducts";

export const productStore: SharedStore<readonly unknown[]> = {
  key: STORAGE_KEYS.productCatalogue,
  domain: "product-catalogue",
  untouched: [],
  records: [
    listedRecord({
      recordType: "product-profile",
      label: "Saved scanned product",
      isValid: isProductProfile,
      joining: {
        lists: { packageSizes: byId },
        together: [
          ["ingredientId", "ingredientName", "ingredientSource", "recordKind", "productGroupId"],
          ["packageQuantity", "packageUnit", "packageLabel"],
          ["purchaseRule", "roundShoppingToPackageSize"],
        ],
      },
    }),
  ],
  settle: (records) => withWholeProducts(records as readonly ProductRecord[]),
};
