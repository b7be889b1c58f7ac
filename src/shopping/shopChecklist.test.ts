import { beforeEach, expect, test } from "vitest";
import { STORAGE_KEYS } from "../storage/keys";
import { writeStoredString, writeStoredValue } from "../storage/storedValues";
import { installDeviceStore } from "../testing/deviceStore";
import {
  addShopChecklistItemsToShoppingList,
  readShopChecklist,
  removeShopChecklistItem,
  saveShopChecklistItem,
} from "./shopChecklist";
import { readShoppingItems } from "./shoppingList";
import { addManualShoppingItem, setShoppingItemChecked } from "./shoppingOperations";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const names = () => readShopChecklist().map(({ name }) => name);
const card = (id: string, notes: string, other: object = {}) => ({
  schemaVersion: 1,
  inventoryDomain: "other",
  id: `shop-checklist:${id}`,
  name: `shop-checklist:${id}`,
  category: "Shopping checklist",
  subCategory: "",
  preferredBuyQuantity: 1,
  storageLocation: "Shopping checklist",
  archivedAt: "1970-01-01T00:00:00.000Z",
  notes,
  createdAt: "2026-01-01T00:00:00.000Z",
  updatedAt: "2026-01-01T00:00:00.000Z",
  ...other,
});

test("a name counts once, however it is typed, in the checklist and on the list", () => {
  const { id } = saveShopChecklistItem(" Dishwasher tablets ")[0]!;
  expect(() => saveShopChecklistItem("dishwasher  TABLETS")).toThrow("That supply is already saved.");
  expect(() => saveShopChecklistItem(" ")).toThrow("Enter a name for the supply.");
  expect(saveShopChecklistItem("dishwasher tablets", id)).toEqual([{ id, name: "dishwasher tablets" }]);
  addManualShoppingItem("Dishwasher  Tablets");
  const bags = saveShopChecklistItem("Bin bags");
  expect(addShopChecklistItemsToShoppingList(new Set(bags.map((item) => item.id)))).toEqual({
    added: 1,
    alreadyListed: 1,
  });
  expect(readShoppingItems().value.at(-1)).toMatchObject({ name: "Bin bags", quantity: 0, inventoryClass: "ignore" });
  const [tablets] = readShoppingItems().value;
  setShoppingItemChecked(tablets!.id, true);
  // Who has bought them needs more.
  expect(addShopChecklistItemsToShoppingList(new Set([id]))).toEqual({ added: 1, alreadyListed: 0 });
  expect(readShoppingItems().value).toMatchObject([{ checked: false }, { name: "Bin bags" }]);
  removeShopChecklistItem(bags[1]!.id);
  expect([names(), readShoppingItems().value.length]).toEqual([["dishwasher tablets"], 2]);
});

test("what a restored backup holds among the supply cards is changed there, beside cards that stay as they are", () => {
  const soap = card("x", "", { id: "soap", name: "Soap", archivedAt: undefined, brand: "Dove" });
  writeStoredValue(STORAGE_KEYS.kitchenConsumables, [soap, card("a", "Foil"), card("b", "Matches")]);
  saveShopChecklistItem("Sponges");
  expect(names()).toEqual(["Foil", "Matches", "Sponges"]);
  saveShopChecklistItem("Baking foil", "a");
  removeShopChecklistItem("b");
  expect(names()).toEqual(["Baking foil", "Sponges"]);
  const stored = JSON.parse(store.getItem(STORAGE_KEYS.kitchenConsumables)!);
  expect(stored).toEqual([
    JSON.parse(JSON.stringify(soap)),
    { ...card("a", "Baking foil"), updatedAt: expect.any(String) },
  ]);
  expect(JSON.parse(store.getItem(STORAGE_KEYS.shopChecklist)!)).toMatchObject([{ name: "Sponges" }]);
});

test("an entry that can't be read stays beside the others", () => {
  const odd = { id: "a" };
  writeStoredValue(STORAGE_KEYS.kitchenConsumables, [odd, card("c", "Matches")]);
  writeStoredValue(STORAGE_KEYS.shopChecklist, [odd]);
  saveShopChecklistItem("Long matches", "c");
  saveShopChecklistItem("Sponges");
  expect(names()).toEqual(["Long matches", "Sponges"]);
  for (const key of [STORAGE_KEYS.kitchenConsumables, STORAGE_KEYS.shopChecklist]) {
    expect(JSON.parse(store.getItem(key)!)[0]).toEqual(odd);
  }
});

test.each([
  [STORAGE_KEYS.shopChecklist, "{}"],
  [STORAGE_KEYS.kitchenConsumables, "[{"],
])("a checklist that can't be read is kept: %s %s", (key, text) => {
  writeStoredString(key, text);
  for (const change of [readShopChecklist, () => saveShopChecklistItem("New"), () => removeShopChecklistItem("a")]) {
    expect(change).toThrow("The saved Supplies list could not be read. Your entries were kept.");
  }
  expect(store.getItem(key)).toBe(text);
});
