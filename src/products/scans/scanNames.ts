import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";
import { type CanonicalPackageQuantity, normalizePackageQuantity } from "../../catalogue/units/packageQuantity";
import { parseProductDetailsText } from "./productDetails";
import type { NativeScan } from "./scanRecords";

/** What a saved scan says of its product. */
export interface ScanFacts {
  readonly name: string;
  readonly brand?: string | undefined;
  /** Of one package. */
  readonly size?: CanonicalPackageQuantity | undefined;
  readonly barcode?: string | undefined;
}

const NAMES = { product: "Saved product", recipe: "Recipe photograph", receipt: "Till slip" } as const;

/** What its barcode or its details say, as far as they say anything. */
export function readScanFacts({ kind, captureTask }: NativeScan): ScanFacts {
  const { text, barcodeLookup, photoReading: read } = captureTask ?? {};
  const details = kind === "product" ? readDetails(text) : {};
  const product = barcodeLookup?.product;
  const barcode = barcodeLookup?.barcode ?? details.barcode ?? read?.barcode;
  const ingredient = findConnectedMilIngredientById(details.ingredientId ?? "");
  const size =
    normalizePackageQuantity(details.packageQuantity, details.packageUnit) ??
    normalizePackageQuantity(product?.packageQuantity, product?.packageUnit) ??
    read?.size;
  return {
    name:
      details.productName ||
      product?.productName ||
      read?.name ||
      details.customIngredientName ||
      ingredient?.ingredientName ||
      (barcode ? `Barcode ${barcode}` : NAMES[kind]),
    brand: product?.brand ?? read?.brand,
    size,
    barcode,
  };
}

export const nameScan = (scan: NativeScan): string => readScanFacts(scan).name;

/** Details that can't be read say nothing, and stay as they are. */
function readDetails(text: string | undefined) {
  try {
    return parseProductDetailsText(text) ?? {};
  } catch {
    return {};
  }
}
