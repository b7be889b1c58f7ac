import { expect, test } from "vitest";
import { compareCost } from "../testing/processorTime";
import { parseStepMarker, splitAtStepMarkers, stripStepMarker } from "./stepMarkers";

test.each([
  ["Step 3. Mix", "3", "Step 3.", "Mix"],
  [" STEP  4)  Fold\nand rest ", "4", "STEP 4)", "Fold\nand rest"],
  ["2.) Bake", "2", "2.)", "Bake"],
  ["10: Serve", "10", "10:", "Serve"],
  ["5.  ", "5", "5.", ""],
])("reads the step marker of %j", (line, number, marker, body) => {
  expect(parseStepMarker(line)).toEqual({ number, marker, body });
  expect(stripStepMarker(line)).toBe(body);
});

test.each(["1.5 cups flour", "2 eggs", "Step3: Mix", "Step 3 . Mix", " 5. ", ""])("%j has no step marker", (line) => {
  expect(parseStepMarker(line)).toBeUndefined();
  expect(stripStepMarker(line)).toBe(line.trim());
});

test.each([
  ["Mix well. 2) Bake for 20 minutes. Step 3: Serve", ["Mix well.", "2) Bake for 20 minutes.", "Step 3: Serve"]],
  ["1. Mix the flour 2. Add the eggs Step 3. Bake", ["1. Mix the flour", "2. Add the eggs", "Step 3. Bake"]],
  ["Method 1. Mix\n4. Bake", ["Method", "1. Mix", "4. Bake"]],
  ["Bake at 180. Cool", ["Bake at 180. Cool"]],
  ["1. Cut the dough in 4. Rest. 2. Bake at 180. Cool", ["1. Cut the dough in 4. Rest.", "2. Bake at 180. Cool"]],
  [
    "Cut the peeled pumpkin into very small cubes 1. Chop the onion 2 and fry it.",
    ["Cut the peeled pumpkin into very small cubes 1. Chop the onion 2 and fry it."],
  ],
  [" ", []],
])("cuts %j into its steps", (text, steps) => {
  expect(splitAtStepMarkers(text)).toEqual(steps);
});

test.each([" ", "1", "-", "step ", "1 "])("long runs of %j cost no more than their length", (run) => {
  const read = (text: string) => () => {
    const long = `${text.repeat(200_000 / text.length)}x`;
    splitAtStepMarkers(long);
    parseStepMarker(long);
  };
  expect(compareCost(read(run), read("1. Mix the flour with 2 eggs. "))).toBeLessThan(50);
});
