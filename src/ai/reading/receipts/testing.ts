import { resolveConnectedMilIngredientIdentity } from "../../../catalogue/identity/lookup";

/** A line of a slip, as a test tells it. */
export interface SlipRow {
  readonly text: string;
  readonly kind?: string;
  /** By its name in the catalogue. */
  readonly food?: string;
  /** Of one package. */
  readonly size?: readonly [quantity: number, unit: string];
  readonly count?: number;
  readonly price?: number;
  readonly discount?: number;
  readonly page?: number;
}

/** What a model answers about such a slip. */
export function writeSlip(rows: readonly SlipRow[], head: Readonly<Record<string, unknown>> = {}) {
  const products = rows.filter(({ kind = "product" }) => kind === "product");
  return {
    shopName: "Corner Shop",
    branch: "",
    receiptNumber: "17",
    purchaseDateTime: "2026-12-31T17:20",
    currency: "NAD",
    subtotal: null,
    discountTotal: null,
    taxTotal: null,
    total: Math.round(products.reduce((sum, { price = 0 }) => sum + price, 0) * 100) / 100,
    rawText: "",
    ...head,
    lines: rows.map(({ text, kind = "product", size, count, price, discount, page = 1 }, at) => ({
      sourcePage: page,
      sourceOrder: at,
      rawText: text,
      description: text,
      productCode: null,
      kind,
      quantity: count ?? null,
      unit: count ? "each" : null,
      packageCount: null,
      packageQuantity: size?.[0] ?? null,
      packageUnit: size?.[1] ?? null,
      unitPrice: null,
      priceBasis: null,
      lineTotal: price ?? null,
      discount: discount ?? null,
      taxRate: null,
      variableWeight: null,
      expectedItemIndex: null,
      confidence: "high",
    })),
  };
}

/** The same with the food of each line, as the app's own readers are asked. */
export function writeMappedSlip(rows: readonly SlipRow[], head?: Readonly<Record<string, unknown>>): string {
  return JSON.stringify({
    recognition: writeSlip(rows, head),
    mappings: rows.map(({ food }, lineIndex) => ({
      lineIndex,
      ingredientId: (food && resolveConnectedMilIngredientIdentity(food)?.ingredientId) ?? null,
    })),
  });
}
