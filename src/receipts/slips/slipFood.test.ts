import { expect, test } from "vitest";
import { pantryItem } from "../../recipes/testing";
import { proposeAmount } from "./slipFood";

test.each([
  ["CHICKPEAS X 4", "Chickpeas", "4"],
  ["2 baked beans", "Baked Beans", "2"],
  ["BUTTER", "Butter", "1"],
])("of %s only the size has to be filled in", (description, food, packages) => {
  const amount = proposeAmount({ description, original: {} }, pantryItem(food, 0));
  expect(amount).toEqual({ packages, size: "", unit: "g" });
});
