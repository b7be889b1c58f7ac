import { expect, test } from "vitest";
import { buildIngredientPriceProfiles } from "../prices/priceProfiles";
import type { PriceLedgerEntry } from "../prices/priceRecords";
import { pantryItem } from "../recipes/testing";
import { applyConfirmedPurchasePackage } from "./confirmedPackage";
import { applyShoppingPurchaseGuidance } from "./purchaseGuidance";
import type { ShoppingListItem } from "./shoppingRecords";

const flour = pantryItem("Flour", 0);
const brand: PriceLedgerEntry = {
  id: "price",
  ingredientId: flour.id,
  ingredientName: flour.name,
  productGroupId: "brand",
  packageCount: 1,
  packageQuantity: 400,
  packageUnit: "g",
  packageLabel: "bag",
  purchasedAt: "2026-08-01T10:00:00.000Z",
  purchasedQuantity: 400,
  purchasedUnit: "g",
  canonicalQuantity: 400,
  canonicalUnit: "g",
  lineTotalMinor: 1000,
  currency: "NAD",
  minorUnitDigits: 2,
  recordedAt: "2026-08-01T10:00:00.000Z",
};
const need: ShoppingListItem = {
  id: "row",
  name: flour.name,
  ingredientId: flour.id,
  quantity: 700,
  unit: "g",
  checked: false,
  notes: "",
  sources: [{ recipeId: "cake", recipeRef: "#001", recipeTitle: "Cake", neededQuantity: 700, neededUnit: "g" }],
};
const advised = applyShoppingPurchaseGuidance(need, [flour]);

function show(row: ShoppingListItem, entries: readonly PriceLedgerEntry[]) {
  const { packageCount, packageSize } = applyConfirmedPurchasePackage(row, {
    pantryItems: [flour],
    profiles: buildIngredientPriceProfiles(entries, "NAD"),
    ledgerEntries: new Map(entries.map((entry) => [entry.id, entry])),
  });
  return [packageCount, packageSize];
}

test("a recipe's row asks for the packs that were bought last, as long as their price stands", () => {
  expect(show(advised, [brand])).toEqual([2, 400]);
  const usual = [advised.packageCount, advised.packageSize];
  expect(show(advised, [])).toEqual(usual);
  expect(show(advised, [{ ...brand, productGroupId: undefined } as never])).toEqual(usual);
});

test("what somebody chose for the row stays", () => {
  const chosen = { ...advised, packageCount: 3, packageSize: 250, buyQuantity: 750 };
  expect(show(chosen, [brand])).toEqual([3, 250]);
  const { sources: _none, ...typed } = advised;
  expect(show(typed, [brand])).toEqual([advised.packageCount, advised.packageSize]);
});
