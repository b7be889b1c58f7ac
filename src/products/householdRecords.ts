import { groupBy } from "../base/groups";
import { compareAge } from "../base/order";
import { STORAGE_KEYS } from "../storage/keys";
import { byId, listedRecord, type SharedStore } from "../sync/service/sharedStore";
import { isProductCatalogue, isProductDefinition, isProductProfile, isSameIngredient } from "./productGuard";
import type { ProductRecord } from "./productRecords";

export const productStore: SharedStore<readonly unknown[]> = {
  key: STORAGE_KEYS.productCatalogue,
  domain: "product-catalogue",
  untouched: [],
  isReadable: isProductCatalogue,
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

/**
 * One person gives a package to a product while another finds that it holds a different ingredient. Then it stands alone
 * again, or nobody could read the list.
 */
function withWholeProducts(records: readonly ProductRecord[]): readonly ProductRecord[] {
  if (productStore.isReadable(records)) return records;
  const odd = new Set<ProductRecord>();
  for (const [groupId, members] of groupBy(records, ({ productGroupId }) => productGroupId)) {
    if (groupId === undefined) continue;
    const byAge = members.toSorted(compareAge);
    const speaker = byAge.find(isProductDefinition) ?? byAge[0]!;
    for (const member of members) {
      if (member !== speaker && (isProductDefinition(member) || !isSameIngredient(member, speaker))) odd.add(member);
    }
  }
  return records.flatMap((record): readonly ProductRecord[] => {
    if (!odd.has(record)) return [record];
    if (isProductDefinition(record)) return [];
    const { recordKind: _kind, productGroupId: _group, ...alone } = record;
    return [alone];
  });
}
