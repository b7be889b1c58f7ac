import { expect, test } from "vitest";
import { writeAmount } from "./writtenAmount";

test.each([
  [0.333, "cup", "1/3 cup"],
  [1.667, "cup", "1 2/3 cup"],
  [0.5, "teaspoon", "1/2 teaspoon"],
  [2.5, "each", "2 1/2"],
  [0.45, "cup", "0.45 cup"],
  [1.5, "kilogram", "1.5 kilogram"],
  [0.25, "litre", "0.25 litre"],
  ["1-2", "tablespoon", "1-2 tablespoon"],
  ["", "", ""],
])("%j %s is written as %j", (quantity, unit, written) => {
  expect(writeAmount({ quantity, unit })).toBe(written);
});
