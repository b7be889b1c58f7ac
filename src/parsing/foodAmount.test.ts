import { expect, test } from "vitest";
import { getCatalogueItems } from "../pantry/catalogueItems";
import { readFoodAmount } from "./foodAmount";

const foods = [...getCatalogueItems().values()];

test.each([
  ["2 l", "Milk", 2000],
  ["1.5 kg", "All-Purpose Flour", 1500],
  ["1,5 kg", "All-Purpose Flour", 1500],
  ["4 onions", "Onion", 440],
  ["a dozen", "Egg", 12],
  ["half a block", "Butter", 250],
  ["3 tins", "Canned Tuna", 510],
  ["2 cartons", "Egg", 24],
  ["2 sacks", "Potato", undefined],
  ["some", "Potato", undefined],
  ["1,000", "All-Purpose Flour", undefined],
])("%s of %s", (text, name, quantity) => {
  const food = foods.find((item) => item.name === name)!;
  expect(food, name).toBeDefined();
  const amount = readFoodAmount(text, food);
  expect(amount.kind === "amount" ? amount.quantity : undefined).toBe(quantity);
});
