import { STORAGE_KEYS } from "../storage/keys";
import { readStoredValue, type StorageBatchEntry, type StorageReadResult } from "../storage/storedValues";
import { groupIngredientProducts, listSavedPackages, type ProductGroup, type ProductSkuRow } from "./productGroups";
import { isProductCatalogue } from "./productGuard";
import type { ProductRecord } from "./productRecords";

export const PRODUCT_KEY = STORAGE_KEYS.productCatalogue;

const NO_PRODUCTS: readonly ProductRecord[] = [];

/** All saved products and packages of the household. */
export function readProductCatalogue(): StorageReadResult<readonly ProductRecord[]> {
  return readStoredValue(PRODUCT_KEY, NO_PRODUCTS, { validate: isProductCatalogue });
}

/** The same for those who can't go on without them. */
export function readProductCatalogueStrict(): readonly ProductRecord[] {
  const { value, status } = readProductCatalogue();
  if (status === "malformed") throw new Error("Saved products could not be read safely. No stock was changed.");
  return value;
}

export function listIngredientProductGroups(
  ingredientId: string,
  records = readProductCatalogueStrict(),
): ProductGroup[] {
  return groupIngredientProducts(records, ingredientId);
}

export function listIngredientProductSkus(
  ingredientId: string,
  records = readProductCatalogueStrict(),
): ProductSkuRow[] {
  return listSavedPackages(records, ingredientId);
}

export function planProductWrite(records: readonly ProductRecord[]): StorageBatchEntry {
  return { key: PRODUCT_KEY, serializedValue: JSON.stringify(records), value: records };
}
