import { expect, test } from "vitest";
import { holdsAnyOf } from "./anyPattern";

const PATTERNS = [
  /^(\d+) (cups?|tins?) of (?=rice)/i,
  /^(\d+) cups? (?!of )(.+)$/i,
  /^\d+ (?:small )?(egg)s?$/i,
  /^(?<food>[a-z]+) plus \k<food>\b/i,
  /\bmelted|softened\b/i,
  /(?<=[|)\]]) (?:well )*done\b/i,
  /\bgrated (finely|well){2}/i,
  /\u00bdx|a\/b/i,
  /\bEU large\b/,
];
const TEXTS =
  `2 cups of rice; 2 CUPS rice; 2 cups of oats; 3 tins of rice; 3 tins rice; 12 small eggs; 12 eggs, beaten; 12 eggs
rice plus rice; rice plus oats; it was softened; melted; sof tened; a) well well done; a| done; a well done
grated finelywell; grated finely; ½x; ½; a/b; ab; 4 EU large; 4 eu large; ;`.split(/; ?|\n/);

test("one test for a list of patterns finds what any of them finds", () => {
  for (const patterns of [PATTERNS, ...PATTERNS.map((pattern) => [pattern])]) {
    const found = TEXTS.filter((text) => patterns.some((pattern) => pattern.test(text)));
    expect(TEXTS.filter(holdsAnyOf(patterns))).toEqual(found);
    expect(found).not.toEqual([]);
  }
});
