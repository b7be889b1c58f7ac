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
  ["a row without a name", JSON.stringify([milk, { ...milk, name: " " }])],
  ["a row whose plans are no list", JSON.stringify([{ ...milk, planningSources: null }])],
  ["a row whose amount is no number", JSON.stringify([{ ...milk, quantity: "1" }])],
])("a list that can't be read is never written over: %s", (_why, text) => {
  store.setItem(KEY, text);
  expect(readShoppingItems()).toMatchObject({ status: "malformed", value: [] });
  expect(() => changeShoppingList(() => ({ items: [] }))).toThrow("Your list was kept.");
  expect(store.getItem(KEY)).toBe(text);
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
