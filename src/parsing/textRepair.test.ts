import { expect, test } from "vitest";
import { parseStepMarker, repairImportedText, splitAtStepMarkers, stripStepMarker } from "./textRepair";

test.each([
  // Character references, however often they were escaped.
  ["Salt &amp; pepper", "Salt & pepper"],
  ["&amp;amp;lt;b&amp;amp;gt;", "<b>"],
  ["&lt;img src=x onerror=alert(1)&gt;", "<img src=x onerror=alert(1)>"],
  ["&constructor; &__proto__; &toString;", "&constructor; &__proto__; &toString;"],
  ["&#x110000;&#0;&#xd800;", "\ufffd\ufffd\ufffd"],
  ["&#146;&nbsp;&times;", "' x"],
  ["Salt &amp pepper", "Salt &amp pepper"],
  ["Salt &amp pepper ½", "Salt & pepper 1/2"],
  // UTF-8 read as Windows-1252, once or twice.
  ["Ã©", "é"],
  ["donâ€™t", "don't"],
  ["donÃ¢â‚¬â„¢t", "don't"],
  ["ï»¿CafÃƒÂ©", "Café"],
  ["1Â½ cups", "1 1/2 cups"],
  ["café Ã©", "café Ã©"],
  ["Ã© → é", "Ã© → é"],
  ["Château, 4 × 20 °C", "Château, 4 x 20 °C"],
  // Fractions.
  ["¹⁄₂ or 3⁄4 or 1¹⁄₁₆ cups", "1/2 or 3/4 or 1 1/16 cups"],
  ["2&frac12; cups, &amp;frac12; cup, 1&FRAC38; cups", "2 1/2 cups, 1/2 cup, 1 3/8 cups"],
  ["⅐ ⅑ ⅒ 3⅞ ⁄", "1/7 1/9 1/10 3 7/8 ⁄"],
  // Typography.
  ["2–3 “hot” ‘chillies’…", "2-3 \"hot\" 'chillies'..."],
  ["▢ \u200bflour\u00a0\ufeff", "• flour "],
  ["  as it  was\t", "  as it  was\t"],
  [undefined, ""],
])("repairs %j", (damaged, repaired) => {
  expect(repairImportedText(damaged)).toBe(repaired);
});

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
  [" ", []],
])("cuts %j into its steps", (text, steps) => {
  expect(splitAtStepMarkers(text)).toEqual(steps);
});

test("long runs of one character cost no more than other text", () => {
  const started = performance.now();
  for (const run of [" ", "1", "-", "–", "¹", "&", "&a", "&#1", "step ", "1 ", "½", "Ã"]) {
    const text = `½${run.repeat(200_000 / run.length)}x`;
    repairImportedText(text);
    splitAtStepMarkers(text);
    parseStepMarker(text.slice(1));
  }
  expect(performance.now() - started).toBeLessThan(2000);
});
