/** A product, or one package of it. */
export interface ProductSelection {
  readonly productGroupId?: string | undefined;
  readonly productProfileId?: string;
  readonly productProfileIds?: readonly string[];
}

interface ProductReference {
  readonly productGroupId?: string;
  readonly productProfileId?: string;
  readonly barcode?: string;
}

export function namesProduct({ productGroupId, productProfileId, barcode }: ProductReference): boolean {
  return Boolean(productGroupId || productProfileId || barcode);
}

/** Whether a record is about the product chosen; without a choice, whether it is about no product at all. */
export function matchesProductSelection(record: ProductReference, selection?: ProductSelection): boolean {
  if (!selection) return !namesProduct(record);
  const { productGroupId, productProfileId, productProfileIds = [] } = selection;
  const packageId = record.productProfileId;
  const isChosenPackage = productProfileId !== undefined && packageId === productProfileId;
  if (record.productGroupId) {
    return record.productGroupId === productGroupId && (productProfileId === undefined || isChosenPackage);
  }
  if (productProfileId !== undefined) return isChosenPackage;
  return packageId !== undefined && productProfileIds.includes(packageId);
}
