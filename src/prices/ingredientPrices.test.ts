import { expect, test } from "vitest";
import { parseTypedPrice } from "./ingredientPrices";

test.each([
  ["12,5", "NAD", 12.5],
  [" 12.50 ", "NAD", 12.5],
  [",5", "NAD", 0.5],
  ["1,000", "NAD", Number.NaN],
  ["1,000", "KWD", 1],
  ["1,234.50", "NAD", Number.NaN],
  ["-1", "NAD", Number.NaN],
  ["", "NAD", Number.NaN],
  ["R24,99", "ZAR", 24.99],
  ["$ 5", "AUD", 5],
  ["$5", "AED", Number.NaN],
  ["€5", "GBP", Number.NaN],
])("%j in %s is %d", (text, currency, price) => {
  expect(parseTypedPrice(text, currency)).toBe(price);
});
