import type { ProductRecognition } from "../../ai/reading/products/productAnswer";
import { isFilledText, isPositiveNumber, type PlainRecord } from "../../base/guards";
import { toShownSize } from "../packageViews";
import { keepFilled, type ReviewForm } from "../reviewForm";
import type { ReadProduct } from "../scans/scanRecords";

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

/** The form as it was opened, and as it is now. */
export interface ReviewForms {
  readonly opened: ReviewForm;
  readonly form: ReviewForm;
}

/**
 * Puts what was read in the photos into the form. Whatever somebody has touched stays, with what belongs to it, and so does
 * what was known already, but for name and size.
 */
export function suggestValues({ opened, form }: ReviewForms, read: Partial<ReviewForm>): ReviewForms {
  const free = COMPARED_FIELDS.flatMap(([, members]) => {
    const isUntouched = members.every((member) => form[member] === opened[member]);
    const isOpen = members.includes("name") || members.includes("size") || !form[members.at(-1)!];
    return isUntouched && isOpen ? members.filter((member) => read[member]) : [];
  });
  const taken = Object.fromEntries(free.map((member) => [member, read[member]]));
  return { opened: { ...opened, ...taken }, form: { ...form, ...taken } };
}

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

/** What the app's own readers have made out of a package's photos. */
export function toLabelValues({ name, brand, size, barcode, price }: ReadProduct): Partial<ReviewForm> {
  return keepFilled({
    ...sizeOf(size?.quantity, size?.unit),
    name,
    brand,
    barcode,
    ...(price && { totalPrice: String(price.total), currency: price.currency }),
  });
}

function sizeOf(quantity: unknown, unit: unknown): Partial<ReviewForm> {
  const [size, shown] = toShownSize(isPositiveNumber(quantity) ? quantity : undefined, isFilledText(unit) ? unit : "");
  return size && shown ? { size, unit: shown } : {};
}
