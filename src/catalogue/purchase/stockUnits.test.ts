/*
 * Checks which unit an ingredient or pantry item is stocked in, which units a user may choose
 * instead, and how stored package sizes are read, filtered and migrated. Catalogue ids and made-up
 * ids are mixed, because counting is reserved for a fixed set of ids.
 */
import { expect, test } from "vitest";
import {
  coerceStockUnitChoice,
  filterPackageSizesForUnit,
  getActivePackageSize,
  getAllowedStockUnits,
  getIngredientStockUnit,
  getLockedPantryStockUnitForIngredient,
  isSamePackageUnitFamily,
  migratePackageSizes,
  normalizePackageSizes,
  resolveStockUnitChoice,
} from "./stockUnits";

const EGG = "ING-000459";
const COCONUT_MILK = "ING-000332";

// "each" holds only for an id in the egg set; any other id falls back to grams. An egg given in
// grams is still weighed, and kg and litre are reduced to g and ml.
test.each([
  [EGG, "each", "each"],
  [EGG, "gram", "g"],
  ["ING-000035", "each", "g"],
  ["pantry-custom-1", "each", "g"],
  [undefined, "each", "g"],
  [undefined, "litre", "ml"],
  [undefined, "kg", "g"],
  [undefined, undefined, "g"],
])("%s with the unit %s is stocked in %s", (ingredientId, defaultPantryUnit, unit) => {
  expect(getIngredientStockUnit({ ingredientId, defaultPantryUnit })).toBe(unit);
});

// A known id beats the fallback unit, and an unknown id can still be found by its name. Only when
// both fail does the fallback decide, and "cup" then gives the empty text.
test.each([
  [{ ingredientId: COCONUT_MILK, fallbackUnit: "kg" }, "ml"],
  [{ ingredientId: "gone", ingredientName: "Eggs" }, "each"],
  [{ ingredientId: "gone", ingredientName: "Zzyzx", fallbackUnit: "kg" }, "g"],
  [{ fallbackUnit: "each" }, "each"],
  [{ fallbackUnit: "cup" }, ""],
  [{}, ""],
])("the stock unit of %j is locked to %j", (request, unit) => {
  expect(getLockedPantryStockUnitForIngredient(request)).toBe(unit);
});

// The last row shows the split for an unknown own unit: g and kg are offered, yet even g is
// refused and nothing replaces it.
test.each([
  // default pantry unit, units allowed, then chosen unit, whether it is taken, what the item gets instead
  ["ml", ["ml", "litre"], "l", "litre", "litre"],
  ["ml", ["ml", "litre"], "g", "", "ml"],
  ["g", ["g", "kg"], "Kilograms", "kg", "kg"],
  ["each", ["g", "kg"], "each", "", "g"],
  ["cup", ["g", "kg"], "g", "", ""],
])("an item in %s allows %j: %s gives %j or %j", (defaultPantryUnit, allowed, choice, taken, resolved) => {
  const item = { id: "pantry-custom-1", defaultPantryUnit };
  expect(getAllowedStockUnits(item)).toEqual(allowed);
  expect(coerceStockUnitChoice(item, choice)).toBe(taken);
  expect(resolveStockUnitChoice(item, choice)).toBe(resolved);
});

test("only whole entries of stored package sizes are kept", () => {
  // The first three entries are usable, though the first lacks id and label. The other five fail
  // on size, on unit or by not being records.
  const stored = [
    { size: "500", unit: "grams" },
    { id: "b", size: 2, unit: "kg", label: " bag ", active: true },
    { id: "c", size: 1, unit: "litre", label: "carton", active: "yes" },
    { size: 0, unit: "g" },
    { size: 3, unit: "cup" },
    { size: 3, unit: 7 },
    null,
    "500 g",
  ];
  const bag = { id: "b", size: 2, unit: "kg", label: "bag", active: true };
  const loose = { id: "package-primary", size: 500, unit: "g", label: "", active: false };
  // "yes" does not make a size active, since only the value true does.
  expect(normalizePackageSizes(stored)).toEqual([
    loose,
    bag,
    { id: "c", size: 1, unit: "litre", label: "carton", active: false },
  ]);
  expect(filterPackageSizesForUnit(stored, "g")).toEqual([loose, bag]);
  // No match gives undefined, not an empty list.
  expect(filterPackageSizesForUnit(stored, "each")).toBeUndefined();
  // The active bag wins over the size listed before it; with no active size, as in the next check,
  // the first one is taken.
  expect(getActivePackageSize(stored)).toEqual(bag);
  expect(getActivePackageSize(stored.slice(0, 1))).toEqual(loose);
  expect(getActivePackageSize(stored.slice(3))).toBeUndefined();
  expect(normalizePackageSizes("packet")).toBeUndefined();
});

// An ounce is a mass and a cup a volume, but neither is a stock unit, so they match nothing.
test.each([
  ["kg", "g", true],
  ["litre", "ml", true],
  ["each", "each", true],
  ["oz", "g", false],
  ["cup", "ml", false],
  ["", "", false],
])("%j and %j are sizes of one kind: %s", (first, second, same) => {
  expect(isSamePackageUnitFamily(first, second)).toBe(same);
});

// The commonPurchase fields come before size and unit. A stored 0 counts as present, so the 500
// beside it is not tried and nothing is migrated.
test.each([
  [
    { size: 2, unit: "kg", package: " bag " },
    { size: 2, unit: "kg", label: "bag" },
  ],
  [
    { size: 2, unit: "kg" },
    { size: 2, unit: "kg", label: "pack" },
  ],
  [
    { commonPurchaseSize: "750", commonPurchaseUnit: "ml", size: 2, unit: "kg" },
    { size: 750, unit: "ml", label: "pack" },
  ],
  [{ commonPurchaseSize: 0, size: 500, unit: "g" }, undefined],
  [{ size: 1, unit: "cup" }, undefined],
])("the single package %j becomes %j", (fields, size) => {
  // The empty packageSizes list counts as no sizes, which is what lets the single-package fields
  // be read.
  expect(migratePackageSizes({ id: "x", packageSizes: [], ...fields })).toEqual(
    size && [{ id: "package-x-migrated", active: true, ...size }],
  );
});
