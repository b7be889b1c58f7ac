import { listIngredientProductGroups } from "../products/productCatalogue";
import type { ShoppingItemCapture, ShoppingListItem } from "./shoppingRecords";

/** A saved product of an ingredient, or one package of it. */
export interface ShoppedProduct {
  readonly productGroupId: string;
  readonly productProfileId?: string | undefined;
}

/** The row of a package as one of this product. Throws when the ingredient has no such product. */
export function nameProduct(
  row: ShoppingListItem,
  ingredientId: string,
  { productGroupId, productProfileId }: ShoppedProduct,
  now = new Date().toISOString(),
): ShoppingListItem {
  const product = listIngredientProductGroups(ingredientId).find(({ groupId }) => groupId === productGroupId);
  if (!product) throw new Error("Save this product before adding its package to Shop.");
  const saved = product.skus.find(({ id }) => id === productProfileId);
  if (productProfileId && !saved) throw new Error("This saved package belongs to another product.");
  const capture = {
    provider: "browser-evidence",
    imageSource: "upload",
    capturedAt: now,
    originalProductName: product.kind === "unbranded" ? "" : product.name,
    matchedIngredientId: ingredientId,
    productGroupId,
    ...(saved && { productProfileId: saved.id, barcode: saved.barcode }),
    packageCount: 1,
    packageQuantity: row.packageSize,
    packageUnit: row.packageUnit,
    packageLabel: row.packageLabel ?? "",
  } as ShoppingItemCapture;
  return { ...row, ingredientId, inventoryClass: "food", classificationSource: "user", capture };
}
