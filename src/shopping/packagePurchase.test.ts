import fc from "fast-check";
import { expect, test } from "vitest";
import type { StockUnit } from "../catalogue/catalogueRecords";
import { compareCost } from "../testing/processorTime";
import { formatPackagePurchaseLines, recommendPackagePurchase } from "./packagePurchase";

const packages = (unit: StockUnit, ...sizes: readonly number[]) =>
  sizes.map((size, at) => ({ id: String(at), size, unit, label: "pack", active: true }));

const buy = (need: number, unit: string, sizes: ReturnType<typeof packages>) => {
  const recommended = recommendPackagePurchase(need, unit, sizes, "Flour");
  return recommended && formatPackagePurchaseLines(recommended);
};

test.each([
  ["little waste in few packages", 1200, "g", packages("g", 500, 1000), "Buy: 1 pack / 500 g\nBuy: 1 pack / 1 kg"],
  ["one package rather than two", 600, "g", packages("g", 500, 1000), "Buy: 1 pack / 1 kg"],
  ["spoons of what is sold by weight", 3, "tbsp", packages("g", 500), "Buy: 1 pack / 500 g"],
  ["nothing for no need", 0, "g", packages("g", 500), undefined],
  ["pieces of what is sold by weight", 3, "each", packages("g", 500), undefined],
  ["what is no longer bought", 300, "g", packages("g", 500).map((size) => ({ ...size, active: false })), undefined],
])("packages cover a need: %s", (_what, need, unit, sizes, expected) => {
  expect(buy(need, unit, sizes)).toBe(expected);
});

test("a need of hundreds of packages is answered as soon as a list of small ones", () => {
  const boxes = packages("each", 6, 10, 12, 18, 30);
  const buyMany = () => {
    expect(buy(5000, "each", boxes)).toBe("Buy: 167 packs / 5010");
    expect(buy(30_005, "each", boxes)).toBe("Buy: 1 pack / 6\nBuy: 1000 packs / 30000");
  };
  const buyFew = () => {
    for (let need = 1; need <= 2000; need += 1) buy(need % 60, "each", boxes);
  };
  expect(compareCost(buyMany, buyFew)).toBeLessThan(5);
});

test("whatever the sizes, the need is covered and no package is one too many", () => {
  const sizes = fc.uniqueArray(fc.integer({ min: 30, max: 5000 }), { minLength: 1, maxLength: 5 });
  fc.assert(
    fc.property(sizes, fc.integer({ min: 1, max: 40_000 }), (ofPackages, need) => {
      const { items, totalBaseAmount } = recommendPackagePurchase(need, "g", packages("g", ...ofPackages), "Flour")!;
      expect(totalBaseAmount).toBeGreaterThanOrEqual(need);
      expect(totalBaseAmount - items[0]!.size).toBeLessThan(need);
    }),
    { numRuns: 500 },
  );
});
