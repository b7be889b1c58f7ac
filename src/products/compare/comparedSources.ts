import type { ProductRecognition } from "../../ai/reading/products/productAnswer";
import { isFilledText, isPositiveNumber, type PlainRecord } from "../../base/guards";
import { withoutAbsent } from "../../base/recordFields";
import { toShownSize } from "../packageViews";
import type { ReviewForm } from "../reviewForm";

/** What one database or one reader says of a product, as the review's form has it. */
export interface ComparedSource {
  readonly name: string;
  readonly values: Partial<ReviewForm>;
  /** Why it says nothing. */
  readonly problem?: string;
}

/** What is compared and taken together: a size without its unit would be another one. */
export const COMPARED_FIELDS: readonly (readonly [label: string, members: readonly (keyof ReviewForm)[]])[] = [
  ["Product name", ["name"]],
  ["Brand", ["brand"]],
  ["Package size", ["size", "unit"]],
  ["Package type", ["packageLabel"]],
  ["Product category", ["category"]],
  ["Ingredients printed on the product", ["ingredientsText"]],
  ["Barcode", ["barcode"]],
  ["Number of packages", ["packageCount"]],
  ["Total price", ["currency", "totalPrice"]],
  ["Unit price", ["unitPrice", "unitPriceUnit"]],
  ["Shop", ["shopName"]],
];

export function toDatabaseValues(product: PlainRecord): Partial<ReviewForm> {
  const { productName, brand, packageLabel, category, ingredientsText } = product;
  return keepFilled({
    ...sizeOf(product.packageQuantity, product.packageUnit),
    name: productName,
    brand,
    // Many records repeat the size there.
    packageLabel: isFilledText(packageLabel) && /\d/.test(packageLabel) ? undefined : packageLabel,
    category,
    ingredientsText,
  });
}

export function toReadValues(read: ProductRecognition): Partial<ReviewForm> {
  const { barcode, name, brand, unitPriceUnit, totalPrice, currency, shopName } = read;
  return keepFilled({
    ...sizeOf(read.packageQuantity, read.packageUnit),
    barcode,
    name,
    brand,
    packageCount: numberOf(read.packageCount),
    ...(totalPrice && currency && /^[a-z]{3}$/i.test(currency) ? { currency: currency.toUpperCase() } : {}),
    totalPrice: numberOf(totalPrice),
    ...(unitPriceUnit && { unitPrice: numberOf(read.unitPrice), unitPriceUnit }),
    shopName,
  });
}

const numberOf = (value: number | null) => (value ? String(value) : "");

function sizeOf(quantity: unknown, unit: unknown): Partial<ReviewForm> {
  const [size, shown] = toShownSize(isPositiveNumber(quantity) ? quantity : undefined, isFilledText(unit) ? unit : "");
  return size && shown ? { size, unit: shown } : {};
}

function keepFilled(values: Readonly<Partial<Record<keyof ReviewForm, unknown>>>): Partial<ReviewForm> {
  const filled = Object.entries(values).map(([name, value]) => [name, isFilledText(value) ? value.trim() : undefined]);
  return withoutAbsent(Object.fromEntries(filled) as Partial<ReviewForm>);
}
