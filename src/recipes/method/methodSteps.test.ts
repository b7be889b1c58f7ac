import { expect, test } from "vitest";
import { numberMethodSteps } from "./methodSteps";

const filling = [{ name: "Filling", startIndex: 2 }];

test.each([
  ["one that was deleted", ["2. Mix.", "3. Bake."], [], "1 Mix. 2 Bake."],
  ["one deleted further down", ["1. Mix.", "2. Rest.", "4. Bake."], [], "1 Mix. 2 Rest. 3 Bake."],
  ["the first of a section", ["1. Mix.", "2. Rest.", "2. Fill."], filling, "1 Mix. 2 Rest. 1 Fill."],
  ["none, over all sections", ["1. Mix.", "2. Rest.", "3. Fill."], filling, "1 Mix. 2 Rest. 3 Fill."],
  ["none that was printed", ["Mix.", "3) Bake."], [], "1 Mix. 3 Bake."],
])("printed numbers that leave out %s", (_, steps, groups, expected) => {
  const shown = numberMethodSteps(steps, groups).map(({ number, text }) => `${number} ${text}`);
  expect(shown.join(" ")).toBe(expected);
});
