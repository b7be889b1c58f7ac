import { roundTo } from "../base/numbers";
import { listIngredientProductGroups } from "../products/productCatalogue";
import { getNeed } from "./purchaseGuidance";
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

/** The list with one more package of the product: in its row, where there is one for this size. */
export function addProductPackage(items: readonly ShoppingListItem[], added: ShoppingListItem): ShoppingListItem[] {
  const at = items.findIndex((row) => isSamePackage(row, added));
  return at < 0 ? [...items, added] : items.with(at, addOne(items[at]!, added));
}

function isSamePackage(row: ShoppingListItem, added: ShoppingListItem): boolean {
  const [one, other] = [row, added].map(({ ingredientId, unit, capture = {} }) => {
    const { productGroupId, productProfileId, packageQuantity, packageUnit } = capture;
    return JSON.stringify([ingredientId, unit, productGroupId, productProfileId, packageQuantity, packageUnit]);
  });
  return one === other;
}

function addOne(row: ShoppingListItem, added: ShoppingListItem): ShoppingListItem {
  const packageCount = (row.capture?.packageCount ?? 1) + 1;
  const neededQuantity = roundTo(getNeed(row).neededQuantity + getNeed(added).neededQuantity, 4);
  const buyQuantity = roundTo((row.buyQuantity ?? 0) + (added.buyQuantity ?? 0), 4);
  const { packageLabel: label, buyUnit } = added;
  const amount = `${buyQuantity} ${buyUnit}`;
  const sources = added.sources?.map((source) => ({
    ...source,
    neededQuantity: buyQuantity,
    neededDisplayLabel: `${amount} ${label ?? ""}`.trim(),
  }));
  return {
    ...row,
    checked: false,
    quantity: roundTo(row.quantity + added.quantity, 4),
    neededQuantity,
    buyQuantity,
    packageCount,
    sources,
    capture: { ...row.capture, packageCount },
    ...(label && { shoppingNeededLabel: `Needed: ${packageCount} ${label} / ${amount}` }),
  };
}
