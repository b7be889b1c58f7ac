/*
 * Checks how purchase rules are completed, guessed from an item's kind, moved between units and
 * labelled. Most expectations leave out limits that are undefined, which toEqual treats the same
 * as absent ones.
 */
import { expect, test } from "vitest";
import {
  changePurchaseRuleRetailUnit,
  inferPurchaseRule,
  normalizePurchaseRule,
  priceBasisLabel,
  purchaseMethodLabel,
  resolvePurchaseRule,
  retailUnitsForUnit,
} from "./purchaseRules";

// A cup is no stock unit, so it ends at grams just as a missing unit does.
test.each([
  ["kg", "kg", "kg"],
  ["litre", "litre", "litre"],
  ["each", "each", "each"],
  ["cup", "g", "kg"],
  [undefined, "g", "kg"],
])("without a rule, an item bought in %s comes in fixed packages priced per %s", (unit, retailUnit, priceBasisUnit) => {
  expect(normalizePurchaseRule(undefined, unit)).toEqual({ method: "fixed-package", retailUnit, priceBasisUnit });
});

// "bulk" is no known method and becomes the default, "litres" is read as litre, the text "250" as
// a number, and -1 is dropped. The typical limits 900 and 500 change places. The price basis is a
// known one and stays, although the retail unit is a volume.
test("a stored rule loses what is unusable and keeps the rest", () => {
  const stored = {
    method: "bulk",
    retailUnit: "litres",
    minimumPurchase: "250",
    sellingIncrement: -1,
    typicalPurchaseMinimum: 900,
    typicalPurchaseMaximum: 500,
    priceBasisUnit: "kg",
  };
  expect(normalizePurchaseRule(stored, "g")).toEqual({
    method: "fixed-package",
    retailUnit: "litre",
    minimumPurchase: 250,
    typicalPurchaseMinimum: 500,
    typicalPurchaseMaximum: 900,
    priceBasisUnit: "kg",
  });
});

// The near misses matter here: wings in a box are still fresh because they name a cut, while
// corned beef in a tin names none. "Seedless" must not match "seed", and pâté must be found
// whether its accents are composed or separate characters.
test.each([
  ["Meat", "Beef Mince", "", "g", "variable-weight-pack"],
  ["Meat, Poultry & Deli", "Beef Strips", "packet", "kg", "variable-weight-pack"],
  ["Meat", "Chicken Wings", "box", "g", "variable-weight-pack"],
  ["Meat", "Corned Beef", "tin", "g", undefined],
  ["Meat", "Chicken Liver Pâté", "", "g", undefined],
  ["Meat", "Chicken Liver Pâté".normalize("NFD"), "", "g", undefined],
  ["Seafood", "Hake", "", "g", undefined],
  ["Vegetables", "Carrot", "bag", "g", "loose-by-weight"],
  ["Fresh Vegetables & Herbs", "Seedless Cucumber", "", "g", "loose-by-weight"],
  ["Fruit", "Carrot Juice", "", "g", undefined],
  ["Fruit", "Dried Apricot", "", "g", undefined],
  ["Vegetables", "Black Pepper", "", "g", undefined],
  ["Vegetables", "Carrot", "Tin", "g", undefined],
  ["Vegetables", "Carrot", "", "ml", undefined],
])("%s, %s in a %j, stocked in %s, is bought as %s", (category, name, packageLabel, unit, method) => {
  // Where no method is expected, the expected value itself is undefined, so the whole rule must be
  // absent.
  expect(inferPurchaseRule({ category, name, packageLabel, unit })).toEqual(
    method && { method, retailUnit: unit, priceBasisUnit: "kg" },
  );
});

test("an item's own rule comes before the one its kind suggests", () => {
  const carrot = { category: "Vegetables", name: "Carrot", unit: "g", defaultPurchaseUnit: "kg" };
  expect(inferPurchaseRule({ ...carrot, state: "Dried" })).toBeUndefined();
  expect(resolvePurchaseRule(carrot).method).toBe("loose-by-weight");
  // The item's own rule names no unit, so it takes the grams of the inferred rule, ahead of the
  // kilograms in defaultPurchaseUnit.
  expect(resolvePurchaseRule({ ...carrot, purchaseRule: { method: "fixed-package" } })).toEqual({
    method: "fixed-package",
    retailUnit: "g",
    priceBasisUnit: "kg",
  });
  // "carton" is no stock unit, so the search moves on to the item's unit.
  expect(resolvePurchaseRule({ name: "Milk", defaultPurchaseUnit: "carton", unit: "ml" })).toEqual({
    method: "fixed-package",
    retailUnit: "ml",
    priceBasisUnit: "litre",
  });
});

test("a rule moves to another retail unit with its limits where they can be converted", () => {
  const loose = { method: "loose-by-weight", retailUnit: "g", priceBasisUnit: "100-g" } as const;
  const rule = { ...loose, minimumPurchase: 250, sellingIncrement: 50 };
  const inKilograms = { ...loose, retailUnit: "kg", minimumPurchase: 0.25, sellingIncrement: 0.05 };
  expect(changePurchaseRuleRetailUnit(rule, "kg")).toEqual(inKilograms);
  expect(changePurchaseRuleRetailUnit(inKilograms, "g")).toEqual(rule);
  // Grams cannot become millilitres, so both limits go and the price basis starts afresh.
  expect(changePurchaseRuleRetailUnit(rule, "ml")).toEqual({ ...loose, retailUnit: "ml", priceBasisUnit: "litre" });
  // A cup is no stock unit, so the rule keeps its grams and its limits.
  expect(changePurchaseRuleRetailUnit(rule, "cup")).toEqual(rule);
});

test("labels and retail units have an answer for everything", () => {
  expect([purchaseMethodLabel(undefined), priceBasisLabel(undefined)]).toEqual(["Fixed packages", "per kg"]);
  expect([purchaseMethodLabel("variable-weight-pack"), priceBasisLabel("each")]).toEqual([
    "Shop-weighed packs",
    "per item",
  ]);
  expect(["cup", "oz", "pack", ""].map(retailUnitsForUnit)).toEqual([["ml", "litre"], ["g", "kg"], ["each"], ["each"]]);
});
