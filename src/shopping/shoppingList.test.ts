import { beforeEach, expect, test } from "vitest";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import { changeShoppingList, readShoppingItems } from "./shoppingList";

const KEY = STORAGE_KEYS.shoppingItems;

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const milk = { id: "shop-1", name: "Milk", quantity: 1, unit: "litre", checked: false, notes: "" };

test.each([
  ["no JSON", "[{"],
  ["no list", "{}"],
])("a list that can't be read is never written over: %s", (_why, text) => {
  store.setItem(KEY, text);
  expect(readShoppingItems()).toMatchObject({ status: "malformed", value: [] });
  expect(() => changeShoppingList(() => ({ items: [] }))).toThrow("Your list was kept.");
  expect(store.getItem(KEY)).toBe(text);
});

test.each([
  ["without a name", { ...milk, name: " " }],
  ["whose amount is no number", { ...milk, quantity: "1" }],
])("a row %s stays as it is stored, and the others are shopped", (_why, odd) => {
  store.setItem(KEY, JSON.stringify([odd, { ...milk, packageCount: null }]));
  expect(readShoppingItems()).toMatchObject({ status: "available", value: [milk] });
  changeShoppingList((items) => ({ items: items.map((row) => ({ ...row, checked: true })) }));
  expect(JSON.parse(store.getItem(KEY)!)).toEqual([odd, { ...milk, checked: true }]);
});

test("rows stay the same objects while others change, and older rows get what they lack", () => {
  store.setItem(KEY, JSON.stringify([milk, { id: "shop-2", name: "Soap" }]));
  const [first, second] = readShoppingItems().value;
  expect(second).toEqual({ id: "shop-2", name: "Soap", quantity: 0, unit: "", checked: false, notes: "" });
  changeShoppingList((items) => ({ items: items.slice(1) }));
  expect(readShoppingItems().value[0]).toBe(second);
  changeShoppingList((items) => ({ items: [...items, first!] }));
  expect(readShoppingItems().value).toEqual([second, first]);
});
