import { beforeEach, expect, test } from "vitest";
import type { StockUnit } from "../catalogue/catalogueRecords";
import { MY_PANTRY_ID } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { type PackageCount, savePackageCounts } from "./packageCounts";
import { savePantryItemStock } from "./pantryOperations";
import { readPantryState } from "./pantryState";

const FLOUR = "ING-000017";

beforeEach(() => void installDeviceStore());

const packs = (count: number, size: number, unit: StockUnit = "g"): PackageCount => ({
  size: { size, unit },
  count,
  isTaken: false,
});
const taken = (...pack: Parameters<typeof packs>): PackageCount => ({ ...packs(...pack), isTaken: true });

test.each<[stock: number, counts: PackageCount[], left: number, message: string]>([
  [0, [packs(2, 500)], 1000, "All-Purpose Flour: added 1 kg."],
  [1000, [packs(1, 2, "kg"), taken(1, 500)], 2500, "All-Purpose Flour: added 1.5 kg."],
  [
    1000,
    [taken(3, 500)],
    0,
    "All-Purpose Flour: subtracted 1 kg. Stock cannot go below zero, so the subtraction was capped.",
  ],
  [
    100,
    [packs(1, 500), packs(Number.NaN, 500), packs(-1, 1, "kg"), packs(2, 6, "each")],
    600,
    "All-Purpose Flour: added 500 g. 2 invalid rows skipped. 1 incompatible package skipped.",
  ],
  [100, [packs(2, 500), taken(1, 1, "kg")], 100, "No package counts entered."],
  [100, [packs(Number.NaN, 500)], 100, "No stock changed. Check the package counts entered."],
  [100, [packs(1, 6, "each")], 100, "No stock changed. 1 package size cannot be converted to g."],
])("packages on a stock of %d g: %j", (stock, counts, left, message) => {
  savePantryItemStock(FLOUR, { quantity: stock });
  expect(savePackageCounts(FLOUR, counts)).toEqual({ message, isChanged: left !== stock });
  expect(readPantryState().value.stock).toMatchObject([{ id: FLOUR, quantity: left }]);
});

test("what no pantry holds goes to the one for new stock with its first packages", () => {
  const held = () => readPantryState().value.profiles.find(({ id }) => id === MY_PANTRY_ID)?.ingredientIds;
  expect(held()).toEqual([]);
  savePackageCounts(FLOUR, [packs(1, 500)]);
  expect(held()).toEqual([FLOUR]);
});
