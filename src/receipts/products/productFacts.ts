import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";
import type { CanonicalPackageQuantity } from "../../catalogue/units/packageQuantity";
import { findFoodOfProduct, normalizeReceiptPackageAmount } from "../../products/productIngredient";
import { type ProductDetails, parseProductDetailsText } from "../../products/scans/productDetails";
import type { SharedCaptureTask } from "../../products/scans/scanRecords";

/** What is known of a scanned package, and what isn't yet. */
export interface ProductFacts {
  /** What the household has confirmed about it or entered. */
  readonly details: ProductDetails;
  /** To be shown; empty where nothing names it. */
  readonly name: string;
  readonly brand?: string | undefined;
  readonly barcode?: string | undefined;
  readonly ingredient?: ProductIngredient | undefined;
  /** Of one package. */
  readonly size?: CanonicalPackageQuantity | undefined;
  /** Its barcode told what it is. */
  readonly isFound: boolean;
  /** The ingredient is only guessed from the product's name: somebody has to look at it. */
  readonly isGuess: boolean;
}

export interface ProductIngredient {
  /** None for one that is yet to be made. */
  readonly id?: string | undefined;
  readonly name: string;
  /** The household's own, beside the catalogue's. */
  readonly isOwn: boolean;
}

/** Throws where the saved details are damaged. */
export function readProductFacts({ text, barcodeLookup }: SharedCaptureTask): ProductFacts {
  const details = parseProductDetailsText(text) ?? {};
  const product = barcodeLookup?.product;
  const found = details.customIngredientName || details.ingredientId ? undefined : findFoodOfProduct(nameOf());
  const ingredient = findIngredient(details) ?? (found && toIngredient(found.ingredient.ingredientId));
  const size =
    normalizeReceiptPackageAmount(details.packageQuantity, details.packageUnit, ingredient?.id) ??
    normalizeReceiptPackageAmount(product?.packageQuantity, product?.packageUnit, ingredient?.id);
  return {
    details,
    name: nameOf() || (ingredient?.name ?? ""),
    brand: product?.brand,
    barcode: details.barcode ?? barcodeLookup?.barcode,
    ingredient,
    size,
    isFound: product !== undefined,
    isGuess: found !== undefined && !found.isCertain,
  };

  function nameOf(): string {
    return details.productName || product?.productName || "";
  }
}

function findIngredient(details: ProductDetails): ProductIngredient | undefined {
  const { customIngredientName: name, customIngredientId: id, ingredientId } = details;
  return name ? { id, name, isOwn: true } : ingredientId ? toIngredient(ingredientId) : undefined;
}

function toIngredient(id: string): ProductIngredient | undefined {
  const ingredient = findConnectedMilIngredientById(id);
  return ingredient && { id: ingredient.ingredientId, name: ingredient.ingredientName, isOwn: false };
}

/** What still has to be entered before the package can be stocked, as a sentence. */
export function findMissingFact({ ingredient, size, name }: ProductFacts): string | undefined {
  if (!ingredient) {
    return name
      ? "Product identified. Choose its Pantry ingredient, or use Stock as identified."
      : "Product not identified. Choose the ingredient or add a clearer front photo.";
  }
  return size ? undefined : "Package size not established. Add a size photo or enter the amount and unit.";
}
