import { beforeEach, expect, test } from "vitest";
import { addPantryIngredientsToProfile } from "../pantry/membership";
import { savePantryItemStock } from "../pantry/pantryOperations";
import { readCanonicalPantryStockItems } from "../pantry/pantryReaders";
import { readPantryStockLedger } from "../stock/stockLedger";
import { MY_PANTRY_ID, STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { seedZeroStockForTesting } from "./testStock";

const APPLE = "ING-000035";
const EGG = "ING-000459";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const listKept = () => Array.from({ length: store.length }, (_, at) => [store.key(at), store.getItem(store.key(at)!)]);

test("an ingredient of two pantries is filled once, and what has stock keeps it", () => {
  addPantryIngredientsToProfile([APPLE, EGG], MY_PANTRY_ID);
  savePantryItemStock(EGG, { quantity: 5 });
  const first = seedZeroStockForTesting();
  expect(first).toMatchObject({ preservedNonZeroCount: 1, remainingZeroCount: 0 });
  expect(first.updatedCount).toBe(first.totalIngredientCount - 1);
  const rows = readPantryStockLedger().value.transactions.filter((row) => row.ingredientId === APPLE);
  expect(rows).toHaveLength(1);
  expect(readCanonicalPantryStockItems().find(({ id }) => id === EGG)?.quantity).toBe(5);

  const before = listKept();
  expect(seedZeroStockForTesting()).toMatchObject({ updatedCount: 0, zeroStockCount: 0 });
  expect(listKept()).toEqual(before);
});

test.each([
  ["a household", STORAGE_KEYS.syncClientState, "{}", "Fill the pantry first, then create the household."],
  ["a pantry that can't be read", STORAGE_KEYS.pantryState, "{damaged", "unreadable pantry data"],
])("%s is left alone, and the refusal is told", (_kitchen, key, text, sentence) => {
  store.setItem(key, text);
  expect(seedZeroStockForTesting).toThrow(sentence);
  expect(listKept()).toEqual([[key, text]]);
});

test("a device without room keeps what it has", () => {
  store = installDeviceStore(20_000);
  store.setItem("notes", "Mine");
  expect(seedZeroStockForTesting).toThrow();
  expect(listKept()).toEqual([["notes", "Mine"]]);
});
