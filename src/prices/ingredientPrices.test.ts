import { expect, test } from "vitest";
import { getCatalogueItems } from "../pantry/catalogueItems";
import { parseTypedPrice, readBoughtAmount } from "./ingredientPrices";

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

test.each([
  ["2", "kg", "2 kg"],
  ["0,5", "kg", "0.5 kg"],
  ["5 lb", "g", "5 lb"],
  ["5lb", "", "5 lb"],
  ["2 x 500 g", "kg", "1000 g"],
  ["half a kilo", "kg", "500 g"],
  ["2", "", undefined],
  ["0", "kg", undefined],
  ["0 kg", "g", undefined],
  ["-5 lb", "g", undefined],
  ["5 miles", "kg", undefined],
  ["", "kg", undefined],
])("a price of %j flour, with %j chosen, paid for %s", (text, unit, expected) => {
  const flour = [...getCatalogueItems().values()].find(({ name }) => name === "All-Purpose Flour")!;
  const bought = readBoughtAmount(text, unit, flour);
  expect(bought && `${bought.quantity} ${bought.unit}`).toBe(expected);
});
